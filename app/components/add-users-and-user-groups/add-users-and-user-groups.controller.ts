import { DialogController } from "@/ui/modal/dialog";

interface AddUsersParameters {
  /** Those whom the opener has already. */
  alreadyIncludedUserIds: string[];
  vlIsNarrowInsetModal?: boolean;
}

/** Lets somebody choose people by their names. */
export class AddUsersAndUserGroupsController extends DialogController<
  AddUsersParameters,
  { userIds: string[] }
> {
  searchInput = "";
  userIds: string[] = [];

  /** A second tap takes the choice back. */
  toggle(userId: string): void {
    if (this.isIncluded(userId)) return;
    const others = this.userIds.filter((id) => id !== userId);
    this.userIds = others.length < this.userIds.length ? others : [...others, userId];
  }

  isIncluded(userId: string): boolean {
    return this.parameters.alreadyIncludedUserIds.includes(userId);
  }

  add(): void {
    this.closeModal({ userIds: this.userIds });
  }
}
