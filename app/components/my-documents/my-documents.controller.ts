import { markRaw } from "vue";
import { appEvents } from "@/base/events/app-events";
import { SharedLoad } from "@/base/records/shared-load";
import { BadgeCacheService } from "@/common/badges/badge-cache.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { DocumentActionSheetService } from "@/common/documents/document-action-sheet.service";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { type DocumentRow, documentRow } from "./document-row";

/** Each load brings every document of the person. */
const RECENT = 30_000;

/** Every document that has reached the person: from groups, events, posts and forms, and those for nobody else. */
export class MyDocumentsController extends Controller {
  /** None while they are loading. */
  rows?: readonly DocumentRow[];
  private loadedAt = -Infinity;
  private isAskingForBadges = false;
  private readonly load = new SharedLoad(async () => {
    const begin = Date.now();
    const newEntries = await this.loadNewEntries();
    const documents = await inject(DocumentLookupService).loadAllUserDocuments();
    return () => {
      this.rows = markRaw(documents.map((document) => documentRow(document, newEntries)));
      this.loadedAt = begin;
    };
  });

  constructor() {
    super();
    this.untilEnd(
      appEvents.on("badges:new-document-dispatch-entries", () => {
        if (!this.isAskingForBadges) void this.refresh();
      }),
      appEvents.on("language:changed", () => void this.refresh()),
      appEvents.on("update:document-updated", ({ galleryId, currentUserRead }) => {
        if (currentUserRead) this.markAsRead(galleryId);
      }),
    );
  }

  override beforeEnter(): void {
    // What has just been loaded is seen now. After a failure, nobody has seen anything.
    if (Date.now() - this.loadedAt < RECENT && !this.hasFailed) this.resetBadges();
    else void this.refresh();
  }

  get hasFailed(): boolean {
    return this.load.state(!this.rows).endsWith("error");
  }

  /** Answers when it is over, well or not. */
  async refresh(): Promise<void> {
    try {
      await this.load.runAgain();
      if (this.isVisited) this.resetBadges();
    } catch {
      // The page says so.
    }
  }

  showMenu({ document }: DocumentRow, event: Event): void {
    const sheets = inject(DocumentActionSheetService);
    sheets.showGenericDocumentActionSheet(document, { withJumpToParent: true }, event);
  }

  /** What is new is to be marked before it counts as seen, also when the page opens first of all. */
  private async loadNewEntries(): Promise<string[]> {
    const badges = inject(BadgeCacheService);
    this.isAskingForBadges = true;
    await badges.refresh().catch(() => undefined);
    this.isAskingForBadges = false;
    return [...badges.getDispatchMappingBadges()];
  }

  private markAsRead(galleryId: string): void {
    if (!this.rows?.some(({ id }) => id === galleryId)) return;
    const read = (row: DocumentRow) =>
      row.id === galleryId ? { ...row, isUnread: false, isNew: false } : row;
    this.rows = markRaw(this.rows.map(read));
  }

  /** Whoever looks at the page has seen what is new on it. */
  private resetBadges(): void {
    void inject(BadgeResetService).resetAllDispatchBadges();
  }
}
