import { Config } from "@/config";
import { inject } from "@/registry";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { externalPageOf, isFeed } from "./external-page";
import { LinkCacheService } from "./link-cache.service";
import type { LinkRecord } from "./link-record";

/** Shows the page of a quick link, within the app where the company wants that. */
export function openLink(link: LinkRecord): void {
  // Phones show pages over the app. A feed is none.
  const isForPage = Config.IsBuildTargetBrowser || isFeed(addressOf(link));
  if (isForPage && showsWithin(link))
    void inject(NavigationService).navigateToExternalContent(link.id);
  else openOutside(link);
}

/** The same for visitors. */
export function openPublicLink(link: LinkRecord): void {
  if (showsWithin(link))
    void inject(NavigationService).navigateToExternalContentInPublicArea(link.id);
  else openOutside(link);
}

const addressOf = (link: LinkRecord) => inject(LinkCacheService).addressOf(link);

function showsWithin(link: LinkRecord): boolean {
  return Boolean(link.embedded) && externalPageOf(addressOf(link))?.kind !== "outside";
}

function openOutside(link: LinkRecord): void {
  inject(VlOpenUrlService).openUrlInAppBrowser(addressOf(link));
}
