import { type StoredFlag, VlLocalSettings } from "@/base/storage/vl-local-settings";
import { postCounts } from "@/base/tenant/post-counts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";

/** What the start page of this device shows: as the person has chosen or, before that, the company. */
interface DashboardChoices {
  showsPosts: boolean;
  /** Without any that is new, the posts stay away. */
  showsOnlyNewPosts: boolean;
  /** How many there are on wide screens and on narrow ones. */
  postsOnDesktop: number;
  postsOnMobile: number;
  showsCalendar: boolean;
  showsChannels: boolean;
}

export function dashboardChoices(): DashboardChoices {
  const own = inject(VlLocalSettings);
  const company = inject(TenantConfigurationService).getTenantProperties();
  const { desktop, mobile } = postCounts(company);
  const count = own.getDashboardArticleCount();
  const isShown = (hidden: StoredFlag | undefined, isHiddenByCompany = false) =>
    hidden ? hidden === "false_as_string" : !isHiddenByCompany;
  return {
    showsPosts: isShown(own.getDashboardHideArticles(), company.sliderDisabled),
    showsOnlyNewPosts: Boolean(own.getDashboardShowArticlesOnlyIfThereAreNewArticles()),
    postsOnDesktop: count ?? desktop,
    postsOnMobile: count ?? mobile,
    showsCalendar: isShown(own.getDashboardHideCalendar(), company.calendarDashboardDisabled),
    showsChannels: !own.getDashboardHideChannels(),
  };
}
