import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { untilLoaded } from "@/base/utils/until-loaded";
import { inject } from "@/registry";
import { namesOfLeftChanges } from "@/ui/forms/left-changes";

/**
 * Forms save themselves: for what had not arrived when the app ended, nobody has to open them again. What was
 * being written in a group that is gone can be copied.
 */
export function saveLastWords(): void {
  appEvents.on("group:gone", async ({ groupId, name }) => {
    const user = inject(UserService);
    const { signInNumber } = user;
    const { offerDraftOf } = await untilLoaded(() => import("@/common/composer/lost-draft"));
    // Whoever signs in next has words of his own.
    if (signInNumber === user.signInNumber) await offerDraftOf(groupId, name);
  });
  inject(VlUpdateService).onStartup(() => {
    const stop = watch(
      () => namesOfLeftChanges().length > 0,
      async (isAnyLeft) => {
        if (!isAnyLeft) return;
        const { saveLeftForms } = await untilLoaded(
          () => import("@/components/form/fill/save-left-forms"),
        );
        saveLeftForms();
        stop();
      },
      { immediate: true },
    );
  });
}
