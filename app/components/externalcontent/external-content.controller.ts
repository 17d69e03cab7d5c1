/*
 * Finds a link by its id in the cache and derives from it what the page shows. The getters read
 * the cache anew each time, so a finished refresh takes effect without being copied anywhere.
 * Outside a browser build, entering also starts passOn, which may open the address elsewhere and
 * go back.
 */
import { ActiveItems } from "@/base/router/active-items";
import { type ExternalPage, externalPageOf } from "@/common/links/external-page";
import { LinkCacheService } from "@/common/links/link-cache.service";
import type { LinkRecord } from "@/common/links/link-record";
import { Config } from "@/config";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";
import { NavigationService } from "@/ui/navigation/navigation.service";

/** Shows the page of a quick link within the app. */
export class ExternalContentController extends Controller {
  private readonly links = inject(LinkCacheService);
  private readonly navigation = inject(NavigationService);
  private readonly activeItems = inject(ActiveItems);
  /** Its network has drawn nothing. */
  private hasFailed = false;

  constructor(private readonly linkId: string) {
    super();
    // A link that is already cached needs no request.
    if (!this.link) this.load();
  }

  override beforeEnter(): void {
    this.navigation.navigateToExternalContentInternal(this.linkId);
  }

  override entered(): void {
    if (!Config.IsBuildTargetBrowser) void this.passOn();
  }

  override beforeLeave(): void {
    // Another link may have become the active one by now, and its mark must stay.
    if (this.activeItems.linkId === this.linkId) this.activeItems.linkId = undefined;
  }

  get state(): "loading" | "failed" | "missing" | "there" {
    if (this.link) return "there";
    const state = this.links.linksLoadingState;
    if (state === "links_loading") return "loading";
    // If the links are loaded and this one is not among them, it is missing. Any state other than
    // loading or loaded counts as failed.
    return state === "links_loaded" ? "missing" : "failed";
  }

  get name(): string {
    return this.link ? this.links.nameOf(this.link) : "";
  }

  get page(): ExternalPage | undefined {
    const page = this.link && externalPageOf(this.links.addressOf(this.link));
    // After a failure even a page that could be shown within the app is offered for opening
    // outside, at the same address.
    return page && this.hasFailed ? { kind: "outside", address: page.address } : page;
  }

  /** Says whose page it is. */
  get host(): string {
    return this.page ? new URL(this.page.address).hostname : "";
  }

  load(): void {
    // The page says what has failed.
    this.links.refreshLinks().catch(() => undefined);
  }

  fail(): void {
    this.hasFailed = true;
  }

  openOutside(): void {
    if (this.page) inject(VlOpenUrlService).openUrlInAppBrowser(this.page.address);
  }

  /** Phones open at once what can only be shown outside. A browser would take that for an advertisement. */
  private async passOn(): Promise<void> {
    if (!this.link) await this.links.refreshLinks().catch(() => undefined);
    // Checked after the wait, since the person may have left meanwhile. If the refresh failed,
    // there is no link, hence no page, and nothing opens.
    if (!this.isVisited || this.page?.kind !== "outside") return;
    this.openOutside();
    this.navigation.goBackInHistory(true);
  }

  private get link(): LinkRecord | undefined {
    return this.links.getCachedLink(this.linkId);
  }
}
