import { wait } from "./wait";

const NEXT_TRY = 5000;

/** For what nobody asks for again: without a line, it comes as soon as it can. */
export async function untilLoaded<T>(load: () => Promise<T>): Promise<T> {
  for (;;) {
    try {
      return await load();
    } catch {
      await wait(NEXT_TRY);
    }
  }
}
