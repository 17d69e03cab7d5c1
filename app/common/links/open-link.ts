import { inject } from "@/registry";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { LinkCacheService } from "./link-cache.service";
import type { LinkRecord } from "./link-record";

/** Shows the page of a quick link, within the app where the company wants that. */
export function openLink(link: LinkRecord): void {
  if (link.embedded) void inject(NavigationService).navigateToExternalContent(link.id);
  else inject(VlOpenUrlService).openUrlInAppBrowser(inject(LinkCacheService).addressOf(link));
}
