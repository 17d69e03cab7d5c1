/*
 * Gives the priorities of a task their names, icons and colors, and lets the person pick one from
 * an action sheet. The sheet takes its signs and names from the same functions that are exported
 * for other views, so they look alike.
 */
import { mdiCircle, mdiCircleOutline } from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import type { EditableTask, Priority } from "../task";

const COLORS: Record<Priority, string> = {
  1: "var(--q-negative)",
  2: "var(--q-warning)",
  3: "var(--q-info)",
};

export function nameOfPriority(priority: Priority): string {
  if (priority === 1) return t("tasks.label.priority.high");
  return priority === 2 ? t("tasks.label.priority.medium") : t("tasks.label.priority.low");
}

/** Empty while there is none. */
export function signOfPriority(priority?: Priority) {
  return priority
    ? { icon: mdiCircle, color: COLORS[priority] }
    : { icon: mdiCircleOutline, color: "var(--vl-border)" };
}

/** Answers nothing where none is chosen. */
export function selectPriority(
  current: Priority | undefined,
  event: Event,
): Promise<EditableTask | undefined> {
  // The fourth entry, undefined, is the button for no priority. It is the selected one while
  // `current` is undefined.
  const buttons = ([1, 2, 3, undefined] as const).map((priority) => {
    const { icon, color } = signOfPriority(priority);
    return {
      text: priority ? nameOfPriority(priority) : t("tasks.label.priority.none"),
      icon,
      iconColor: color,
      isSelected: priority === current,
      // Choosing none answers an object whose `priority` is undefined, which differs from the
      // undefined answer of a sheet closed without a choice.
      onTap: (): EditableTask => ({ priority }),
    };
  });
  return inject(VlActionSheetService).show({ buttons, position: "down" }, event);
}
