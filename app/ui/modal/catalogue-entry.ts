import { vlRemoteLogger } from "@/base/log/remote-logger";
import { inject } from "@/registry";
import type { DialogParameters, DialogView } from "./dialog";
import { ModalEngineService } from "./modal-engine.service";
import type { ModalOpenOptions } from "./open-dialog";

interface Entry<P> extends ModalOpenOptions {
  /** A narrow window on large screens; "unless set" leaves the choice to the opener. */
  narrow?: true | "unless set" | ((parameters: P) => boolean);
  cssClass?: string;
  hideBackdrop?: true;
}

/** What a dialog takes whose view is not there yet. */
type OpenParameters = Record<string, unknown>;

type Show<P, R> = (parameters?: P & DialogParameters) => Promise<R | null>;

const views = import.meta.glob<Awaited<ReturnType<DialogView>>>("/app/**/*.modal.vue");

export function fromBottom<P = OpenParameters, R = unknown>(
  view: string,
  entry: Entry<P> = {},
): Show<P, R> {
  return show("showFromBottom", view, entry);
}

export function fromRight<P = OpenParameters, R = unknown>(
  view: string,
  entry: Entry<P> = {},
): Show<P, R> {
  return show("showFromRight", view, entry);
}

/** What loads the views of all dialogs that are built. */
export function dialogViews(): DialogView[] {
  return Object.values(views);
}

export async function preloadDialog(view: string): Promise<void> {
  await views[`/app/${view}.vue`]?.();
}

function show<P, R>(
  side: "showFromBottom" | "showFromRight",
  view: string,
  { narrow, cssClass, hideBackdrop, ...options }: Entry<P>,
): Show<P, R> {
  return async (parameters = {} as P & DialogParameters) => {
    const load = views[`/app/${view}.vue`];
    if (!load) {
      vlRemoteLogger.error(`VlModalService: There is no dialog ${view} yet`);
      throw new Error(`There is no dialog ${view} yet`);
    }
    if (narrow === true) parameters.vlIsNarrowInsetModal = true;
    if (typeof narrow === "function") parameters.vlIsNarrowInsetModal = narrow(parameters);
    if (narrow === "unless set") parameters.vlIsNarrowInsetModal ??= true;
    if (cssClass) parameters.customModalCssClasses = cssClass;
    if (hideBackdrop) parameters.hideBackdrop = true;
    return inject(ModalEngineService)[side](load, parameters, options) as Promise<R | null>;
  };
}
