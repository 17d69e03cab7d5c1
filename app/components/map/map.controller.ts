/*
 * Shows one map out of the shared cache and opens the dialogs that change it. The map, its name
 * and the rights are read from the cache at each access, so nothing here has to be updated after a
 * load. A link can name a location in its query; each refresh ends by looking for it, and the
 * query is then cleared.
 */
import { watch } from "vue";
import { ActiveItems } from "@/base/router/active-items";
import { appRouter } from "@/base/router/app-router";
import { MapCacheService } from "@/common/maps/map-cache.service";
import type { MapEntry, MapRecord } from "@/common/maps/map-record";
import { CurrentPosition } from "@/common/places/current-position";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

/** One of the company's maps. */
export class MapController extends Controller {
  private readonly cache = inject(MapCacheService);
  private readonly dialogs = inject(VlModalService);
  private readonly activeItems = inject(ActiveItems);
  readonly here = new CurrentPosition();

  constructor(private readonly mapId: string) {
    super();
    // The link may come while the map is open.
    const wantedId = () => appRouter.currentRoute.value.query.editedEntryId;
    // A page that is not visited leaves the link alone, as beforeEnter refreshes in any case.
    // Clearing the query gives no id and so starts nothing.
    this.untilEnd(watch(wantedId, (id) => id && this.isVisited && this.refresh()));
  }

  override beforeEnter(): void {
    this.refresh();
  }

  override entered(): void {
    this.activeItems.open({ mapId: this.mapId });
  }

  override beforeLeave(): void {
    // If another map has become the active one in the meantime, its id must stay.
    if (this.activeItems.mapId === this.mapId) this.activeItems.mapId = undefined;
  }

  get map(): MapRecord | undefined {
    return this.cache.getCachedMap(this.mapId);
  }

  get state() {
    return this.cache.mapsLoadingState;
  }

  get name(): string {
    return this.map ? this.cache.nameOf(this.map) : "";
  }

  get isManagedByMe(): boolean {
    return this.cache.isManagedByMe(this.mapId);
  }

  get mayWrite(): boolean {
    return this.cache.mayWrite(this.mapId);
  }

  refresh(): void {
    // A failed load is swallowed before the last step, so a link still works with a map that the
    // cache already has.
    this.cache
      .refreshMaps()
      .catch(() => undefined)
      .finally(() => this.editWanted());
  }

  edit(): void {
    void this.dialogs.showAddOrEditMap({ map: this.map });
  }

  /** Answers the map as it is then, and nothing where it stays as it was. */
  async editLocation(entry?: MapEntry): Promise<MapRecord | null> {
    if (!this.map) return null;
    return this.dialogs.showAddOrEditLocation({ map: this.map, entryId: entry?.entryId });
  }

  /** A link may name a location that somebody is to mend. It does so once. */
  private editWanted(): void {
    const { params, query } = appRouter.currentRoute.value;
    const { editedEntryId, ...others } = query;
    // The load takes time, and by now the route may belong to another map, whose link is not to be
    // used up here.
    if (!editedEntryId || !this.map || params.mapId !== this.mapId) return;
    // Cleared before the right to write is checked, so the link is used up for readers too. The
    // other parts of the query stay.
    void appRouter.replace({ query: others });
    if (!this.mayWrite) return;
    void this.editLocation(this.map.entries.find(({ entryId }) => entryId === editedEntryId));
  }
}
