import { computed } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { LiveRecords } from "@/base/records/live-records";
import { type LoadingState, SharedLoad } from "@/base/records/shared-load";
import { SharedLoads } from "@/base/records/shared-loads";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { cachedEntry } from "@/base/storage/stored-entry";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inOrder } from "@/base/utils/in-order";
import { CacheService } from "@/common/cache/cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { type DocumentMetadata, type DocumentRead, uploaderOf } from "./document";
import { DocumentDataService, type DocumentDetails } from "./document-data.service";

/** A file of a group under its one id, by which the cache finds it. */
type GroupDocument = DocumentMetadata & { id: string };

const cacheVersion = cachedEntry<string>("currentDocumentCacheVersion");
const lastUpdate = cachedEntry<string>("documentsLastUpdate");

const CACHE_VERSION = "2.0";
/** What is stored serves the first screens. */
const START_DELAY = 8000;
const INTERVAL = 100_000;
const INTERVAL_DELAY = 4000;
const GROUP_DELAY = 3000;

/**
 * The files of the person's groups and chats: all of a group that has been open, and of every other one
 * those that the person is still asked to read.
 */
export class DocumentCacheService {
  private readonly data = inject(DocumentDataService);
  private readonly user = inject(UserService);
  private readonly activeItems = inject(ActiveItems);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  private readonly documents = new LiveRecords<GroupDocument>("cachedDocumentMap");
  /** One for each group that has been open. */
  private readonly groupLoads = new SharedLoads((groupId) => this.loadGroup(groupId));
  private readonly changesLoad = new SharedLoad(() => this.loadChanges());
  /** Files that somebody has asked for by name. */
  private readonly wanted = new Set<string>();
  private readonly toRead = computed(() => Object.values(this.documents.all).filter(isToBeRead));
  private readonly groupsToRead = computed(
    () => new Set(this.toRead.value.map(({ groupId }) => groupId)),
  );

  constructor() {
    const update = inject(VlUpdateService);
    const delayed = inject(DelayedCallsService);
    const refresh = () => this.refreshAllDocuments();
    update.onStartup(() => this.start());
    update.onSignInAndSignOut(
      () => void this.clearCacheForAllGroups().catch(() => undefined),
      () => this.clear(),
    );
    update.onInterval(
      () => void delayed.callWithDelayAndLowPrio("document_interval", INTERVAL_DELAY, refresh),
      INTERVAL,
    );
    update.onPushNotification({
      onNew: async ({ type }) => (type === "MESSAGE_DOCUMENT" ? refresh() : undefined),
    });
    // Badges hear of a file long before the interval comes round.
    for (const news of ["badges:documents:new", "badges:documents:reminder"] as const) {
      appEvents.on(news, () => void this.refreshAllDocuments(true).catch(() => undefined));
    }
    update.onChangeGroup(() => this.changeGroup());
    appEvents.on("group:clearcache", ({ groupId }) => {
      this.forgetGroup(groupId, inject(GroupCacheService).existsCachedGroup(groupId));
    });
    inject(CacheService).register({
      name: "documents",
      turn: "documents",
      clear: () => this.clearCacheForAllGroups(),
      clearForGroup: (groupId) => this.clearCacheForGroup(groupId),
    });
  }

  /** Whether there was an answer since the first sign-in. */
  get isKnown(): boolean {
    return Boolean(lastUpdate.value);
  }

  /** What a screen says of a group's files. */
  get documentLoadingState(): LoadingState {
    const { groupId } = this.activeItems;
    if (!groupId) return "loading";
    return this.groupLoads.of(groupId).state(this.getDocumentsOfGroup(groupId).length === 0);
  }

  /** The files of the group that is open come later than its messages: until then, none of them is gone. */
  stateOfFilesIn(groupId?: string): LoadingState {
    return groupId ? this.groupLoads.of(groupId).state(true) : "loading";
  }

  /** The newest first. */
  getDocumentsOfGroup(groupId: string): DocumentMetadata[] {
    return Object.values(this.documents.all)
      .filter((document) => document.groupId === groupId)
      .sort((one, other) => inOrder(other.uploadAt, one.uploadAt));
  }

  getDocument(galleryId: string): DocumentMetadata | undefined {
    return this.documents.all[galleryId];
  }

  /** Of all groups. */
  get all(): DocumentMetadata[] {
    return Object.values(this.documents.all);
  }

  /** Those that somebody asks the person to open. */
  get documentsToRead(): readonly DocumentMetadata[] {
    return this.toRead.value;
  }

