import { mdiChatPlusOutline } from "@quasar/extras/mdi-v7";
import type { TextKey } from "@/base/language/texts";
import { GroupMemberService } from "@/common/groups/group-member.service";
import { mayCreateChats } from "@/common/groups/group-rights";
import { inject } from "@/registry";

/** Something new that people begin from every page. */
export interface Creation {
  /** What the button in the masthead says. */
  name: TextKey;
  /** Where it stands among others. */
  shortName: TextKey;
  icon: string;
  begin: () => unknown;
  isOffered: () => boolean;
}

const CREATIONS: Creation[] = [
  {
    name: "common.label.start_chat",
    shortName: "common.label.chat",
    icon: mdiChatPlusOutline,
    begin: () => inject(GroupMemberService).selectMembersAndStartDirectMessage(),
    isOffered: mayCreateChats,
  },
];

export const offeredCreations = () => CREATIONS.filter(({ isOffered }) => isOffered());
