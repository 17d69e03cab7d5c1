import { sortedByName } from "@/base/language/sort-names";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { search } from "@/common/groups/order-groups";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";

interface ChooseGroupsParameters {
  /** Leaves out the groups and chats in which the person only reads. */
  filterGroupsWithoutWriteMessagePermission?: boolean;
  /** Answers whether they have it; if not, the person has been told why. The comment is rich text, or empty. */
  send: (targets: readonly GroupWrapper[], comment: string) => Promise<boolean>;
}

/** Lets somebody choose groups, chats and people to whom a message goes, and add a few words. */
export class ChooseGroupsController extends DialogController<ChooseGroupsParameters> {
  private readonly cache = inject(GroupCacheService);
  private readonly notifications = inject(NotificationFactory);

  searchInput = "";
  /** In the order in which they were chosen. */
  private chosenIds: string[] = [];
  private isSending = false;

  get chosen(): GroupWrapper[] {
    return this.chosenIds.flatMap((id) => this.cache.getGroupWrapper(id) ?? []);
  }

  get groups(): GroupWrapper[] {
    return this.found.filter(({ group }) => !group.rapid);
  }

  get chats(): GroupWrapper[] {
    return this.found.filter(({ group }) => group.rapid);
  }

  isChosen({ group }: GroupWrapper): boolean {
    return this.chosenIds.includes(group.id);
  }

  toggle(wrapper: GroupWrapper): void {
    const { id } = wrapper.group;
    this.chosenIds = this.isChosen(wrapper)
      ? this.chosenIds.filter((chosen) => chosen !== id)
      : [...this.chosenIds, id];
  }

  /** Chooses the chat with somebody, which begins here if there is none yet. */
  async choosePerson(userId: string): Promise<void> {
    this.notifications.showWithSpinner();
    try {
      const chat = await inject(GroupChangesService).startDirectMessage([userId], true);
      this.notifications.hide();
      this.searchInput = chat.displayName;
      if (!this.isChosen(chat)) this.toggle(chat);
    } catch {
      // Why there is none, the person has been told.
    }
  }

  override hasUnsavedChanges(): boolean {
    return this.chosenIds.length > 0;
  }

  /** What could not be sent stays: nobody chooses and writes twice. */
  async send(comment: string): Promise<boolean> {
    if (this.isSending) return false;
    this.isSending = true;
    const isSent = await this.parameters.send(this.chosen, comment);
    this.isSending = false;
    if (isSent) this.closeModal();
    return isSent;
  }

  private get found(): GroupWrapper[] {
    const mayWrite = (wrapper: GroupWrapper) =>
      !this.parameters.filterGroupsWithoutWriteMessagePermission ||
      !wrapper.isCurrentUserNotAllowedToWriteMessages;
    const found = search(this.cache.getGroupWrappers(), this.searchInput).filter(mayWrite);
    return sortedByName(found, ({ displayName }) => displayName);
  }
}
