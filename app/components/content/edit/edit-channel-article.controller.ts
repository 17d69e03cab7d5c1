import { watch } from "vue";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import type { Article } from "@/common/channels/article";
import { ArticleActionsService } from "@/common/channels/article-actions.service";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import { ArticleChangesService } from "@/common/channels/article-changes.service";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { keepChanges } from "@/ui/forms/kept-changes";
import { loadUndisputed } from "@/ui/forms/laid-over";
import { DialogController } from "@/ui/modal/dialog";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { ArticleDraft } from "./article-draft";
import { ArticleFiles } from "./article-files";

interface Parameters {
  channelWrapper: ChannelWrapper;
  /** Without it, the post is a new one. */
  articleWrapper?: ArticleWrapper;
  /** Title, text and files alone, for those who only have something to say. */
  simplePost?: boolean;
}

type End = "saved" | "deleted";

/** Writes a post. */
export class EditChannelArticleController extends DialogController<Parameters, End> {
  private readonly actions = inject(ArticleActionsService);
  private readonly changes = inject(ArticleChangesService);

  readonly channelWrapper = this.parameters.channelWrapper;
  readonly isSimplePost = Boolean(this.parameters.simplePost);
  readonly draft = new ArticleDraft(
    this.channelWrapper,
    this.parameters.articleWrapper,
    this.isSimplePost,
  );
  readonly kept = keepChanges(this.nameOf(this.parameters.articleWrapper), this.draft);
  readonly files = new ArticleFiles(
    this.draft,
    this.channelWrapper,
    this.parameters.articleWrapper,
  );
  /** Hands over what was typed last. The view does it. */
  takeTexts = () => {};
  /** In whose texts pictures are still on their way. */
  readonly sendingLanguages = new Set<string>();
  private isSaving = false;
  /** The post is saved as a draft, and its author may take it for published. */
  private hasFailedToPublish = false;
  /** As the back end has it; nothing for a post that was never saved. */
  private stored = this.parameters.articleWrapper;

  constructor(parameters: Parameters, closeModal: (end?: End) => void) {
    super(parameters, closeModal);
    const { theme } = inject(TenantConfigurationService);
    theme.pushThemeColorToStack(this.channelWrapper.channelColorBackground);
    this.untilEnd(
      warnOnReloadPage(),
      watch(
        () => this.kept.areBack,
        (areBack) => areBack && this.files.learnMissing(),
        { immediate: true },
      ),
      () => this.draft.picture.end(),
    );
  }

  get isNew(): boolean {
    return !this.stored;
  }

  get record(): Article | undefined {
    return this.stored?.article;
  }

  get isScheduled(): boolean {
    return !this.record?.published && this.draft.article.scheduledEnabled;
  }

  /** Something is still on its way: a post that is saved now would lack it. */
  get isBusy(): boolean {
    return this.isSaving || this.files.areOnTheirWay || this.sendingLanguages.size > 0;
  }

  get mayBeSaved(): boolean {
    return this.draft.hasContent && !this.isBusy;
  }

  override hasUnsavedChanges(): boolean {
    return this.hasFailedToPublish || this.hasChanges();
  }

  override async cancel(): Promise<void> {
    if (!this.hasFailedToPublish || this.hasChanges()) return super.cancel();
    const mayClose = await inject(VlPopupService).confirm(
      t("channel.popup.title.close_unpublished_post"),
      t("channel.popup.body.close_unpublished_post"),
      t("common.button.close"),
    );
    if (mayClose) this.closeModal();
  }

  removeLanguage(language: string): void {
    this.draft.removeLanguage(language);
    this.sendingLanguages.delete(language);
  }

  /** The button in the head, and the only one of simple posts. A new post goes out, if it has a day, on that. */
  saveSimplePost(): Promise<void> {
    const isNew = !this.parameters.articleWrapper;
    return this.save(isNew || (!this.record?.published && !this.draft.start));
  }

  async save(isPublishing = false): Promise<void> {
    this.takeTexts();
    const post = this.draft.toSave();
    const asks = isPublishing && !this.isSimplePost;
    if (asks && !(await this.actions.confirmPublication(post))) return;
    if (this.isScheduled && !this.actions.mayGoOut(post)) return;
    this.isSaving = true;
    const isDone = (await this.write()) && (!isPublishing || (await this.publish()));
    this.isSaving = false;
    if (isDone) this.closeModal("saved");
  }

  async unpublish(): Promise<void> {
    // The post keeps the texts that are stored.
    const sheets = inject(VlActionSheetService);
    if (this.hasChanges() && !(await sheets.showConfirmCancelActionSheet())) return;
    const isDone = await this.actions.unpublish(this.channelWrapper, this.stored!);
    if (isDone) this.closeModal("saved");
  }

  async deleteArticle(): Promise<void> {
    const isDone = await this.actions.deleteArticle(this.channelWrapper, this.stored!);
    if (isDone) this.closeModal("deleted");
  }

  /** Shows the post as its readers will see it. */
  showPreview(): void {
    this.takeTexts();
    const { channel } = this.channelWrapper;
    const articleWrapper = inject(ArticleCacheService).wrap({
      id: "",
      channelId: channel.id,
      channelNames: channel.names,
      authorUserId: inject(UserService).getUserId()!,
      userReactionTypes: [],
      userReactionTypesDetails: {},
      countUserReads: 0,
      ...plain(this.record),
      ...this.draft.toSave(),
      published: true,
      lastModifiedImage: undefined,
    } as Article);
    articleWrapper.languagesArticleDocuments = this.files.byLanguage;
    void inject(VlModalService).showArticlePreview({
      channelWrapper: this.channelWrapper,
      articleWrapper,
      teaserImageForPreview: this.draft.picture.url,
      isPreview: true,
    });
  }

  /** Answers whether the post is kept as it was written. */
  private async write(): Promise<boolean> {
    const { changes, draft, stored } = this;
    const { change } = draft.picture;
    if (stored && !draft.hasChanges) return true;
    try {
      if (stored) {
        const present = await loadUndisputed(draft, () => changes.loadPresent(stored));
        const post = draft.toSaveOver(present);
        this.stored = await draft.save(() => changes.updateArticle(post, change));
      } else {
        const { channelWrapper } = this;
        const create = () =>
          changes.createArticle(channelWrapper, draft.toSave(), draft, change ?? undefined);
        this.stored = await draft.save(create);
        this.kept.rename(this.nameOf(this.stored));
      }
    } catch {
      // It has been told, and the text is still here.
      return false;
    }
    draft.picture.wasSaved();
    return true;
  }

  private async publish(): Promise<boolean> {
    const isDone = await this.actions.publishConfirmed(this.channelWrapper, this.stored!);
    this.hasFailedToPublish = !isDone;
    return isDone;
  }

  private nameOf(wrapper?: ArticleWrapper): string {
    return `post/${this.channelWrapper.channel.id}/${wrapper?.article.id ?? "new"}`;
  }

  private hasChanges(): boolean {
    this.takeTexts();
    return this.draft.hasChanges || this.files.areOnTheirWay;
  }
}
