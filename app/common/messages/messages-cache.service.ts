import { effectScope, watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { RequestFailure, TIMED_OUT } from "@/base/requests/http-client";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { cachedMap, plain } from "@/base/storage/stored-entry";
import { isInFront } from "@/base/update/is-in-front";
import { connectionEvents } from "@/base/update/resume-triggers";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { untilDrawn } from "@/base/utils/until-drawn";
import { BadgeCacheService } from "@/common/badges/badge-cache.service";
import { CacheService } from "@/common/cache/cache.service";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { GalleryCacheService } from "@/common/groups/gallery-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { GroupMessages, type MessageSource } from "./group-messages";
import { passOnNotice } from "./group-notices";
import { type ChatMessage, type Message, pictureIdsOf } from "./message";
import { takeNews } from "./message-news";
import { MessagesDataService } from "./messages-data.service";
import { MessagesWebsocketService } from "./messages-websocket.service";
import { isShown } from "./system-message";
import { keepUnsaved, leftUnsavedOf } from "./unsaved-messages";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Somebody else has written in the group that is open. */
    "message:received": { groupId: string; message: Message };
    /** The back end has a message of the person's own. */
    "message:new-message-sent": { groupId: string; message: Message };
  }
}

/** What is stored of a group: enough for its page to be there at once. */
interface StoredMessages {
  messages: ChatMessage[];
  hasOlder: boolean;
  /** As in `GroupMessages`. */
  completeUntil: number;
}

const MOST_STORED = 40;
/** In milliseconds: by then the back end knows who listens. */
const SUBSCRIBED = 3000;
/** Who writes fast has several messages stored at once. */
const STORE_DELAY = 300;

/** The messages of the groups that were open, and the live line to the one that is. */
export class MessagesCacheService {
  private readonly data = inject(MessagesDataService);
  private readonly socket = inject(MessagesWebsocketService);
  private readonly user = inject(UserService);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly stored = cachedMap<StoredMessages>("cachedMessagesMap", (stored) =>
    Array.isArray(stored?.messages),
  );
  private readonly groups = new Map<string, GroupMessages>();
  /** What is watched here outlives the screen that has opened a group first. */
  private readonly scope = effectScope(true);
  private openGroupId?: string;
  /** The group of the live line, once all is known that was written there before. */
  private followedGroupId?: string;
  private get openMessages() {
    return this.openGroupId ? this.groups.get(this.openGroupId) : undefined;
  }
  private get groupCache() {
    return inject(GroupCacheService);
  }

  constructor() {
    const update = inject(VlUpdateService);
    update.onSignInAndSignOut(
      () => this.clearCacheForAllGroups(),
      () => this.clearCacheForAllGroups(),
    );
    const lookAway = () => this.openMessages?.lookAway();
    document.addEventListener("visibilitychange", () => document.hidden && lookAway());
    connectionEvents().addEventListener("offline", lookAway);
    update.onResumeOrOnline(() => void this.catchUp(this.openGroupId));
    update.onPushNotification({
      // So that they are there when the person opens the group.
      onNew: async ({ groupId }) => {
        if (!groupId || groupId === this.openGroupId) return;
        this.messagesOf(groupId);
        await this.catchUp(groupId);
      },
    });
    appEvents.on("group:clearcache", ({ groupId }) => {
      this.clearCacheForGroup(groupId);
      // Whoever has left a group hears no more of what is written there.
      if (groupId === this.socket.groupId) this.socket.close();
    });
    inject(CacheService).register({
      name: "messages",
      turn: "documents",
      clear: () => this.clearCacheForAllGroups(),
      clearForGroup: (groupId) => this.loadAnew(groupId),
    });
  }

  /** Opens a group: its messages are there at once if they are stored, and grow from now on. */
  open(groupId: string): GroupMessages {
    const messages = this.messagesOf(groupId);
    // Another window may have been closed while it sent something.
    void this.takeUnsaved(groupId, messages);
    // Showing them makes them known: what is new is asked before.
    const { messageNew } = this.groupCache.getGroupWrapper(groupId)?.badgesFromServer ?? {};
    messages.newIds = (messageNew?.values ?? []).map(({ id }) => id);
    messages.isAway = document.hidden;
    // A load that has failed is tried again now.
    if (messages.status === "messages_loading_error") messages.status = undefined;
    this.openGroupId = groupId;
    void this.follow(groupId);
    return messages;
  }

