import { watchEffect } from "vue";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";

/** Counts and tells what is new. Visitors have no news, and need not load what does it. */
export function followNews(): void {
  const user = inject(UserService);
  const stop = watchEffect(async () => {
    if (!user.signedIn()) return;
    const { startNews } = await import("@/common/notifications/start-news");
    startNews();
    stop();
  });
}
