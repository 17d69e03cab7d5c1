import { appEvents } from "@/common/events/app-events";
import { UserService } from "@/common/sign-in/user.service";
import { inject } from "@/registry";
import { appRouter } from "./app-router";

/** Moves between the areas of the app, also when a service asks for it by an event. */
export class NavigationService {
  constructor() {
    appEvents.on("navigate-request:home", () => this.navigateToHome());
    appEvents.on("tenant-suspended", () => void appRouter.push({ name: "tenant-suspended" }));
  }

  navigateToHome(): void {
    if (inject(UserService).signedIn()) void appRouter.push({ name: "home.main.app.dashboard" });
  }

  /** Answers whether there was anything to go back to. */
  goBackInHistory(): boolean {
    if (!history.state?.back) return false;
    appRouter.back();
    return true;
  }
}
