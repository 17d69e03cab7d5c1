/*
 * Turns each operation on links into one HTTP request below a common root and hands back the
 * answer as it comes. It keeps no state and catches nothing, so failures reach the caller, which
 * is LinkCacheService.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { inject } from "@/registry";
import type { LinkRecord } from "./link-record";

/**
 * No slash is put in between, so the base address has to end with its own.
 */
const ROOT = `${BaseUrl.content}link`;

/** The calls of the content service for quick links. */
export class LinkDataService {
  private readonly http = inject(HttpClient);

  loadLinks(): Promise<LinkRecord[]> {
    return this.http.get(ROOT);
  }

  loadPublicLinks(): Promise<LinkRecord[]> {
    return this.http.get(`${ROOT}/public`);
  }

  loadLinksForAdminRealm(): Promise<LinkRecord[]> {
    return this.http.get(`${ROOT}/admin`);
  }

  createLink(link: Omit<LinkRecord, "id">): Promise<unknown> {
    return this.http.post(ROOT, link);
  }

  updateLink(link: LinkRecord): Promise<unknown> {
    // The id goes into the address and, as part of the record, into the body as well.
    return this.http.put(path`${ROOT}/${link.id}`, link);
  }

  deleteLink(linkId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}/${linkId}`);
  }

  reorderLinks(linkOrders: { linkId: string; position: number }[]): Promise<unknown> {
    // The list travels inside an object, under the key linkOrders.
    return this.http.put(`${ROOT}/order`, { linkOrders });
  }

  markLinkAsFavorite(linkId: string, favorite: boolean): Promise<LinkRecord> {
    return this.http.put(path`${ROOT}/${linkId}/favorite`, { favorite });
  }
}
