import { vlRemoteLogger } from "@/base/log/remote-logger";
import { loadOnce } from "@/base/utils/load-once";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { DialogController, DialogView } from "./dialog";
import { ModalEngineService } from "./modal-engine.service";
import type { ModalOpenOptions } from "./open-dialog";

/** What a dialog takes and gives back, as its controller says. */
type Terms<C> = C extends DialogController<infer P, infer R> ? { parameters: P; result: R } : never;

/** Resolves with null when the dialog is dismissed, and when it cannot open. */
type Show<P, R> = (
  ...opener: object extends P ? [parameters?: P] : [parameters: P]
) => Promise<R | null>;

type View = Awaited<ReturnType<DialogView>>;

interface Entry<P> extends Omit<ModalOpenOptions, "isNarrow"> {
  /** A narrow window on large screens. */
  narrow?: true | ((parameters: P) => boolean);
}

/** Code that is here already is at hand at once. The browser would let it wait behind other loading. */
const views = Object.fromEntries(
  Object.entries(import.meta.glob<View>("/app/**/*.modal.vue")).map(([name, load]) => [
    name,
    loadOnce(load),
  ]),
);

export function fromBottom<C = DialogController>(
  view: string,
  entry?: Entry<Terms<C>["parameters"]>,
) {
  return show<Terms<C>["parameters"], Terms<C>["result"]>("showFromBottom", view, entry);
}

export function fromRight<C = DialogController>(
  view: string,
  entry?: Entry<Terms<C>["parameters"]>,
) {
  return show<Terms<C>["parameters"], Terms<C>["result"]>("showFromRight", view, entry);
}

/** What loads the views of all dialogs that are built. */
export function dialogViews(): DialogView[] {
  return Object.values(views);
}

export async function preloadDialog(view: string): Promise<void> {
  await views[`/app/${view}.vue`]?.();
}

function show<P extends object, R>(
  side: "showFromBottom" | "showFromRight",
  view: string,
  { narrow, ...options }: Entry<P> = {},
): Show<P, R> {
  const open = async (parameters = {} as P) => {
    const isNarrow = typeof narrow === "function" ? narrow(parameters) : narrow;
    try {
      const load = views[`/app/${view}.vue`];
      if (!load) throw new Error("There is no such view");
      const result = await inject(ModalEngineService)[side](load, parameters, {
        ...options,
        isNarrow,
      });
      return result as R | null;
    } catch (error) {
      vlRemoteLogger.error(`VlModalService: Error opening ${view}`, error);
      void inject(NotificationFactory).unexpectedError();
      return null;
    }
  };
  return open as Show<P, R>;
}
