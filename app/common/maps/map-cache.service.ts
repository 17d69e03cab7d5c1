/*
 * Keeps the maps in a CompanyRecords, answers who may change them, and sends changes through
 * MapDataService. After a change the cache either takes over the map at hand with `follow` or
 * loads again with `reload`. Changes of entries are answered with the whole map, so they can be
 * followed without another request.
 */
import { appEvents } from "@/base/events/app-events";
import { sortedByName } from "@/base/language/sort-names";
import { VlLanguageService } from "@/base/language/vl-language.service";
import type { LoadingState } from "@/base/records/shared-load";
import { createInList } from "@/base/requests/create-once";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { CompanyRecords } from "@/common/cache/company-records";
import { inject } from "@/registry";
import { MapDataService } from "./map-data.service";
import type { MapEntry, MapRecord, NewMap, NewMapEntry } from "./map-record";

/** The maps that the signed-in person may see; for visitors, those of the public area. */
export class MapCacheService {
  private readonly data = inject(MapDataService);
  private readonly user = inject(UserService);
  private readonly languages = inject(VlLanguageService);
  private readonly company = inject(TenantConfigurationService);
  private readonly maps = new CompanyRecords<MapRecord>("maps", {
    load: () => this.data.loadMaps(),
    loadPublic: () => this.data.loadPublicMaps(),
    loadAll: () => this.data.loadMapsForAdminRealm(),
    // Read at each call, so it goes by the tenant's properties as they are then. A missing
    // mapEnabled counts as off.
    isIncluded: () => Boolean(this.company.getTenantProperties().mapEnabled),
    // Leaves the page only if the map that is open now is among those that went.
    onGone: (ids) => {
      const { mapId } = inject(ActiveItems);
      if (mapId && ids.includes(mapId)) appEvents.emit("navigate-request:home");
    },
  });

  get mapsLoadingState(): `maps_${LoadingState}` {
    return `maps_${this.maps.loadingState}`;
  }

  getCachedMaps(): MapRecord[] {
    return this.maps.all;
  }

  getCachedMap(mapId: string): MapRecord | undefined {
    return this.maps.get(mapId);
  }

  getCachedMapsByName(): MapRecord[] {
    return sortedByName(this.getCachedMaps(), (map) => this.nameOf(map));
  }

  nameOf({ names }: MapRecord): string {
    return this.languages.getLanguageContentViaContainer(names) ?? "";
  }

  /**
   * Whoever manages a map may write in it as well, so owners and administrators need not be
   * authors.
   */
  mayWrite(mapId: string): boolean {
    return this.isManagedByMe(mapId) || this.user.isMapAuthor(mapId);
  }

  isManagedByMe(mapId: string): boolean {
    return this.user.isMapOwner(mapId) || this.user.hasRoleAdmin();
  }

  refreshMaps(): Promise<MapRecord[]> {
    return this.maps.refresh();
  }

  loadMapsForAdminRealm(): Promise<MapRecord[]> {
    return this.maps.loadAll();
  }

  loadPresent(mapId: string): Promise<MapRecord | undefined> {
    return this.maps.loadPresent(mapId);
  }

  async createMap(map: NewMap): Promise<void> {
    const answer = this.maps.createOnce(map, () => this.data.createMap(map));
    await this.maps.changed("creating a map", answer);
    this.maps.reload();
  }

  async updateMap(map: MapRecord): Promise<void> {
    await this.maps.changed("updating a map", this.data.updateMap(map));
    // The edited map is taken over at once, and the reload then brings what the back end has made
    // of it.
    this.maps.follow(map);
    this.maps.reload();
  }

  async deleteMap(mapId: string): Promise<void> {
    await this.maps.changed("deleting a map", this.data.deleteMap(mapId));
    this.maps.reload();
  }

  markMapAsFavorite(map: MapRecord): Promise<void> {
    return this.maps.toggleFavorite(map, (isFavorite) =>
      this.data.markMapAsFavorite(map.id, isFavorite),
    );
  }

  async addMapEntry(map: MapRecord, entry: NewMapEntry): Promise<MapRecord> {
    // Holds the newest state of the whole map, while createInList deals only with its entries. It
    // starts as the map handed in, so there is something to return even if neither function below
    // is called.
    let changed = map;
    // Does two things at once: it remembers the whole map in `changed` and gives createInList the
    // entries it asks for. Both `load` and `create` must go through it, or the map returned at the
    // end would be an older one.
    const take = (answer: MapRecord) => (changed = answer).entries;
    const creation = createInList<MapEntry>({
      place: map.id,
      wanted: entry,
      id: "entryId",
      known: map.entries,
      // Looks up the entries as the back end has them now. If the map is not in the list, the one
      // handed in serves instead.
      load: async () => {
        // Administrators may write in maps that they don't see themselves.
        const isAdmin = this.user.hasRoleAdmin();
        const maps = await (isAdmin ? this.loadMapsForAdminRealm() : this.refreshMaps());
        return take(maps.find(({ id }) => id === map.id) ?? map);
      },
      create: async () => take(await this.data.addMapEntry(map.id, entry)),
    });
    await this.maps.changed("creating a map entry", creation);
    // Must come after the await, since `changed` gets its final value while the creation runs.
    this.maps.follow(changed);
    return changed;
  }

  saveMapEntry(mapId: string, entry: MapEntry): Promise<MapRecord> {
    return this.takeChange("saving a map entry", this.data.saveMapEntry(mapId, entry));
  }

  /** Answers nothing where it was gone already. */
  deleteMapEntry(mapId: string, entryId: string): Promise<MapRecord | undefined> {
    return this.takeChange("deleting a map entry", this.data.deleteMapEntry(mapId, entryId));
  }

  /**
   * Shared by saving and deleting an entry. An answered map replaces the cached one. Without an
   * answer there is nothing to take over, so the maps are loaded again and the caller gets
   * undefined.
   */
  private async takeChange<T extends MapRecord | undefined>(
    change: string,
    answer: Promise<T>,
  ): Promise<T> {
    const map = await this.maps.changed(change, answer);
    if (map) this.maps.follow(map);
    else this.maps.reload();
    return map;
  }
}
