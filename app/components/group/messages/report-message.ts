/*
 * Asks for a confirmation and, once given, opens a support mail that names the message's sender by
 * id and display name and quotes or labels its content.
 */
import { t } from "@/base/language/texts";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import type { ChatMessage } from "@/common/messages/message";
import { SendEmailService } from "@/common/support/send-email.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { generateUserDisplayName } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** Writes to the app's support. The person sends the mail, and may add to it. */
export async function reportMessage({ userId, messageType, content }: ChatMessage): Promise<void> {
  const isSure = await inject(VlPopupService).confirm(
    t("report-content.popup.title.report_content"),
    t("report-content.popup.body.report_content"),
    t("common.button.yes_report"),
  );
  if (!isSure) return;
  const { user } = await inject(UserCacheService).getUser(userId);
  // Only a TEXT brings its own words, without tags. The other kinds are named by a label, so a
  // VOICE message gives the text of common.label.voicemessage. All four values are worked out
  // before messageType picks one.
  const messageContent = {
    TEXT: getTextWithoutHtmlTags(content),
    IMAGE: t("common.label.image"),
    VOICE: t("common.label.voicemessage"),
    DOCUMENT: t("common.label.document"),
  }[messageType];
  const userName = generateUserDisplayName(user);
  inject(SendEmailService).sendEmail(
    t("report-content.email.title.report_content"),
    t("report-content.email.body.report_chat_message", { userId, userName, messageContent }),
  );
}
