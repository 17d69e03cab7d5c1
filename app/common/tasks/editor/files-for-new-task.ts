import { nextTick } from "vue";
import { t } from "@/base/language/texts";
import { chooseAttachments } from "@/common/files/choose-attachments";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** Files belong to a task that is there: who wants to add some is asked to save it. Answers them then. */
export async function filesForNewTask(
  save: () => Promise<boolean>,
  dropped?: File[],
): Promise<File[]> {
  const isAgreed = await inject(VlPopupService).confirm(
    t("tasks.notification.title.save_task_before_adding_attachments"),
    t("tasks.notification.body.save_task_before_adding_attachments"),
    t("common.button.yes_save"),
  );
  if (!isAgreed) return [];
  // It is saved meanwhile: phones open their chooser only right after the tap.
  const choosing = dropped ?? chooseAttachments();
  const isSaved = await save();
  const files = await choosing;
  // Whoever has gone on choosing wants it tried once more.
  if (!isSaved && (dropped || files.length === 0 || !(await save()))) return [];
  await nextTick();
  return files;
}
