import { isReplaced } from "@/base/update/is-replaced";
import { wait } from "./wait";

const NEXT_TRY = 5000;

/** For what nobody asks for again: without a line, it comes as soon as it can. */
export async function untilLoaded<T>(load: () => Promise<T>): Promise<T> {
  for (;;) {
    try {
      return await load();
    } catch {
      // What the former version was made of never comes again.
      if (await isReplaced()) await new Promise(() => {});
      await wait(NEXT_TRY);
    }
  }
}