  get groupsWithDocumentsToRead(): ReadonlySet<string | undefined> {
    return this.groupsToRead.value;
  }

  /** Loads all files of the group that is open. */
  async refreshDocumentsForActiveGroup(): Promise<void> {
    const { groupId } = this.activeItems;
    if (groupId) await this.loadDocumentsOfGroup(groupId);
  }

  /** For what is shown of a group that may not be open, such as a message that a search has found. */
  loadDocumentsOfGroup(groupId: string): Promise<void> {
    return this.groupLoads.of(groupId).run();
  }

  /**
   * Learns what has changed in all groups. Whoever knows of a change asks with `force`; a file that is
   * named comes in any case.
   */
  async refreshAllDocuments(force = false, galleryId?: string): Promise<void> {
    if (!this.user.signedIn()) return;
    if (galleryId) this.wanted.add(galleryId);
    await (force || galleryId ? this.changesLoad.runAgain() : this.changesLoad.run());
  }

  async clearCacheForAllGroups(): Promise<void> {
    this.clear();
    await this.refreshAllDocuments();
  }

  async clearCacheForGroup(groupId: string): Promise<void> {
    this.forgetGroup(groupId);
    if (groupId === this.activeItems.groupId) await this.groupLoads.of(groupId).runAgain();
  }

  /** An important file is no longer one that people are asked to read, or is again. */
  async setActiveStateOfDocument(groupId: string, galleryId: string, enabled: boolean) {
    this.notifications.showWithSpinner();
    const answer = this.data.setActiveStateOfDocument(groupId, galleryId, enabled);
    this.take(await this.written("error_setting_document_active_state", answer));
    this.notifications.success();
  }

  /** Answers who has read it now. */
  async putDocumentOfAnotherUserAsReadOrUnread(
    groupId: string,
    galleryId: string,
    userId: string,
    isRead: boolean,
  ): Promise<DocumentRead[]> {
    this.notifications.showWithSpinner();
    const { data } = this;
    const document = await this.written(
      "error_put_document_of_another_user_as_read",
      data.putDocumentOfAnotherUserAsReadOrUnread(groupId, galleryId, userId, isRead),
    );
    this.take(document);
    const user = await inject(UserCacheService)
      .getUser(userId)
      .catch(() => undefined);
    const userDisplayName = user?.smallProfile.userDisplayName ?? "";
    this.notifications.successWithLongShowTime(
      isRead
        ? t("documents.notification.body.set_status_of_another_user_to_read", { userDisplayName })
        : t("documents.notification.body.set_status_of_another_user_to_unread", {
            userDisplayName,
          }),
    );
    return document.reads ?? [];
  }

  async updateDocument(
    groupId: string,
    galleryId: string,
    name: string,
    details: DocumentDetails,
  ): Promise<void> {
    const answer = this.data.updateDocument(groupId, galleryId, name, details);
    this.take(await this.written("update_document_error", answer));
    this.notifications.success();
  }

  async deleteDocument(groupId: string, galleryId: string): Promise<void> {
    await this.deleteAll(groupId, [galleryId]);
    this.notifications.success();
  }

  /**
   * For files that nothing holds any more. Those of others stay, unless the person owns the group. Whoever has
   * taken them out is told of a failure only.
   */
  async deleteUnheld(groupId: string, galleryIds: readonly string[]): Promise<void> {
    const me = this.user.getUserId();
    const isOwner = inject(GroupCacheService).getGroupWrapper(groupId)?.isCurrentUserGroupOwner;
    const mine = galleryIds.filter((galleryId) => {
      const document = this.getDocument(galleryId);
      // Whose the others are, the back end knows.
      return isOwner || !document || uploaderOf(document) === me;
    });
    await this.deleteAll(groupId, mine, { isUnasked: true }).catch(() => undefined);
  }

  /** For files that the back end has deleted, or is about to. */
  forget(galleryIds: readonly string[]): void {
    for (const galleryId of galleryIds) this.documents.remove(galleryId);
  }

  /** Takes over a file's record that somebody has asked for alone. */
  take(document: DocumentMetadata): DocumentMetadata {
    return document.groupId ? this.documents.take(withId(document)) : document;
  }

  private start(): void {
    if (!this.user.signedIn()) return;
    if (cacheVersion.value !== CACHE_VERSION) {
      void this.clearCacheForAllGroups().catch(() => undefined);
      return;
    }
    const refresh = () => this.refreshAllDocuments();
    const delayed = inject(DelayedCallsService);
    void delayed.callWithDelayAndLowPrio("document_refresh_all_documents", START_DELAY, refresh);
  }

