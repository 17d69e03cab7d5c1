import {
  mdiAlertCircleOutline,
  mdiContentCopy,
  mdiDownload,
  mdiEmoticonOutline,
  mdiFormatQuoteClose,
  mdiPencilOutline,
  mdiTrashCanOutline,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import { SendEmailService } from "@/common/contact/send-email.service";
import { VlDocumentCacheService } from "@/common/documents/document-cache.service";
import { DocumentOpener } from "@/common/documents/document-opener.service";
import { EmojiService } from "@/common/emoji/emoji.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import type { ChatMessage } from "@/common/messages/message";
import { MessagesSenderService } from "@/common/messages/messages-sender.service";
import { isDeleted } from "@/common/messages/system-message";
import { UserCacheService } from "@/common/users/user-cache.service";
import { generateUserDisplayName } from "@/common/users/user-wrapper";
import { Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { SheetButton } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** Those that one tap gives. All others come from the picker. */
const QUICK_REACTIONS = ["👍", "👏", "❤️", "😄", "🎉"];
const MOST_SIGNS = 100;

/** Offers what can be done with a message. */
export class MessageActionSheetService {
  private readonly sender = inject(MessagesSenderService);

  show(
    groupId: string,
    message: ChatMessage,
    { onQuote }: { onQuote: () => void },
    event?: Event,
  ): void {
    const group = inject(GroupCacheService).getGroupWrapper(groupId);
    const me = inject(UserService).getUserId();
    const isOwn = message.userId === me;
    const isReaction = (emoji: string) =>
      Boolean(message.userReactionTypesDetails?.[emoji]?.some(({ userId }) => userId === me));
    const mayAnswer = !message.systemMessage && !group?.isCurrentUserNotAllowedToWriteMessages;
    const isText = message.messageType === "TEXT" && !message.systemMessage;
    const text = isText ? getTextWithoutHtmlTags(message.content) : "";

    const buttons: SheetButton[] = [];
    if (mayAnswer) {
      buttons.push(
        ...QUICK_REACTIONS.map((emoji) => ({
          text: emoji,
          isSign: true,
          isSelected: isReaction(emoji),
          onTap: () => void this.sender.toggleReactionToMessage(groupId, message, emoji),
        })),
        {
          text: t("messages.asbutton.other_reaction"),
          icon: mdiEmoticonOutline,
          onTap: () => void this.pickReaction(groupId, message, event),
        },
        { text: t("messages.asbutton.quote"), icon: mdiFormatQuoteClose, onTap: onQuote },
      );
    }
    if (text) {
      buttons.push({
        text: t("messages.asbutton.copy_text"),
        icon: mdiContentCopy,
        onTap: () => void copyTextToClipboard(text),
      });
    }
    const { documentEmbeddedGalleryIds = [], imageEmbeddedGalleryIds = [] } = message;
    const hasFiles = documentEmbeddedGalleryIds.length + imageEmbeddedGalleryIds.length > 0;
    if (Config.IsBuildTargetBrowser && hasFiles) {
      buttons.push({
        text: t("messages.asbutton.download_all_documents"),
        icon: mdiDownload,
        onTap: () => void saveFiles(groupId, message),
      });
    }
    if (isOwn && isText) {
      buttons.push({
        text: t("common.button.edit"),
        icon: mdiPencilOutline,
        onTap: () => void this.edit(groupId, message),
      });
    }
    const { supportEmail, reportUserEnabled } = inject(
      TenantConfigurationService,
    ).getTenantProperties();
    if (supportEmail && reportUserEnabled && !isOwn && !message.systemMessage) {
      buttons.push({
        text: t("report-content.label.report"),
        icon: mdiAlertCircleOutline,
        isNegative: true,
        onTap: () => void report(message),
      });
    }
    if (!isDeleted(message) && (isOwn || (group?.isCurrentUserGroupOwner && !group.group.rapid))) {
      buttons.push({
        text: t("common.button.delete"),
        icon: mdiTrashCanOutline,
        isNegative: true,
        onTap: () => void this.delete(groupId, message),
      });
    }
    const title = text.length > MOST_SIGNS ? `${text.slice(0, MOST_SIGNS)} …` : text;
    void inject(VlActionSheetService).show({ title: title || undefined, buttons }, event);
  }

  private async pickReaction(groupId: string, message: ChatMessage, event?: Event): Promise<void> {
    const emoji = await inject(EmojiService).pickEmoji(event ?? new Event("none"));
    if (emoji) await this.sender.toggleReactionToMessage(groupId, message, emoji);
  }

  private async edit(groupId: string, message: ChatMessage): Promise<void> {
    const edited = await inject(VlModalService).showEditMessage({ text: message.content });
    if (!edited) return;
    const { documentEmbeddedGalleryIds, imageEmbeddedGalleryIds } = message;
    const attachments = { documentEmbeddedGalleryIds, imageEmbeddedGalleryIds };
    await this.sender.editMessage(groupId, message, edited.newMessageText, attachments);
  }

  private async delete(groupId: string, message: ChatMessage): Promise<void> {
    const isSure = await inject(VlPopupService).confirmDelete(
      t("messages.popup.title.delete_message"),
      t("messages.popup.body.delete_message"),
      t("common.button.yes_delete"),
    );
    if (isSure) await this.sender.deleteMessage(groupId, message);
  }
}

/** One after the other: browsers refuse many at once. */
async function saveFiles(groupId: string, message: ChatMessage): Promise<void> {
  const opener = inject(DocumentOpener);
  const documents = inject(VlDocumentCacheService);
  for (const id of message.imageEmbeddedGalleryIds ?? []) {
    await opener.saveImageInBrowser(inject(ImageUrlService).galleryPreview(groupId, id));
  }
  for (const id of message.documentEmbeddedGalleryIds ?? []) {
    const document = documents.getDocument(id);
    if (document) await opener.saveFileInBrowser(document);
  }
}

/** The person sends the mail, and may add to it. */
async function report({ userId, messageType, content }: ChatMessage): Promise<void> {
  const isSure = await inject(VlPopupService).confirm(
    t("report-content.popup.title.report_content"),
    t("report-content.popup.body.report_content"),
    t("common.button.yes_report"),
  );
  if (!isSure) return;
  const { user } = await inject(UserCacheService).getUser(userId);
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
