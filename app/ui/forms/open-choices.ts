/** Else some systems choose with every key, without showing what there is. */
export function openChoices(event: KeyboardEvent): void {
  const select = event.target as HTMLSelectElement;
  const chooses = event.key.startsWith("Arrow") || event.key.length === 1;
  if (!chooses || event.ctrlKey || event.metaKey || !("showPicker" in select)) return;
  event.preventDefault();
  select.showPicker();
}
