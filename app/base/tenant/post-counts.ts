import type { TenantProperties } from "./tenant-properties";

/** How many posts a start page shows on wide screens and on narrow ones, unless a company says otherwise. */
export const USUAL_POST_COUNTS = { desktop: 2, mobile: 1 };

/** As many as a company has chosen. With 0, it has chosen nothing. */
export function postCounts(company: TenantProperties): typeof USUAL_POST_COUNTS {
  return {
    desktop: company.dashboardArticleDesktopCount || USUAL_POST_COUNTS.desktop,
    mobile: company.dashboardArticleMobileCount || USUAL_POST_COUNTS.mobile,
  };
}
