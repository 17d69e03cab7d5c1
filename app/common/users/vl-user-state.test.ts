/*
 * Mounts the component once for each small profile and compares the keys of the labels it shows
 * with the expected state.
 */
import { expect, test } from "vitest";
import { createApp } from "vue";
import type { SmallProfile } from "./user-wrapper";
import VlUserState from "./vl-user-state.vue";

const contact = { userEmailAddressIsKnown: true, userPhoneNumberIsKnown: true };
const phone = { userPhoneNumberIsKnown: true };

test.each<[Partial<SmallProfile>, string]>([
  [{ enabled: false, isConfirmed: true, lockedSelf: true }, "deactivated\u00a0by_the_user_himself"],
  [{ enabled: false, isConfirmed: true }, "deactivated"],
  [{ enabled: false, deleted: true }, "account_deleted"],
  [{ enabled: true, isConfirmed: true, isBlockedByMe: true }, "blockedByMe"],
  [{ enabled: true, isConfirmed: true }, "registered"],
  [{ enabled: true, isCreated: true, ...contact }, "user_created_with_email"],
  [{ enabled: true, isInvited: true, ...phone }, "invited_by_text_message"],
  [{ userId: "unknown" }, ""],
])("%o reads '%s'", (smallProfile, text) => {
  const place = document.createElement("div");
  createApp(VlUserState, { smallProfile }).mount(place);
  // One state can join two keys, as in the first row, so the prefix is cut off wherever it stands;
  // the no-break space between them stays, since trimming touches only the ends.
  expect(place.textContent?.replaceAll("common.label.", "").trim()).toBe(text);
});
