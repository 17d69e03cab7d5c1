import { shallowRef } from "vue";
import { UserService } from "@/base/session/user.service";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { onVisits } from "@/controller";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { NavigationService } from "./navigation.service";

/** What is edited on a page. */
interface Edited {
  readonly hasChanges: boolean;
  reset(): void;
}

/** Answers whether the page may be left at once. Else whoever is sure that he wants to is sent again. */
type Guard = (goAgain: () => void) => boolean;

/** That of the open page. */
let guard: Guard | undefined;
const editedHere = shallowRef<Edited>();

/** Whether the open page would ask whoever leaves it. */
export const hasUnsavedChanges = (): boolean => Boolean(editedHere.value?.hasChanges);

/** Keeps changes on the page that is being set up from being lost: whoever leaves it is asked first. */
export function askBeforeLeaving(edited: Edited): void {
  let endWarning = () => {};
  onVisits(
    () => {
      guard = guardOf(edited);
      editedHere.value = edited;
      endWarning = warnOnReloadPage(() => edited.hasChanges);
    },
    () => {
      guard = undefined;
      editedHere.value = undefined;
      endWarning();
    },
  );
}

/** For the router, before it goes anywhere. */
export const mayLeavePage: Guard = (goAgain) => guard?.(goAgain) ?? true;

function guardOf(edited: Edited): Guard {
  const user = inject(UserService);
  const { signInNumber } = user;
  const stay = inject(NavigationService).keepPlace();
  let isAsking = false;

  async function ask(goAgain: () => void): Promise<void> {
    isAsking = true;
    const isSure = await inject(VlPopupService).showReallyLeavePageQuestion();
    isAsking = false;
    if (!isSure) return stay();
    edited.reset();
    goAgain();
  }

  return (goAgain) => {
    if (!edited.hasChanges || signInNumber !== user.signInNumber) return true;
    if (!isAsking) void ask(goAgain);
    return false;
  };
}