  private clear(): void {
    this.documents.clear();
    this.groupLoads.drop();
    this.changesLoad.drop();
    lastUpdate.value = undefined;
    cacheVersion.value = CACHE_VERSION;
  }

  /** What people are asked to read in their groups, the app says also where these are not open. */
  private forgetGroup(groupId: string, keepsToRead = false): void {
    this.groupLoads.drop(groupId);
    const kept = keepsToRead ? this.documentsToRead.map(({ galleryId }) => galleryId) : [];
    const ids = this.idsOfGroup(groupId).filter((id) => !kept.includes(id));
    this.documents.merge([], this.documents.ask(), ids);
  }

  private changeGroup(): void {
    const { groupId } = this.activeItems;
    if (!groupId) return;
    inject(DelayedCallsService).callWithDelayGroupSpecific(groupId, GROUP_DELAY, () => {
      this.refreshDocumentsForActiveGroup().catch(() => undefined);
    });
  }

  private async loadGroup(groupId: string): Promise<() => void> {
    const asked = this.documents.ask();
    const answer = await this.serverErrors.logged(
      "DocumentCacheService: find metadata error",
      this.data.findGroupGalleryMetadata(groupId),
    );
    const present = listOf(answer).filter(({ markedAsTrash }) => !markedAsTrash);
    return () => {
      this.documents.merge(present.map(withId), asked, this.idsOfGroup(groupId));
    };
  }

  private async loadChanges(): Promise<() => void> {
    const asked = this.documents.ask();
    const wanted = [...this.wanted];
    const answer = await this.serverErrors.logged(
      "DocumentCacheService, _refreshAllDocuments: Error refreshing documents",
      this.data.loadDocumentsSinceLastUpdate(lastUpdate.value),
    );
    // Only then its changes count as known.
    const changed = listOf(answer.documentMetadata);
    return () => {
      const gone = changed.filter(({ markedAsTrash }) => markedAsTrash);
      const rest = changed.filter(({ markedAsTrash }) => !markedAsTrash);
      const kept = rest.filter((document) => this.isKept(document)).map(withId);
      this.documents.merge(
        kept,
        asked,
        gone.map(({ galleryId }) => galleryId),
      );
      lastUpdate.value = answer.lastUpdate;
      // What was asked for meanwhile, the next answer brings.
      for (const galleryId of wanted) this.wanted.delete(galleryId);
    };
  }

  /** Of groups that nobody has opened, only what the person is asked to read. */
  private isKept(document: DocumentMetadata): boolean {
    const { galleryId, groupId } = document;
    return (
      isToBeRead(document) ||
      groupId === this.activeItems.groupId ||
      galleryId in this.documents.all ||
      this.wanted.has(galleryId)
    );
  }

  private idsOfGroup(groupId: string): string[] {
    return this.getDocumentsOfGroup(groupId).map(({ galleryId }) => galleryId);
  }

  private async deleteAll(
    groupId: string,
    galleryIds: readonly string[],
    options?: { isUnasked: true },
  ): Promise<void> {
    const deleteOne = async (galleryId: string) => {
      try {
        await this.data.deleteDocument(groupId, galleryId, options);
      } catch (error) {
        if (options?.isUnasked && this.serverErrors.getStatusCode(error) === 403) return;
        throw error;
      }
      this.documents.remove(galleryId);
    };
    await this.written("delete_document_error", Promise.all(galleryIds.map(deleteOne)));
  }

  /** Whoever asked for a change is told when it did not come about. */
  private written<T>(failure: WriteFailure, answer: Promise<T>): Promise<T> {
    return this.serverErrors.told(`DocumentCacheService: ${failure}`, answer, [
      `documents.notification.body.${failure}`,
      `documents.notification.title.${failure}`,
    ]);
  }
}

type WriteFailure =
  | "error_setting_document_active_state"
  | "error_put_document_of_another_user_as_read"
  | "update_document_error"
  | "delete_document_error";

const withId = (document: DocumentMetadata): GroupDocument => ({
  ...document,
  id: document.galleryId,
});

const isToBeRead = ({ active, important, currentUserRead }: DocumentMetadata): boolean =>
  Boolean(active && important && !currentUserRead);

/** Some networks answer with success, and with nothing. */
function listOf(documents: DocumentMetadata[] | undefined): DocumentMetadata[] {
  if (Array.isArray(documents)) return documents;
  throw new Error("DocumentCacheService: documentMetadata is not set in server response");
}
