/*
 * Builds the action sheet of a file from three groups of buttons: opening, sharing and changing. A
 * screen either passes its own `DocumentActions`, or lets the generic entry point derive them from
 * the file and its group; both end in the same method that shows the sheet. Conditions that fail
 * leave falsy entries, which `offered` sorts out. Rights come from the actions and the uploader,
 * while the important and active flags are read from the cache. Deleting from the generic sheet
 * also writes its progress into the opener's `states`, by gallery id.
 */
import {
  mdiArrowRightCircleOutline,
  mdiBellOffOutline,
  mdiBellOutline,
  mdiDownload,
  mdiEyeCheckOutline,
  mdiFormatQuoteClose,
  mdiOpenInNew,
  mdiPencilOutline,
  mdiPlaylistCheck,
  mdiShareOutline,
  mdiTrashCanOutline,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { type Offer, offered } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { type DocumentMetadata, uploaderOf } from "./document";
import { DocumentCacheService } from "./document-cache.service";
import { flagsOf } from "./document-facts";
import { DocumentOpenerService } from "./document-opener.service";
import { getRefType, groupOf } from "./document-reference";
import { ownersOf } from "./documentlist/owners-of";
import { showDocumentReaders } from "./show-document-readers";

/** What the screen that lists a file lets people do with it. */
export interface DocumentActions {
  /** The person owns what the file belongs to. */
  isOwner?: boolean;
  /**
   * Handed on to the opener for opening and saving; it also rules out the statistics.
   */
  isForPublicArea?: boolean;
  /**
   * Not enough alone: the person must also be the owner or the uploader.
   */
  mayEdit?: boolean;
  withoutStatistics?: boolean;
  /** Without it, nobody deletes the file here. */
  onDelete?: () => void;
  /** Leads to what the file belongs to. */
  onJumpToParent?: () => void;
  /**
   * This and the next two callbacks bring their own button: without the callback, the button is
   * missing. Creating a task also needs `taskEnabled` of the tenant.
   */
  onQuote?: () => void;
  onForward?: () => void;
  onCreateTask?: () => void;
}

/** Offers, in a sheet, all that can be done with a file that is there. */
export class DocumentActionSheetService {
  private readonly opener = inject(DocumentOpenerService);
  private readonly cache = inject(DocumentCacheService);
  private readonly groups = inject(GroupCacheService);

  /** For lists of files of all kinds: what is allowed follows from the file. */
  showGenericDocumentActionSheet(
    document: DocumentMetadata,
    { withJumpToParent, showStatistics }: { withJumpToParent?: boolean; showStatistics?: boolean },
    event?: Event,
  ): void {
    const refType = getRefType(document);
    // Leaving out `showStatistics` counts as no: `{}` gives `withoutStatistics: true`.
    const withoutStatistics = !showStatistics;
    // Only the first owner counts. If there is none, this is undefined and the sheet has no button
    // for jumping.
    const onJumpToParent = withJumpToParent ? ownersOf(document)[0]?.open : undefined;
    // Other files get no `isOwner`, `mayEdit` or `onDelete`, so their sheet cannot edit, delete or
    // switch them active. Their uploader may still see statistics if the type has any.
    if (refType !== "refTypeGroupMessage" && refType !== "refTypeGroupEvent") {
      return this.showDocumentActionSheet(document, { withoutStatistics, onJumpToParent }, event);
    }
    const group = this.groups.getGroupWrapper(groupOf(document));
    // Without the group, nobody can say whether the person owns it, so an error is shown instead
    // of a sheet.
    if (!group) return void inject(NotificationFactory).unexpectedError();
    const actions = {
      isOwner: group.isCurrentUserGroupOwner,
      mayEdit: true,
      withoutStatistics,
      onDelete: () => void this.confirmDelete(document),
      onJumpToParent,
    };
    this.showDocumentActionSheet(document, actions, event);
  }

  showDocumentActionSheet(
    document: DocumentMetadata,
    actions: DocumentActions,
    event?: Event,
  ): void {
    // The order of these three lists is the order of the buttons.
    const buttons = offered([
      ...this.waysToOpen(document, actions),
      ...this.waysToShare(document, actions),
      ...this.waysToChange(document, actions),
    ]);
    void inject(VlActionSheetService).show({ title: document.filename, buttons }, event);
  }

  private waysToOpen(document: DocumentMetadata, { isForPublicArea }: DocumentActions) {
    const open = {
      text: Config.OS.isAndroid
        ? t("documents.asbutton.open_file_in")
        : t("documents.asbutton.open_file"),
      icon: mdiOpenInNew,
      onTap: () => void this.opener.open(document, isForPublicArea),
    };
    // Apps offer only opening. A browser offers saving for every file, and opening before it for a
    // PDF alone: "plan.docx" gets one button, a file of type `application/pdf` two.
    if (!Config.IsBuildTargetBrowser) return [open];
    const save = {
      text: t("documents.asbutton.download_file"),
      icon: mdiDownload,
      onTap: () => void this.opener.saveFileInBrowser(document, isForPublicArea),
    };
    const canBeOpened = document.mimeType === "application/pdf";
    // The text is set again because `open` has the Android wording where the browser runs on
    // Android.
    return canBeOpened ? [{ ...open, text: t("documents.asbutton.open_file") }, save] : [save];
  }

  private waysToShare(document: DocumentMetadata, actions: DocumentActions): Offer[] {
    const { onQuote, onForward, onJumpToParent } = actions;
    // Jumping needs both a callback and a text. A file of type "task" has no text, so its button
    // is missing even if the callback is there.
    const jumpText = jumpTextOf(document);
    return [
      onQuote && { text: t("messages.asbutton.quote"), icon: mdiFormatQuoteClose, onTap: onQuote },
      onForward && { text: t("common.label.forward"), icon: mdiShareOutline, onTap: onForward },
      onJumpToParent &&
        jumpText !== undefined && {
          text: jumpText,
          icon: mdiArrowRightCircleOutline,
          onTap: onJumpToParent,
        },
    ];
  }

  private waysToChange(document: DocumentMetadata, actions: DocumentActions): Offer[] {
    const { isOwner, mayEdit, onCreateTask, onDelete } = actions;
    // Whoever uploaded a file may edit, delete and look at statistics like an owner, as far as the
    // actions allow it. Switching it active stays with the owner.
    const isMine = isOwner || uploaderOf(document) === inject(UserService).getUserId();
    // Taken from the cached record, so that the button offers the opposite of the present state
    // and not of the one that a list was loaded with.
    const { important, active } = flagsOf(this.presentOf(document));
    return [
      mayEdit &&
        isMine && {
          text: t("documents.asbutton.edit_document"),
          icon: mdiPencilOutline,
          onTap: () => this.edit(document, isOwner),
        },
      isMine &&
        this.hasStatistics(document, actions) && {
          text: t("documents.asbutton.show_document_statistic"),
          icon: mdiEyeCheckOutline,
          onTap: () => showDocumentReaders(document, isOwner),
        },
      important &&
        isOwner && {
          text: active
            ? t("documents.asbutton.set_document_inactive")
            : t("documents.asbutton.set_document_active"),
          icon: active ? mdiBellOffOutline : mdiBellOutline,
          onTap: () => this.setActive(document, !active),
        },
      this.company.taskEnabled &&
        onCreateTask && {
          text: t("common.label.create_task"),
          icon: mdiPlaylistCheck,
          onTap: onCreateTask,
        },
      isMine &&
        onDelete && {
          text: t("messages.asbutton.delete_document"),
          icon: mdiTrashCanOutline,
          isNegative: true,
          onTap: onDelete,
        },
    ];
  }

  /** Of a failure, the person has been told. */
  private setActive(document: DocumentMetadata, isActive: boolean): void {
    this.cache
      .setActiveStateOfDocument(groupOf(document), document.galleryId, isActive)
      .catch(() => undefined);
  }

  /** Who has opened a file is known of groups and channels. */
  private hasStatistics(
    { type }: DocumentMetadata,
    { withoutStatistics, isForPublicArea }: DocumentActions,
  ): boolean {
    // These two rule out statistics before the type is looked at, so even an owner sees none.
    if (withoutStatistics || isForPublicArea) return false;
    if (type === "article") return !this.company.hideArticleUserReadDetails;
    // The empty type is that of ordinary group files. Any other type that gets here, such as
    // "task" or "form", has no statistics.
    return type === "" || type === "event";
  }

  private get company() {
    return inject(TenantConfigurationService).getTenantProperties();
  }

  /** What a list or a search has found may have been changed since. */
  private presentOf(document: DocumentMetadata): DocumentMetadata {
    // The cache does not hold every file; for those it lacks, the record that was passed in has to
    // do.
    return this.cache.getDocument(document.galleryId) ?? document;
  }

  private edit(document: DocumentMetadata, isOwner?: boolean): void {
    // A group that is not found only leaves the dialog without a name.
    const group = this.groups.getGroupWrapper(groupOf(document));
    void inject(VlModalService).showDocumentUploadDetails({
      documentMetaData: this.presentOf(document),
      optionalGroupName: group?.group.name,
      showImportantFlag: isOwner && document.type === "",
    });
  }

  private async confirmDelete(document: DocumentMetadata): Promise<void> {
    const isSure = await inject(VlPopupService).confirmDelete(
      t("messages.popup.title.delete_document"),
      t("messages.popup.body.delete_document"),
      t("common.button.yes_delete"),
    );
    if (!isSure) return;
    const { states } = this.opener;
    const { galleryId } = document;
    // Set only after the person has agreed. From here the state goes on to "gone", or back to
    // undefined on failure, so that the file can be used again.
    states[galleryId] = "deleting";
    try {
      await this.cache.deleteDocument(groupOf(document), galleryId);
      states[galleryId] = "gone";
    } catch {
      // The person has been told.
      states[galleryId] = undefined;
    }
  }
}

function jumpTextOf({ type, firstLevelName }: DocumentMetadata): string | undefined {
  switch (type) {
    case "event":
      return t("documents.asbutton.show_event");
    case "article":
      return t("documents.asbutton.show_post");
    case "form":
      return t("documents.asbutton.show_form");
    case "campaign":
      return t("documents.asbutton.show_campaign");
    case "survey":
      return t("documents.asbutton.show_survey");
    case "":
      // A name that is empty in the container means a rapid group, so the button text says so.
      return inject(VlLanguageService).getLanguageContentViaContainer(firstLevelName)
        ? t("documents.asbutton.jump_to_group")
        : t("documents.asbutton.jump_to_rapid_group");
    default:
      return undefined;
  }
}
