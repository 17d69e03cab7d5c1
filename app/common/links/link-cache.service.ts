/*
 * Keeps the links in a CompanyRecords, which is given the three ways of loading them, and sends
 * changes through LinkDataService. Each change is awaited through `changed` before the cache
 * reloads or removes anything, so a rejected change leaves the method there. Positions run from 1
 * without gaps: creating appends, and deleting renumbers the rest.
 */
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import type { LoadingState } from "@/base/records/shared-load";
import { ActiveItems } from "@/base/router/active-items";
import { CompanyRecords } from "@/common/cache/company-records";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { LinkDataService } from "./link-data.service";
import type { LinkRecord, NewLink } from "./link-record";

/** The quick links that the signed-in person may see; for visitors, those of the public area. */
export class LinkCacheService {
  private readonly data = inject(LinkDataService);
  private readonly languages = inject(VlLanguageService);
  private readonly links = new CompanyRecords<LinkRecord>("links", {
    load: () => this.data.loadLinks(),
    loadPublic: () => this.data.loadPublicLinks(),
    loadAll: () => this.data.loadLinksForAdminRealm(),
    // The person is sent home only if the link that is open now is among those that went.
    // ActiveItems is asked at that moment, not when the service is made.
    onGone: (ids) => {
      const { linkId } = inject(ActiveItems);
      if (linkId && ids.includes(linkId)) appEvents.emit("navigate-request:home");
    },
  });

  get linksLoadingState(): `links_${LoadingState}` {
    return `links_${this.links.loadingState}`;
  }

  /** In the order that the company has given them. */
  getCachedLinks(): LinkRecord[] {
    return inOrder(this.links.all);
  }

  getCachedLink(linkId: string): LinkRecord | undefined {
    return this.links.get(linkId);
  }

  nameOf({ names }: LinkRecord): string {
    return this.languages.getLanguageContentViaContainer(names) ?? "";
  }

  addressOf({ urls }: LinkRecord): string {
    return this.languages.getLanguageContentViaContainer(urls) ?? "";
  }

  refreshLinks(): Promise<LinkRecord[]> {
    return this.links.refresh();
  }

  loadLinksForAdminRealm(): Promise<LinkRecord[]> {
    return this.links.loadAll();
  }

  loadPresent(linkId: string): Promise<LinkRecord | undefined> {
    return this.links.loadPresent(linkId);
  }

  async createLink(link: NewLink): Promise<void> {
    // The position comes from the full admin list, since the cache may hold fewer links than the
    // company has. With three links the new one gets 4. Counting inside the function leaves it to
    // createOnce when, and whether, that happens.
    const create = async () => {
      const { length } = await this.data.loadLinksForAdminRealm();
      return this.data.createLink({ ...link, position: length + 1 });
    };
    await this.links.changed("creating a link", this.links.createOnce(link, create));
    this.links.reload();
  }

  async updateLink(link: LinkRecord): Promise<void> {
    await this.links.changed("updating a link", this.data.updateLink(link));
    this.links.reload();
  }

  /** Those behind it move up. */
  async deleteLink(linkId: string): Promise<void> {
    await this.links.changed("deleting a link", this.data.deleteLink(linkId));
    // Reached only once the deletion has succeeded.
    this.links.remove(linkId);
    // It is gone, whatever comes of the numbers of those that remain.
    const others = await this.loadLinksForAdminRealm().catch(() => []);
    // An empty list means that no link is left or that loading failed, and either way there is
    // nothing to number. A failed renumbering is swallowed too, so the caller still sees the
    // deletion succeed.
    if (others.length) await this.reorderLinks(inOrder(others)).catch(() => undefined);
  }

  async reorderLinks(links: readonly LinkRecord[]): Promise<void> {
    // The place in the array decides, not the position a link carries: b and c handed in with 2
    // and 3 are sent as 1 and 2. Callers must therefore pass the links already sorted, and all of
    // them.
    const order = links.map(({ id }, index) => ({ linkId: id, position: index + 1 }));
    await this.links.changed("reordering links", this.data.reorderLinks(order));
    this.links.reload();
  }

  /** What the company has made everybody's favourite stays one. */
  async markLinkAsFavorite(link: LinkRecord): Promise<void> {
    // Returns before the toggle, so neither the record nor the back end is touched.
    if (link.favoriteCompany) {
      return inject(NotificationFactory).info(t("favorites.notification.favorite_is_preset"));
    }
    await this.links.toggleFavorite(link, (isFavorite) =>
      this.data.markLinkAsFavorite(link.id, isFavorite),
    );
  }
}

/**
 * Makes a new array, so the one that the cache holds keeps its order.
 */
const inOrder = (links: readonly LinkRecord[]) =>
  links.toSorted((one, other) => one.position - other.position);
