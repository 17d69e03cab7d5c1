/*
 * Runs the page of one dispatch, on which documents are added, opened, deleted and sent out. The
 * list in `entries` is replaced as a whole by `load`, and what may be delivered is worked out from
 * it. Before a delivery the list is loaded once more and compared with the one shown when the
 * question was asked. `mayAdd` and `mayDeliver` are both false while files are uploaded or
 * documents go out; uploads are kept in DispatchUploadService, where a later visit finds them
 * again.
 */
import { markRaw, watch } from "vue";
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { SharedLoad } from "@/base/records/shared-load";
import { isEqual } from "@/base/utils/is-equal";
import type {
  DocumentDispatchDefinition,
  DocumentDispatchMapping,
  DocumentDispatchMappingEntry,
} from "@/common/document-dispatch/dispatch";
import { DispatchDefinitionsService } from "@/common/document-dispatch/dispatch-definitions.service";
import { DispatchMappingsService } from "@/common/document-dispatch/dispatch-mappings.service";
import type { DocumentMetadata } from "@/common/documents/document";
import { DocumentOpenerService } from "@/common/documents/document-opener.service";
import { chooseFiles } from "@/common/files/choose-files";
import { Config } from "@/config";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { namesComingTwice } from "./dispatch-batch";
import { DispatchUploadService } from "./dispatch-upload.service";
import { withNames } from "./with-names";

/** One dispatch: which document goes to whom, and since when it is there. */
export class DeliverDispatchMappingController extends Controller {
  private readonly definitions = inject(DispatchDefinitionsService);
  private readonly mappings = inject(DispatchMappingsService);
  private readonly uploads = inject(DispatchUploadService);
  private readonly notifications = inject(NotificationFactory);
  private readonly load = new SharedLoad(async () => {
    const entries = await this.mappings.loadDocumentDispatchMappingEntries(this.mappingId);
    return () => {
      // Vue does not look into a raw list, so entries have to be replaced as a whole; a change
      // inside would not be noticed.
      this.entries = markRaw(entries);
    };
  });

  /** None while they are loading. */
  entries?: readonly DocumentDispatchMappingEntry[];
  /**
   * Stays true until the list has been loaded again after the delivery, not only until the back
   * end has answered.
   */
  isDelivering = false;

  /**
   * The watch does not run at once, so the first load comes from `beforeEnter`. Later it loads
   * again whenever an upload to this dispatch has ended.
   */
  constructor(
    private readonly definitionId: string,
    private readonly mappingId: string,
  ) {
    super();
    // Files may still be on their way from an earlier visit.
    this.untilEnd(
      watch(
        () => this.isUploading,
        (isUploading) => !isUploading && void this.refresh(),
      ),
    );
  }

  override beforeEnter(): void {
    void this.enter();
  }

  get definition(): DocumentDispatchDefinition | undefined {
    return this.definitions.find(this.definitionId);
  }

  get mapping(): DocumentDispatchMapping | undefined {
    return this.mappings.find(this.definitionId, this.mappingId);
  }

  get title(): string {
    const name = this.mapping && this.definitions.nameOf(this.mapping);
    // The set drops a name that equals its kind: "Payroll" and "Payroll" give "Payroll", while
    // "Payroll" and "May" give "Payroll, May".
    const kind = this.definition && this.definitions.nameOf(this.definition);
    // A new dispatch begins with the name of its kind.
    return [...new Set([kind, name])].filter(Boolean).join(", ");
  }

  get description(): string | undefined {
    return inject(VlLanguageService).getLanguageContentViaContainer(this.mapping?.description);
  }

  get hasFailed(): boolean {
    return this.load.state(!this.entries).endsWith("error");
  }

  get isUploading(): boolean {
    // An entry with 0 files left still counts, because failed files are looked for after the last
    // one has ended.
    return this.uploads.left[this.mappingId] !== undefined;
  }

  readonly canAdd = Config.IsBuildTargetBrowser;

  /** What comes while the others go out would go with them, seen by nobody. */
  get mayAdd(): boolean {
    return !this.isUploading && !this.isDelivering;
  }

  /** Nothing is sent a second time. */
  get mayDeliver(): boolean {
    // One document with a recipient is enough; those without one don't hold back the others.
    const isReady = this.undelivered.some(([, userId]) => userId);
    return isReady && !this.isUploading && !this.isDelivering;
  }

  /** Answers when it is over, well or not. */
  async refresh(): Promise<void> {
    // A failure does not reach the caller. `hasFailed` reads it from the state of `load`.
    await this.load.runAgain().catch(() => undefined);
  }

  goBack(): void {
    void inject(NavigationService).navigateToDocumentDispatchDefinition(this.definitionId);
  }

