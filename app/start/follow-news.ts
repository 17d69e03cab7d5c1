import { watchEffect } from "vue";
import { UserService } from "@/base/session/user.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject } from "@/registry";

/** Counts and tells what is new. Visitors have no news, and need not load what does it. */
export function followNews(): void {
  const user = inject(UserService);
  const stop = watchEffect(async () => {
    if (!user.signedIn()) return;
    // The first screen comes before its news.
    await new Promise<void>((resolve) => inject(VlUpdateService).onStartup(resolve));
    const { startNews } = await import("@/common/notifications/start-news");
    startNews();
    stop();
  });
}