  /** The live line also says who joins a group and who leaves it. It stays until another group has it. */
  listen(groupId: string): void {
    if (groupId === this.socket.groupId) return;
    this.followedGroupId = undefined;
    this.socket.connectToGroup({
      groupId,
      onMessage: (message) => this.receive(groupId, message),
      onConnected: () => {
        inject(GalleryCacheService).expectGap(groupId);
        void this.catchUp(groupId);
        // What is written while the subscription is on its way comes with neither of the two.
        setTimeout(() => groupId === this.openGroupId && void this.catchUp(groupId), SUBSCRIBED);
      },
    });
  }

  /** For what lies over the page for a while. Returns what gives the line back to the group that had it. */
  listenMeanwhile(groupId: string): () => void {
    const { socket, followedGroupId } = this;
    const former = socket.groupId;
    this.listen(groupId);
    return () => {
      // Somebody may have gone on to another group.
      const next = inject(ActiveItems).groupId ?? former;
      if (!next || groupId !== socket.groupId || groupId === next) return;
      this.listen(next);
      // What was written there meanwhile is news.
      if (next === former) this.followedGroupId = followedGroupId;
    };
  }

  /** Until somebody listens again. */
  hangUp(): void {
    this.socket.close();
  }

  /** The group is out of sight. Its page may be there again soon. */
  close(groupId: string): void {
    if (groupId === this.openGroupId) this.openGroupId = undefined;
  }

  /** The person has gone elsewhere. Whoever comes back begins at the newest messages. */
  leave(groupId: string): void {
    const messages = this.groups.get(groupId);
    if (!messages) return;
    if (!messages.hasNewer) this.store(groupId, messages);
    this.restore(groupId, messages);
  }

  messagesOf(groupId: string): GroupMessages {
    const present = this.groups.get(groupId);
    if (present) return present;
    const messages = new GroupMessages(this.sourceOf(groupId));
    this.restore(groupId, messages);
    this.groups.set(groupId, messages);
    this.keepStored(groupId, messages);
    void this.takeUnsaved(groupId, messages);
    return messages;
  }

  /** Learns what has come, changed or gone meanwhile. Whoever shows the group sees whether it has failed. */
  async catchUp(groupId?: string): Promise<void> {
    const messages = groupId && this.groups.get(groupId);
    if (!messages) return;
    try {
      await this.serverErrors.logged(
        "MessagesCacheService: Error loading missed messages",
        messages.refresh((missed) => this.takeMissed(groupId, messages, missed)),
      );
    } catch (error) {
      // What comes over the live line would stand below a hole. The next try takes another way.
      const hasTimedOut = error instanceof RequestFailure && error.status === TIMED_OUT;
      if (hasTimedOut && groupId === this.openGroupId) await this.catchUp(groupId);
      // The person may not be a member any more. Then the group goes, too.
      else await this.groupCache.getOrLoadGroupWrapper(groupId, true).catch(() => undefined);
    }
  }

  clearCacheForGroup(groupId: string): void {
    this.groups.delete(groupId);
    delete this.stored.items[groupId];
  }

  clearCacheForAllGroups(): void {
    this.groups.clear();
    this.stored.clear();
    this.openGroupId = undefined;
    this.socket.close();
  }

  /** An answer that was asked for before a sign-out finds nobody any more. */
  private sourceOf(groupId: string): MessageSource {
    const load = async (question: Promise<Message[]>) => {
      const { signInNumber } = this.user;
      const messages = await question;
      if (signInNumber !== this.user.signInNumber) throw new Error("The sign-in has ended");
      return messages;
    };
    return {
      newest: (count) => load(this.data.listNew(groupId, count)),
      before: (id, count) => load(this.data.listOld(groupId, count, id)),
      after: (id, count) => load(this.data.listNext(groupId, count, id)),
      around: (id, count) => load(this.data.listSurround(groupId, count, id)),
    };
  }

