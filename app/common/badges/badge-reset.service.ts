/*
 * Takes unread items away once they have been seen: from the shown pushes, from the cached record
 * and at the back end. Most resets run through resetKeys, for whole kinds of news, or resetItem,
 * for one thing. Both clear the fitting pushes first and then hand the cache a change of the
 * record together with the call that tells the back end. Delivered documents skip the change of a
 * record and rely on a reload. Failures end in `logged`, except for markGroupAsUnread, whose
 * caller gets them.
 */
import { type AppEvents, appEvents } from "@/base/events/app-events";
import { ActiveItems } from "@/base/router/active-items";
import { type PushNotificationRecord, VlUpdateService } from "@/base/update/vl-update.service";
import { untilDrawn } from "@/base/utils/until-drawn";
import { ShownPushesService } from "@/common/push/shown-pushes.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { BadgeKey, ChannelBadgeKey, FormBadgeKey, GroupBadgeKey } from "./badge";
import { BadgeCacheService } from "./badge-cache.service";
import { withoutItem, withoutKey } from "./badge-change";
import { type BadgeKind, EVENT_KEYS } from "./badge-counts";
import { BadgeDataService } from "./badge-data.service";

interface WithGroup {
  group: { id: string };
}
interface WithChannel {
  channel: { id: string };
}
interface WithFormTemplate {
  formTemplate: { id: string };
}

/**
 * Screens say here what the person has seen on them. The numbers drop at once. With `force`, the back end
 * hears of it also when it has not announced anything yet, such as of messages that came while the chat
 * was open.
 */
export class BadgeResetService {
  private readonly cache = inject(BadgeCacheService);
  private readonly data = inject(BadgeDataService);
  private readonly update = inject(VlUpdateService);
  private readonly activeItems = inject(ActiveItems);
  private readonly pushes = inject(ShownPushesService);
  private readonly serverErrors = inject(ServerErrorService);

  /**
   * Nothing here takes these two listeners off again, so a second instance would send the same
   * resets once more.
   */
  constructor() {
    this.update.onChangeGroup(async ({ newActiveGroupWrapper }) => {
      // The person sees the group before anybody is told.
      await untilDrawn();
      // The load is not waited for; the two resets below start right after it.
      this.cache.reload();
      this.resetBadgeGroupSeen(newActiveGroupWrapper);
      this.markGroupAsRead(newActiveGroupWrapper);
    });
    appEvents.on("update:document-updated", (document) => this.documentOpened(document));
  }

  // Of a group or chat

  resetBadgeMessages = ({ group }: WithGroup, force?: boolean) =>
    this.resetOfGroup(group.id, ["messageNew", "messageReactionNew"], force);
  /**
   * Clears one part of memberSum. With two memberNew and one memberAdminNew, the number goes from
   * 3 to 1, and the rest needs the next method.
   */
  resetBadgeMemberNew = ({ group }: WithGroup) => this.resetOfGroup(group.id, ["memberNew"]);
  resetBadgeMemberAdminNew = ({ group }: WithGroup) =>
    this.resetOfGroup(group.id, ["memberAdminNew"]);
  /**
   * Thirteen keys, and so thirteen separate changes, each with its own call to the back end at
   * hand.
   */
  resetBadgeEvent = ({ group }: WithGroup) => this.resetOfGroup(group.id, EVENT_KEYS);
  resetBadgeGalleryNew = ({ group }: WithGroup) => this.resetOfGroup(group.id, ["galleryNew"]);
  resetBadgeGalleryDocument = ({ group }: WithGroup) =>
    this.resetOfGroup(group.id, ["galleryDocumentNew", "galleryDocumentUnread"]);

  resetBadgeGroupEventBadgeForOneEvent = (groupId: string, eventId: string) =>
    this.resetItem("group", groupId, eventId, () =>
      this.data.resetGroupEventBadge(groupId, eventId),
    );
  resetBadgeGroupDocumentBadgeForOneDocument = (groupId: string, galleryId: string) =>
    this.resetItem("group", groupId, galleryId, () =>
      this.data.resetGroupDocumentBadge(groupId, galleryId),
    );

  /** The person has opened it. */
  resetBadgeGroupSeen({ group }: WithGroup): void {
    if (this.update.isPaused()) return;
    // Only groupSeen changes in the record, which ends newGroup. Items under memberNew stay in it,
    // although the back end is told with the type that also stands for them.
    const change = this.cache.change(
      "group",
      group.id,
      (record) => (record.groupSeen ? record : { ...record, groupSeen: true }),
      () => this.data.resetGroupBadge(group.id, "MEMBER_NEW"),
    );
    // Nobody waits for this, and nobody has to catch anything: `logged` answers false where the
    // work fails.
    void this.logged(`the new group ${group.id}`, change);
  }

