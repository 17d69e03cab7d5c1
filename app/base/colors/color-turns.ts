/** Hands out the colours of a list by turns, in an order that is new at each start of the app. */
export class ColorTurns {
  private readonly order: number[];
  private taken = 0;

  constructor(private readonly count: number) {
    this.order = shuffle([...Array(count).keys()]);
  }

  next(colors: string[]): string {
    return colors[this.order[this.taken++ % this.count]!]!;
  }
}

function shuffle<T>(items: T[]): T[] {
  for (let last = items.length - 1; last > 0; last--) {
    const other = Math.floor(Math.random() * (last + 1));
    [items[last], items[other]] = [items[other]!, items[last]!];
  }
  return items;
}
