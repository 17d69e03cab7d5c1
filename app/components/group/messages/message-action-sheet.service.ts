/*
 * Works out from the message, the group and the tenant's settings which buttons the sheet for a
 * message gets. `show` first settles who the user is to this message and whether its document can
 * still be found. A document in the cache goes to the document sheet with its own set of actions;
 * everything else gets a list put together from small methods that return no buttons where nothing
 * applies. Tapping leads to the message service, to a dialog or to a helper, and deletion asks
 * first on both sheets.
 */
import {
  mdiAlertCircleOutline,
  mdiContentCopy,
  mdiDownload,
  mdiFormatQuoteClose,
  mdiPencilOutline,
  mdiPlaylistCheck,
  mdiPlus,
  mdiShareOutline,
  mdiTrashCanOutline,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import type { DocumentMetadata } from "@/common/documents/document";
import { DocumentActionSheetService } from "@/common/documents/document-action-sheet.service";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { EmojiService } from "@/common/emoji/emoji.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { VlSaveImageService } from "@/common/images/vl-save-image.service";
import { type ChatMessage, isUnsaved } from "@/common/messages/message";
import { MessageChangesService } from "@/common/messages/message-changes.service";
import { isDeleted, systemMessageInWords } from "@/common/messages/system-message";
import { createTaskFromMessage } from "@/common/tasks/create-task-from";
import { Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { SheetButton } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { reportMessage } from "./report-message";
import { saveFiles } from "./save-files";

/** Those that one tap gives. All others come from the picker. */
const QUICK_REACTIONS = ["👍", "👏", "❤️", "😄", "🎉"];
/**
 * Longest text that the title of the sheet shows whole.
 */
const MOST_SIGNS = 100;
/** What was written before cannot be passed on. */
const FORWARDED_SINCE = new Date(2022, 3, 1).getTime();

/** Offers what can be done with a message. */
export class MessageActionSheetService {
  private readonly sender = inject(MessageChangesService);
  private readonly me = inject(UserService);

  show(groupId: string, message: ChatMessage, onQuote: () => void, event?: Event): void {
    const group = inject(GroupCacheService).getGroupWrapper(groupId);
    const isOwn = message.userId === this.me.getUserId();
    const isOwner = Boolean(group?.isCurrentUserGroupOwner);
    // Looked up for every message, but the result counts only where the type is DOCUMENT, whose
    // content serves as the document's id.
    const document = inject(DocumentCacheService).getDocument(message.content);
    // A document that still has its local file is not gone, even if the cache doesn't know it.
    const isGone = message.messageType === "DOCUMENT" && !document && !message.localFile;
    // If the group isn't in the cache, this doesn't forbid answering, whereas `isOwner` is then
    // false.
    const mayAnswer =
      !message.systemMessage &&
      !isGone &&
      !group?.isCurrentUserNotAllowedToWriteMessages &&
      !isUnsaved(message);
    // Left undefined when answering isn't possible; both sheets take that as their sign.
    const quote = mayAnswer ? onQuote : undefined;

    if (message.messageType === "DOCUMENT" && document) {
      return this.showOfDocument(groupId, message, document, { isOwner, quote }, event);
    }
    const isImage = message.messageType === "IMAGE";
    // This is the owner's right over messages of others; one's own can be deleted regardless. In a
    // group marked `rapid` the owner may thus delete somebody's picture, but not somebody's text.
    const mayDelete = isImage ? isOwner : isOwner && !group?.group.rapid;
    const text = textOf(message);
    // The order here is the order of the buttons on the sheet.
    const buttons = [
      ...(mayAnswer && !isImage ? this.reactions(groupId, message, event) : []),
      ...(quote
        ? [{ text: t("messages.asbutton.quote"), icon: mdiFormatQuoteClose, onTap: quote }]
        : []),
      ...(isGone ? [] : this.waysToTake(groupId, message, text)),
      ...this.waysToChange(groupId, message, isOwn),
      ...(!isDeleted(message) && (isOwn || mayDelete) ? [this.deletion(groupId, message)] : []),
    ];
    // A text of 130 signs is cut to its first 100 and an ellipsis; one of exactly 100 stays whole.
    // An empty text gives no title at all.
    const title = text.length > MOST_SIGNS ? `${text.slice(0, MOST_SIGNS)} …` : text;
    void inject(VlActionSheetService).show({ title: title || undefined, buttons }, event);
  }

  private showOfDocument(
    groupId: string,
    message: ChatMessage,
    document: DocumentMetadata,
    { isOwner, quote }: { isOwner: boolean; quote?: () => void },
    event?: Event,
  ): void {
    const actions = {
      isOwner,
      mayEdit: true,
      // Goes through the same question as the button of the other sheet.
      onDelete: () => void this.delete(groupId, message),
      onQuote: quote,
      onForward: () => this.forward(groupId, message),
      onCreateTask: () => createTask(groupId, message),
    };
    const sheets = inject(DocumentActionSheetService);
    sheets.showDocumentActionSheet(document, actions, event);
  }

  /** One line of emoji: those that most people want, and at its end any other. */
  private reactions(groupId: string, message: ChatMessage, event?: Event): SheetButton[] {
    const me = this.me.getUserId();
    // Finds the first emoji whose list of people contains the user. Without any reactions, or
    // without one of the user's own, `given` is undefined.
    const [given] =
      Object.entries(message.userReactionTypesDetails ?? {}).find(([, people]) =>
        people.some(({ userId }) => userId === me),
      ) ?? [];
    const toggle = (emoji: string) => ({
      text: emoji,
      isSign: true,
      isSelected: emoji === given,
      onTap: () => void this.sender.toggleReactionToMessage(groupId, message, emoji),
    });
    const other = {
      text: t("messages.asbutton.other_reaction"),
      icon: mdiPlus,
      isSign: true,
      onTap: () => void this.pickReaction(groupId, message, event),
    };
    // A reaction from outside the quick ones takes the place of the picker's button, so that it
    // shows as selected and can be tapped. With 👍 given, the row is the five and the plus; with 🚀
    // given, it is the five and 🚀.
    const hasOther = given !== undefined && !QUICK_REACTIONS.includes(given);
    return [...QUICK_REACTIONS.map(toggle), hasOther ? toggle(given) : other];
  }

  private waysToTake(groupId: string, message: ChatMessage, text: string): SheetButton[] {
    const buttons: SheetButton[] = [];
    // Pictures can be forwarded whatever their age. For the rest the limit is the start of April
    // 2022 in local time, as months count from 0.
    const isRecent = message.messageType === "IMAGE" || message.creationDate > FORWARDED_SINCE;
    if (!message.systemMessage && !isUnsaved(message) && isRecent) {
      buttons.push({
        text: t("common.label.forward"),
        icon: mdiShareOutline,
        onTap: () => this.forward(groupId, message),
      });
    }
    // Copies the text without its tags and in full, not as shortened for the title.
    if (text && message.messageType === "TEXT") {
      buttons.push({
        text: t("messages.asbutton.copy_text"),
        icon: mdiContentCopy,
        onTap: () => void copyTextToClipboard(text),
      });
    }
    const { documentEmbeddedGalleryIds = [], imageEmbeddedGalleryIds = [] } = message;
    const hasFiles = documentEmbeddedGalleryIds.length + imageEmbeddedGalleryIds.length > 0;
    // Files are fetched together only in the browser; saving a single picture, below, is offered
    // only outside it.
    if (Config.IsBuildTargetBrowser && hasFiles) {
      buttons.push({
        text: t("messages.asbutton.download_all_documents"),
        icon: mdiDownload,
        onTap: () => void saveFiles(groupId, message),
      });
    }
    if (!Config.IsBuildTargetBrowser && message.messageType === "IMAGE") {
      // For a picture, the content of the message serves as its id in the gallery.
      const address = inject(ImageUrlService).galleryPreview(groupId, message.content);
      buttons.push({
        text: t("common.imageupload.asbutton.save_photo"),
        onTap: () => void inject(VlSaveImageService).saveImage(address),
      });
    }
    const { taskEnabled } = inject(TenantConfigurationService).getTenantProperties();
    // A task can't be made from a message that isn't saved yet, nor from a picture.
    if (taskEnabled && message.messageType !== "IMAGE" && !isUnsaved(message)) {
      buttons.push({
        text: t("common.label.create_task"),
        icon: mdiPlaylistCheck,
        onTap: () => createTask(groupId, message),
      });
    }
    return buttons;
  }

  private waysToChange(groupId: string, message: ChatMessage, isOwn: boolean): SheetButton[] {
    // From here on one's own messages can at most be edited and those of others at most reported,
    // never both.
    if (message.systemMessage || message.messageType === "IMAGE") return [];
    if (isOwn) {
      const edit = {
        text: t("common.button.edit"),
        icon: mdiPencilOutline,
        onTap: () => void inject(VlModalService).showEditMessage({ groupId, message }),
      };
      // A voice message or a document of one's own gets no button here, since only text can be
      // edited.
      return message.messageType === "TEXT" && !isUnsaved(message) ? [edit] : [];
    }
    const { supportEmail, reportUserEnabled } = inject(
      TenantConfigurationService,
    ).getTenantProperties();
    // Reporting needs both the address and the setting; if either is missing, the button is left
    // out.
    if (!supportEmail || !reportUserEnabled) return [];
    const report = {
      text: t("report-content.label.report"),
      icon: mdiAlertCircleOutline,
      isNegative: true,
      onTap: () => void reportMessage(message),
    };
    return [report];
  }

  private deletion(groupId: string, message: ChatMessage): SheetButton {
    return {
      text:
        message.messageType === "IMAGE"
          ? t("messages.asbutton.delete_image")
          : t("common.button.delete"),
      icon: mdiTrashCanOutline,
      isNegative: true,
      onTap: () => void this.delete(groupId, message),
    };
  }

  private async pickReaction(groupId: string, message: ChatMessage, event?: Event): Promise<void> {
    // The picker is given an event in any case, so a bare one is made when the sheet was opened
    // without one.
    const emoji = await inject(EmojiService).pickEmoji(event ?? new Event("none"));
    // Closing the picker without a choice leaves the reactions as they are.
    if (emoji) await this.sender.toggleReactionToMessage(groupId, message, emoji);
  }

  private forward(groupId: string, message: ChatMessage): void {
    void inject(VlModalService).showChooseGroups({
      filterGroupsWithoutWriteMessagePermission: true,
      // Called by the dialog once groups are chosen; it gets back what `forwardMessage` returns.
      send: (targets, comment) => this.sender.forwardMessage(groupId, message, targets, comment),
    });
  }

  private async delete(groupId: string, message: ChatMessage): Promise<void> {
    // The question fills the first two arguments, title and body; the label of the button comes
    // third.
    const isSure = await inject(VlPopupService).confirmDelete(
      ...deleteQuestion(message.messageType),
      t("common.button.yes_delete"),
    );
    if (isSure) await this.sender.deleteMessage(groupId, message);
  }
}

function textOf(message: ChatMessage): string {
  // The order matters. System messages come first, whatever their type. A local file is asked for
  // before the type, so that a document on its way shows its name and is not called deleted.
  if (message.systemMessage) return systemMessageInWords(message);
  if (message.messageType === "VOICE") return t("common.label.voicemessage");
  if (message.localFile) return message.localFile.name;
  // `show` has already sent documents from the cache elsewhere, so one that arrives here without a
  // local file can't be found any more.
  if (message.messageType === "DOCUMENT") return t("messages.label.deleted_document");
  // A picture gives an empty text, hence a sheet without a title.
  return message.messageType === "TEXT" ? getTextWithoutHtmlTags(message.content) : "";
}

function createTask(groupId: string, message: ChatMessage): void {
  const group = inject(GroupCacheService).getGroupWrapper(groupId);
  // Without the group in the cache, the tap does nothing.
  if (group) void createTaskFromMessage(message, group);
}

/**
 * Voice messages share the wording of text messages through the default case.
 */
function deleteQuestion(messageType: ChatMessage["messageType"]): [title: string, body: string] {
  switch (messageType) {
    case "IMAGE":
      return [t("messages.popup.title.delete_image"), t("messages.popup.body.delete_image")];
    case "DOCUMENT":
      return [t("messages.popup.title.delete_document"), t("messages.popup.body.delete_document")];
    default:
      return [t("messages.popup.title.delete_message"), t("messages.popup.body.delete_message")];
  }
}
