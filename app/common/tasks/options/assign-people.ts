/*
 * Lets a person choose the users and groups for a task, and asks for consent where the choice
 * could cost that person the task. `chooseAssignees` opens the dialog through `choosePeople`,
 * passes each choice to `assignPeople` for the check, merges it with what others have set
 * meanwhile and hands the result to `save`. A false answer on that way leaves the dialog's choice
 * standing. Nothing is stored here: the caller's `save` does that.
 */
import { t } from "@/base/language/texts";
import { layOver } from "@/base/records/lay-over";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import type { Restriction, StoredRestriction } from "@/common/users/restriction";
import { UserGroupCacheService } from "@/common/users/user-group-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { EditableTask, Task } from "../task";
import { TaskContainersService } from "../task-containers.service";

export interface Assignment {
  assigneeRestriction: Restriction;
  /** The person does not see the task any more. */
  losesSight: boolean;
}

/** Lets the person choose who is to do something. Answers nothing where that stays as it is. */
export async function choosePeople(
  people: StoredRestriction,
  use?: (people: Restriction) => Promise<boolean>,
): Promise<Restriction | undefined> {
  const { userIds = [], userGroupIds = [] } = people ?? {};
  const chosen = await inject(VlModalService).showAddUsersAndUserGroupsFromBottom({
    alreadyIncludedUserIds: userIds,
    alreadyIncludedUserGroupIds: userGroupIds,
    showAlreadyIncludedUserIdsAndUserGroupIdsInInvitedList: true,
    selectUserGroupsEnabled: true,
    canInviteHimself: true,
    nextStepButtonKeyIfEmptyList: "common.button.save",
    nextStepButtonKeyIfNotEmptyList: "common.button.add",
    titleKey: "common.label.user_and_user_groups",
    contextForRecentlyAddedUsersAndUserGroupsList: "add-assigned-task-users",
    use,
  });
  return chosen ?? undefined;
}

/**
 * Lets the person choose who is to do a task. Those whom others add meanwhile stay. `save` answers whether
 * the task is theirs: until then, they stay chosen.
 */
export async function chooseAssignees(
  getTask: () => EditableTask,
  record: Task | undefined,
  save: (assignment: Assignment) => Promise<boolean>,
): Promise<void> {
  // The state the person started from. The later merge needs it to tell a removal by this person
  // from an addition by somebody else.
  const before = assigneesOf(getTask());
  await choosePeople(before, async (people) => {
    const assignment = await assignPeople(getTask(), people, record);
    if (!assignment) return false;
    // The task is read again, since the question may have taken a while. If it began with "me",
    // now has "me" and "her", and the person chose nobody, "her" remains.
    const assigneeRestriction = layOver(assigneesOf(getTask()), before, people);
    return save({ ...assignment, assigneeRestriction });
  });
}

/** Gives a task to others. Whoever may lose it by that is asked first. */
export async function assignPeople(
  task: EditableTask,
  assigneeRestriction: Restriction,
  record?: Task,
): Promise<Assignment | undefined> {
  const list = inject(TaskContainersService).find(task.containerId ?? "")?.taskContainer;
  // A visitor has the task without its list: the list is unknown here or visible just through the
  // task. Without a record, as for a task not yet stored, nobody is a visitor.
  const isVisitor = Boolean(record) && (!list || Boolean(list.visibleThroughTask));
  const isOwnList = Boolean(list?.defaultContainer);
  const me = inject(UserService).getUserId()!;
  // In the person's own default list, a task can be lost if somebody else created it.
  const mayLoseIt = isVisitor || (isOwnList && record && record.createdBy !== me);
  let losesSight: boolean;
  try {
    // Sight is lost if the new people leave this person out and the present ones include him. The
    // cheap test comes first, so the groups are not looked up where nothing can be lost.
    losesSight =
      Boolean(mayLoseIt) &&
      !(await reaches(assigneeRestriction, me)) &&
      (await reaches(task.assigneeRestriction, me));
  } catch (error) {
    // The log has it already.
    if (!inject(ServerErrorService).handleError(error)) {
      void inject(NotificationFactory).unexpectedError();
    }
    return undefined;
  }
  // Visitors are asked even if they stay among the chosen people; others are asked when they would
  // lose the task.
  if (!losesSight && !isVisitor) return { assigneeRestriction, losesSight };
  const isAgreed = await inject(VlPopupService).confirm(
    t("tasks.popup.title.task_no_longer_visible"),
    t("tasks.popup.body.task_no_longer_visible"),
    t("common.button.yes_update"),
  );
  return isAgreed ? { assigneeRestriction, losesSight } : undefined;
}

/**
 * Gives both lists a value, so that merging also works for a task that has no assignees yet.
 */
const assigneesOf = ({ assigneeRestriction }: EditableTask): Restriction => ({
  userIds: [],
  userGroupIds: [],
  ...plain(assigneeRestriction),
});

function reaches(people: StoredRestriction, userId: string): Promise<boolean> {
  const { userIds = [], userGroupIds = [] } = people ?? {};
  return inject(UserGroupCacheService).isUserPartOfUserGroups(userId, userIds, userGroupIds);
}
