import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject } from "@/registry";
import { namesOfLeftChanges } from "@/ui/forms/left-changes";

/**
 * Forms save themselves: for what had not arrived when the app ended, nobody has to open them again. What was
 * being written in a group that is gone can be copied.
 */
export function saveLastWords(): void {
  appEvents.on("group:gone", async ({ groupId, name }) => {
    const { offerDraftOf } = await import("@/common/composer/lost-draft");
    await offerDraftOf(groupId, name);
  });
  inject(VlUpdateService).onStartup(() => {
    const stop = watch(
      () => namesOfLeftChanges().length > 0,
      async (isAnyLeft) => {
        if (!isAnyLeft) return;
        const { saveLeftForms } = await import("@/components/form/fill/save-left-forms");
        saveLeftForms();
        stop();
      },
      { immediate: true },
    );
  });
}
