import { type AsyncComponentLoader, type Component, defineAsyncComponent } from "vue";
import { untilLoaded } from "@/base/utils/until-loaded";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** A part of a screen whose code comes when it is first shown: without a connection, as soon as it can. */
export function latePart<T extends Component>(loader: AsyncComponentLoader<T>): T {
  return defineAsyncComponent(() => untilLoaded(loader));
}

/** What covers the page, and has its code from its first use on. Where that can't be had, the page is free again. */
export function lateOverlay<T extends Component>(
  load: AsyncComponentLoader<T>,
  close: () => void,
): T {
  return defineAsyncComponent(() =>
    load().catch((error: unknown) => {
      close();
      void inject(NotificationFactory).unexpectedError();
      throw error;
    }),
  );
}
