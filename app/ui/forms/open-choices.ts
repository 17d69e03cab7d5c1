/** Else some systems choose with every arrow, without showing what there is. A letter chooses by itself. */
export function openChoices(event: KeyboardEvent): void {
  const select = event.target as HTMLSelectElement;
  if (!event.key.startsWith("Arrow") || event.ctrlKey || event.metaKey) return;
  if (!("showPicker" in select)) return;
  event.preventDefault();
  select.showPicker();
}
