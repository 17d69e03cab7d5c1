/*
 * Turns a profile into the dot and the translated text that describe its account. The checks run
 * from the strongest statement to the weakest and the first that fits wins, so a deleted or
 * deactivated account is never shown as registered.
 */
import { t, type TextKey } from "@/base/language/texts";
import type { SmallProfile } from "./user-wrapper";

interface UserState {
  dot: "warning" | "primary" | "muted" | "hollow";
  text: string;
}

/** What there is to say of an account; nothing of one that is not known yet. */
export function userState(profile: SmallProfile): UserState | undefined {
  if (profile.deleted) return { dot: "warning", text: t("common.label.account_deleted") };
  // Compares with `false` strictly: an undefined flag must fall through to the next line, or
  // accounts not loaded yet would be called deactivated.
  if (profile.enabled === false) return { dot: "warning", text: deactivatedText(profile) };
  if (!profile.enabled) return undefined;
  if (profile.isBlockedByMe) return { dot: "warning", text: t("common.label.blockedByMe") };
  if (profile.isConfirmed) return { dot: "primary", text: t("common.label.registered") };
  if (profile.isCreated) return { dot: "hollow", text: t(createdText(profile)) };
  if (profile.isInvited) return { dot: "muted", text: t(invitedText(profile)) };
  return undefined;
}

function deactivatedText({ lockedSelf }: SmallProfile): string {
  const text = t("common.label.deactivated");
  // The no-break space keeps both parts of the text together on one line.
  return lockedSelf ? `${text}\u00A0${t("common.label.by_the_user_himself")}` : text;
}

function createdText(profile: SmallProfile): TextKey {
  // The e-mail address goes first: with both known, the phone number isn't mentioned.
  if (profile.userEmailAddressIsKnown) return "common.label.user_created_with_email";
  if (profile.userPhoneNumberIsKnown) return "common.label.user_created_by_phone_number";
  return "common.label.user_created";
}

function invitedText(profile: SmallProfile): TextKey {
  if (profile.userEmailAddressIsKnown) return "common.label.invited_by_email";
  if (profile.userPhoneNumberIsKnown) return "common.label.invited_by_text_message";
  return "common.label.invited";
}
