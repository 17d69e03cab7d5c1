import { isReplaced } from "@/base/update/is-replaced";
import { wait } from "./wait";

const NEXT_TRY = 5000;

/**
 * For what nobody asks for again: without a line, it comes as soon as it can. Rejects when it has failed so many
 * times although there is a line.
 */
export async function untilLoaded<T>(load: () => Promise<T>, mostFailures = Infinity): Promise<T> {
  for (let failures = 0; ;) {
    try {
      return await load();
    } catch (error) {
      const isOld = await isReplaced();
      // What the former version was made of never comes again.
      if (isOld) await new Promise(() => {});
      if (isOld === false && ++failures >= mostFailures) throw error;
      await wait(NEXT_TRY);
    }
  }
}
