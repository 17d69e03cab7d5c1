import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import type { Group } from "./group";

/** One group or chat as the app hands it out: everybody who shows it shares this one object. */
export interface GroupWrapper {
  group: Group;
  isCurrentUserGroupOwner: boolean;
  isCurrentUserGroupAuthor: boolean;
}

/** Says anew what follows from the record. */
export function deriveGroupWrapper(wrapper: GroupWrapper): void {
  const { id } = wrapper.group;
  wrapper.isCurrentUserGroupOwner = inject(UserService).isGroupOwner(id);
  wrapper.isCurrentUserGroupAuthor = inject(UserService).isGroupAuthor(id);
}
