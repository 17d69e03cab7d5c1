interface PhoneBookLine {
  /** Of the first line that has names with it. */
  letter: string;
  userIds: string[];
}

/** Sorted people side by side, as many as there are columns. Each letter begins a line. */
export function phoneBookLines(
  userIds: readonly string[],
  letterOf: (userId: string) => string,
  columns: number,
): PhoneBookLine[] {
  const lines: PhoneBookLine[] = [];
  let current: string | undefined;
  for (const userId of userIds) {
    const letter = letterOf(userId);
    const line = lines.at(-1);
    if (line && letter === current && line.userIds.length < columns) line.userIds.push(userId);
    else lines.push({ letter: letter === current ? "" : letter, userIds: [userId] });
    current = letter;
  }
  return lines;
}