  /**
   * Unlike the resets of news, this does not ask whether updates are paused.
   */
  markGroupAsRead({ group }: WithGroup): void {
    const change = this.cache.change(
      "group",
      group.id,
      (record) => (record.groupUnread ? { ...record, groupUnread: false } : record),
      () => this.data.markGroupAsUnread(group.id, false),
    );
    void this.logged(`the mark of group ${group.id}`, change);
  }

  /** Rejects when it fails. The mark is gone then, too. */
  async markGroupAsUnread({ group }: WithGroup): Promise<void> {
    try {
      // It goes around `logged` on purpose of the result: the rejection has to reach the caller.
      // The last argument is `force`, so the back end is told in any case.
      await this.cache.change(
        "group",
        group.id,
        (record) => (record.groupUnread ? record : { ...record, groupUnread: true }),
        () => this.data.markGroupAsUnread(group.id, true),
        true,
      );
    } finally {
      // Runs after success and failure alike, so the record follows the back end again either way.
      this.cache.reload();
    }
  }

  // Of channels, tasks, forms and delivered documents

  resetBadgeChannelArticleNew = ({ channel }: WithChannel) =>
    this.resetOfChannel(channel.id, "articleNew");
  resetBadgeChannelArticleReactionNew = ({ channel }: WithChannel) =>
    this.resetOfChannel(channel.id, "articleReactionNew");
  /** The post itself, its likes, its comments and theirs. */
  resetBadgeChannelArticleNewForOneArticle = (channelId: string, articleId: string) =>
    this.resetItem("channel", channelId, articleId, () =>
      this.data.resetChannelArticleBadge(channelId, articleId),
    );

  resetBadgeForOneTask = (taskContainerId: string, taskId: string) =>
    this.resetItem("taskContainer", taskContainerId, taskId, () =>
      this.data.resetTaskBadge(taskContainerId, taskId),
    );

  resetBadgeFormAssignmentAndReminders = ({ formTemplate }: WithFormTemplate) =>
    this.resetOfForm(formTemplate.id, [
      "templateFormAssignment",
      "templateFormReminderCampaign",
      "templateFormReminderSurvey",
    ]);
  resetBadgeFormConfirm = ({ formTemplate }: WithFormTemplate) =>
    this.resetOfForm(formTemplate.id, ["templateFormConfirm"]);
  resetBadgeFormCancel = ({ formTemplate }: WithFormTemplate) =>
    this.resetOfForm(formTemplate.id, ["templateFormCancel"]);
  resetBadgeForm = (formTemplateId: string, formId: string) =>
    this.resetItem("form", formTemplateId, formId, () =>
      this.data.resetFormBadge(formTemplateId, formId),
    );

  resetBadgeDispatchMappingEntryNew = (dispatchMappingId: string, entryId: string) =>
    this.resetDispatched(() => this.data.resetDispatchBadge(dispatchMappingId, entryId), entryId);
  /**
   * Without an entry id, the pushes of all delivered documents are cleared, too.
   */
  resetAllDispatchBadges = () => this.resetDispatched(() => this.data.resetAllDispatchBadges());

  /** Some lists of files do not say from where they are. */
  private documentOpened(document: AppEvents["update:document-updated"]): void {
    const { type, galleryId, ...owner } = document;
    // For a delivered document the second key is the id of the mapping and the third that of the
    // entry. If an id is missing, nothing is reset.
    const { groupId, secondLevelKey, thirdLevelKey } = owner;
    if (type === "" && groupId) {
      void this.resetBadgeGroupDocumentBadgeForOneDocument(groupId, galleryId);
    } else if (type === "dispatch_mapping" && secondLevelKey && thirdLevelKey) {
      void this.resetBadgeDispatchMappingEntryNew(secondLevelKey, thirdLevelKey);
    }
  }

  private resetOfGroup(id: string, keys: readonly GroupBadgeKey[], force?: boolean): Promise<void> {
    // The method is handed on as a bare function, and without `bind` it would lose the `this`
    // through which it sends its request.
    return this.resetKeys("group", id, keys, this.data.resetGroupBadge.bind(this.data), force);
  }

  private resetOfChannel(id: string, key: ChannelBadgeKey): Promise<void> {
    return this.resetKeys("channel", id, [key], this.data.resetChannelBadge.bind(this.data));
  }