  async editMetadata(): Promise<void> {
    // Definition and mapping must be loaded by now: the dialog takes a missing mapping for a new
    // dispatch.
    const result = await inject(VlModalService).showAddOrEditDocumentDispatchMapping({
      documentDispatchDefinition: this.definition!,
      documentDispatchMapping: this.mapping,
    });
    if (result === "document_dispatch_definition_deleted") this.goBack();
  }

  async addEntries(): Promise<void> {
    const files = await chooseFiles({ multipleUpload: true });
    // Choosing no files does nothing. There is no refresh here, as the watch in the constructor
    // sees to it.
    await this.uploads.addDocuments(this.mappingId, files);
  }

  /** Nothing goes out that was not to be seen here with its recipient. */
  async deliverDocuments(): Promise<void> {
    // Taken before the question, because the list may be loaded again while the popup is open.
    const shown = this.undelivered;
    const body = t("document-dispatch-delivery.notification.body.really_deliver");
    const twice = namesComingTwice(this.entries ?? []);
    const warning = t("document-dispatch-delivery.text.coming_twice");
    const isSure = await inject(VlPopupService).confirm(
      t("document-dispatch-delivery.notification.title.really_deliver"),
      twice.length > 0 ? withNames(`${body} ${warning}`, twice) : body,
      t("document-dispatch-delivery.button.yes_deliver"),
    );
    // Asked again after the wait: meanwhile an upload may have begun, or the page may have been
    // left.
    if (!isSure || !this.mayDeliver || this.hasEnded) return;
    // Set without a wait after the check, so that a second call that is confirmed meanwhile stops
    // at `mayDeliver`.
    this.isDelivering = true;
    this.notifications.showWithSpinner();
    try {
      if (await this.isAsShown(shown)) {
        await this.mappings.deliverDocumentDispatchMappingEntries(this.mappingId);
        this.notifications.success();
      }
    } catch {
      // The person has been told.
    }
    // The refresh comes before the flag is taken back. The other way round, documents just sent
    // would still look undelivered for a moment.
    await this.refresh();
    this.isDelivering = false;
  }

  async deleteEntry({ id }: DocumentDispatchMappingEntry): Promise<void> {
    if (!(await inject(VlPopupService).showReallyDeleteQuestion())) return;
    this.notifications.showWithSpinner();
    try {
      await this.mappings.deleteDocumentDispatchMappingEntry(this.mappingId, id);
      this.notifications.success();
    } catch {
      // The person has been told.
    }
    await this.refresh();
  }

  openDocument(entry: DocumentDispatchMappingEntry): void {
    // Gallery id, type and entry id are also what DispatchUploadService fetches a stored document
    // by.
    const document: DocumentMetadata = {
      galleryId: entry.documentGalleryId,
      type: "dispatch_mapping",
      firstLevelKey: entry.id,
      mimeType: entry.mimeType,
      filename: entry.documentName,
      contentSize: 0,
      uploadAt: "",
      // Until the dispatch has said so itself, it is.
      meta: { documentProtected: !this.mapping || this.mapping.documentsProtected },
    };
    const opener = inject(DocumentOpenerService);
    void (Config.isMobileOrTablet ? opener.open(document) : opener.saveFileInBrowser(document));
  }

  /** By id and recipient. */
  private get undelivered(): [id: string, userId?: string][] {
    // The state itself is not in the pairs: a change from "NEW" to "ERROR" is no news, but a
    // document delivered elsewhere drops out and makes a difference.
    return (this.entries ?? [])
      .filter(({ state }) => state !== "DELIVERED")
      .map(({ id, userId }) => [id, userId]);
  }

  private async isAsShown(shown: [string, string?][]): Promise<boolean> {
    // Not `refresh`, which swallows failures: the old list would then be compared with itself, and
    // the delivery would go on unchecked.
    const answer = this.load.runAgain();
    await inject(ServerErrorService).told("DeliverDispatchMappingController: Error", answer);
    // `undelivered` is worked out from the new list here. If e1 was shown for u1 and now belongs
    // to u9, the pairs differ and nothing goes out.
    if (isEqual(shown, this.undelivered)) return true;
    void this.notifications.error(
      t("document-dispatch-delivery.notification.body.news"),
      t("document-dispatch-delivery.notification.title.news"),
    );
    return false;
  }

  private async enter(): Promise<void> {
    try {
      // A definition that is known already is not loaded again. `refresh` does not reject, so an
      // error caught below comes from one of the other two.
      await Promise.all([
        this.mappings.getOrLoadCachedDispatchMapping(this.definitionId, this.mappingId),
        this.definition ?? this.definitions.load(),
        this.refresh(),
      ]);
    } catch (error) {
      inject(ServerErrorService).report(
        error,
        "DeliverDispatchMappingController: Error loading the documents",
      );
    }
    // Home is only for a page that is still open and lacks its dispatch or its kind; missing
    // entries alone don't lead away.
    if (!this.isVisited || (this.mapping && this.definition)) return;
    inject(NavigationService).replaceByHome();
  }
}
