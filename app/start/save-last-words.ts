import { watch } from "vue";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject } from "@/registry";
import { namesOfLeftChanges } from "@/ui/forms/left-changes";

/** Forms save themselves: for what had not arrived when the app ended, nobody has to open them again. */
export function saveLastWords(): void {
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