  private resetOfForm(id: string, keys: FormBadgeKey[]): Promise<void> {
    return this.resetKeys("form", id, keys, this.data.resetFormTemplateBadge.bind(this.data));
  }

  private async resetKeys(
    kind: BadgeKind,
    id: string,
    keys: readonly BadgeKey[],
    tell: (id: string, type: string) => Promise<unknown>,
    force = false,
  ): Promise<void> {
    // Done before the checks below: the pushes disappear even if the numbers have to stay for now.
    this.pushes.clear((push) => ownerOf(push) === id && keys.some((key) => isPushedAs(key, push)));
    const next = this.activeItems.switchingVerySoonToAnotherEntity;
    // When the app is about to go to another entity, this one counts as not seen. A switch to this
    // very id does not stop the reset.
    if (this.update.isPaused() || (next && next !== id)) return;
    // Every key has its own `logged`, so one that fails neither stops the others nor makes the
    // Promise.all below reject.
    const changes = keys.map((key) =>
      this.logged(
        `${key} of ${kind} ${id}`,
        this.cache.change(kind, id, withoutKey(key), () => tell(id, typeName(key)), force),
      ),
    );
    await Promise.all(changes);
  }

  private async resetItem(
    kind: BadgeKind,
    id: string,
    itemId: string,
    tell: () => Promise<unknown>,
  ): Promise<void> {
    if (!id || !itemId) return;
    this.pushes.clear((push) => ownerOf(push) === id && itemsOf(push).includes(itemId));
    if (this.update.isPaused()) return;
    // No key is named, only the id of the item. The change is always forced, so the back end is
    // told even of an item that the record does not hold yet.
    const change = this.cache.change(kind, id, withoutItem(itemId), tell, true);
    if (await this.logged(`${itemId} of ${kind} ${id}`, change)) this.cache.reload();
  }

  /**
   * Here the pause is checked first, so the pushes stay as well. There is no change of a record
   * before the call; the numbers drop with the reload that follows a success.
   */
  private async resetDispatched(tell: () => Promise<unknown>, entryId?: string): Promise<void> {
    if (this.update.isPaused()) return;
    this.pushes.clear((push) =>
      entryId ? push.dispatchMappingEntryId === entryId : push.dispatchMappingId,
    );
    if (await this.logged("delivered documents", tell())) this.cache.reload();
  }

  /** Answers whether it has worked. After a failure, the next load brings back what is still unread. */
  private async logged(what: string, work: Promise<unknown>): Promise<boolean> {
    try {
      await this.serverErrors.logged(`BadgeCacheService: Error resetting badges, ${what}`, work);
      return true;
    } catch {
      return false;
    }
  }
}

/**
 * An underscore goes before each capital, then all is put in capitals: galleryDocumentNew becomes
 * gallery_Document_New and then GALLERY_DOCUMENT_NEW. By that rule articleNew would become
 * ARTICLE_NEW, but the back end is told ARTICLE_PUBLISHED.
 */
function typeName(key: BadgeKey): string {
  if (key === "articleNew") return "ARTICLE_PUBLISHED";
  return key.replace(/[A-Z]/g, "_$&").toUpperCase();
}

/**
 * The order decides when a push names several: one with a channel and a group belongs to the
 * channel. A push with none of them gives undefined and equals no id.
 */
const ownerOf = (push: PushNotificationRecord) =>
  push.channelId ?? push.groupId ?? push.taskContainerId ?? push.formTemplateId;

/**
 * Ids that a push lacks stay in the list as undefined, which matches no item id.
 */
const itemsOf = (push: PushNotificationRecord) => [
  push.articleId,
  push.eventId,
  push.galleryId,
  push.taskId,
  push.formId,
];

/** Of a group, a message, a new member, an event and a file are pushed each in their way. */
function isPushedAs(key: BadgeKey, push: PushNotificationRecord): boolean {
  // Pushes of channels, task lists and forms are not told apart by key: a reset of articleNew also
  // clears the channel's push about a reaction.
  if (!push.groupId) return true;
  // A push about a reaction to a message names its member, too.
  if (push.messageId && !push.galleryId) return key.startsWith("message");
  // The order of these checks matters, as the first id that is found decides. A push with both a
  // member and an event counts as one about the member.
  if (push.memberId) return key.startsWith("member");
  if (push.eventId) return key.startsWith("event");
  // A push of a group that names none of these things fits no key and stays.
  return Boolean(push.galleryId) && key.startsWith("gallery");
}
