import {
  mdiContentCopy,
  mdiEmoticonOutline,
  mdiFormatQuoteClose,
  mdiPencilOutline,
  mdiTrashCanOutline,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import { EmojiService } from "@/common/emoji/emoji.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { ChatMessage } from "@/common/messages/message";
import { MessagesSenderService } from "@/common/messages/messages-sender.service";
import { isDeleted } from "@/common/messages/system-message";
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
    if (isOwn && isText) {
      buttons.push({
        text: t("common.button.edit"),
        icon: mdiPencilOutline,
        onTap: () => void this.edit(groupId, message),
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
