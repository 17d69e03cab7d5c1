import { computed, watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { pageTitle } from "@/base/screen/page-title";
import { untilDrawn } from "@/base/utils/until-drawn";
import { showAppBadge } from "@/device/app-badge";
import { derived, Live } from "@/live";
import { inject } from "@/registry";
import { BadgeCacheService } from "./badge-cache.service";
import { type BadgeKind, total } from "./badge-counts";
import { badgeOwners } from "./badge-owners";

/** How much is unread in each part of the app. */
type BadgeTotals = Record<BadgeKind | "dispatch" | "all", number>;

declare module "@/base/events/app-events" {
  interface AppEvents {
    "badges:new-badges": BadgeTotals;
  }
}

/** Changes come in bursts. */
const CALM = 100;
const NOTHING_YET: BadgeTotals = {
  group: 0,
  channel: 0,
  taskContainer: 0,
  form: 0,
  dispatch: 0,
  all: 0,
};

/** The numbers of the tabs, the menus, the title of the window and the sign of the app. */
export class BadgeTotalsService extends Live {
  /** The first page does not wait for the numbers. */
  hasCounted = false;
  private readonly counted = countAll();
  readonly totals = derived(() => (this.hasCounted ? this.counted : NOTHING_YET));
  private waiting?: ReturnType<typeof setTimeout>;

  constructor() {
    super();
    void untilDrawn().then(() => this.count());
  }

  private count(): void {
    this.hasCounted = true;
    watch(
      () => this.totals,
      () => {
        clearTimeout(this.waiting);
        this.waiting = setTimeout(() => this.publish(), CALM);
      },
      { immediate: true },
    );
  }

  private publish(): void {
    pageTitle.setBadgeCount(this.totals.all);
    showAppBadge(this.totals.all);
    appEvents.emit("badges:new-badges", this.totals);
  }
}

/** Each kind by itself: an answer about many of one leaves the others as they are. */
function countAll(): BadgeTotals {
  const count = (kind: BadgeKind) =>
    computed(() => total(badgeOwners[kind].all().map(([, { badges }]) => badges?.sum)));
  const [group, channel] = [count("group"), count("channel")];
  const [taskContainer, form] = [count("taskContainer"), count("form")];
  return derived(() => {
    const counts = {
      group: group.value,
      channel: channel.value,
      taskContainer: taskContainer.value,
      form: form.value,
      dispatch: inject(BadgeCacheService).getDispatchMappingBadges().length,
    };
    return { ...counts, all: total(Object.values(counts)) };
  });
}