  private receive(groupId: string, message: Message): void {
    const messages = this.messagesOf(groupId);
    if (message.systemMessage && takeNews(groupId, messages, message)) return;
    if (message.systemMessage) passOnNotice(groupId, message);
    if (!isShown(message)) return messages.noteArrival(message);
    // Whoever has the gallery open, or leafs through it, finds them there.
    if (pictureIdsOf(message).length > 0) {
      void inject(GalleryCacheService)
        .refreshGallery(groupId)
        .catch(() => undefined);
    }
    // In the chat, the message itself asks for them.
    if (groupId !== this.openGroupId && message.documentEmbeddedGalleryIds?.length) {
      void inject(DocumentCacheService)
        .refreshAllDocuments(true)
        .catch(() => undefined);
    }
    if (messages.findSent(message.cmId)) {
      messages.save(message.cmId, message);
      messages.noteArrival(message);
      // Of a file that was sent, nobody else says so.
      appEvents.emit("message:new-message-sent", { groupId, message });
    } else if (!messages.find(message.id)) {
      const isOwn = message.userId === this.user.getUserId();
      messages.receive(message, isOwn);
      // A file is only read by whoever opens it.
      const isRead =
        message.messageType !== "DOCUMENT" && groupId === this.openGroupId && isInFront();
      if (!isOwn && !isRead && !message.systemMessage) {
        inject(BadgeCacheService).countMessage(groupId, message);
      }
      appEvents.emit("message:received", { groupId, message });
    }
  }

  /** What was written while the line was down is news, as if it had come over the line. */
  private takeMissed(groupId: string, messages: GroupMessages, missed: readonly Message[]): void {
    if (groupId !== this.socket.groupId) return;
    if (groupId !== this.followedGroupId) {
      // Whoever opens a group finds it as it is.
      this.followedGroupId = groupId;
      return;
    }
    for (const message of missed) if (message.systemMessage) passOnNotice(groupId, message);
    if (!messages.isAway) return;
    const me = this.user.getUserId();
    const ofOthers = missed.filter(({ userId }) => userId !== me);
    if (ofOthers.length > 0)
      messages.newIds = [...messages.newIds, ...ofOthers.map(({ id }) => id)];
  }

  /** The page is there before anything is asked for it. */
  private async follow(groupId: string): Promise<void> {
    await untilDrawn();
    if (groupId !== this.openGroupId) return;
    const isNew = groupId !== this.socket.groupId;
    this.listen(groupId);
    // A line that stands asks by itself.
    if (!isNew || this.socket.status !== "connected") await this.catchUp(groupId);
  }

  /** Whoever looks at the group goes on with it. */
  private loadAnew(groupId: string): void {
    const messages = this.groups.get(groupId);
    delete this.stored.items[groupId];
    messages?.restore([], true);
    if (groupId === this.openGroupId) void this.catchUp(groupId);
  }

  private restore(groupId: string, messages: GroupMessages): void {
    const stored = plain(this.stored.items)[groupId];
    messages.restore(stored?.messages ?? [], stored?.hasOlder ?? true, stored?.completeUntil);
  }

  private async takeUnsaved(groupId: string, messages: GroupMessages): Promise<void> {
    const unsaved = await leftUnsavedOf(groupId);
    if (this.groups.get(groupId) !== messages) return;
    messages.addUnsaved(unsaved);
    // Some have arrived after all.
    keepUnsaved(groupId, messages.messages, unsaved);
  }

  /** Writes the end of the list whenever it has changed, and at once what the person has written. */
  private keepStored(groupId: string, messages: GroupMessages): void {
    let storing: ReturnType<typeof setTimeout> | undefined;
    const store = (present: readonly ChatMessage[], former: readonly ChatMessage[]) => {
      keepUnsaved(groupId, present, former);
      this.noteFailures(groupId, messages);
      if (messages.hasNewer) return;
      clearTimeout(storing);
      storing = setTimeout(() => this.store(groupId, messages), STORE_DELAY);
    };
    this.scope.run(() => watch(() => messages.messages, store, { flush: "sync" }));
  }

  /** Lists of groups show where something was not sent. */
  private noteFailures(groupId: string, { messages }: GroupMessages): void {
    const wrapper = this.groupCache.getGroupWrapper(groupId);
    const hasFailed = messages.some(({ state }) => state === "error");
    if (wrapper && Boolean(wrapper.isMessageSendError) !== hasFailed) {
      wrapper.isMessageSendError = hasFailed;
    }
  }

  private store(groupId: string, messages: GroupMessages): void {
    if (this.groups.get(groupId) !== messages) return;
    const { saved, completeUntil } = messages;
    this.stored.items[groupId] = {
      messages: saved.slice(-MOST_STORED),
      hasOlder: messages.hasOlder || saved.length > MOST_STORED,
      completeUntil,
    };
  }
}
