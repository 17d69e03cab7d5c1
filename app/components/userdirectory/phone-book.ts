/** People who stand beside each other, all of them under one letter. */
export interface BookLine {
  /** Where it begins. */
  letter?: string;
  /** Of the first one, in the whole book. */
  index: number;
  userIds: string[];
}

/** Sets people, who come in order of name, in lines of so many columns; each letter begins a new line. */
export function linesOfBook(
  userIds: readonly string[],
  letterOf: (userId: string) => string,
  columns: number,
): BookLine[] {
  const lines: BookLine[] = [];
  let letter: string | undefined;
  let line: BookLine | undefined;
  userIds.forEach((userId, index) => {
    const ownLetter = letterOf(userId);
    if (!line || ownLetter !== letter || line.userIds.length === columns) {
      line = { index, userIds: [], ...(ownLetter !== letter && { letter: ownLetter }) };
      lines.push(line);
      letter = ownLetter;
    }
    line.userIds.push(userId);
  });
  return lines;
}
