/*
 * Turns each operation on maps and their entries into one HTTP request below a common root. It
 * keeps no state and catches nothing, so failures reach the caller. MapCacheService puts the maps
 * answered for entries straight into its cache.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { inject } from "@/registry";
import type { MapEntry, MapRecord, NewMap, NewMapEntry } from "./map-record";

const ROOT = `${BaseUrl.content}mapview`;

/** The calls of the content service for maps. Changes of locations answer the whole map. */
export class MapDataService {
  private readonly http = inject(HttpClient);

  loadMaps(): Promise<MapRecord[]> {
    return this.http.get(ROOT);
  }

  loadPublicMaps(): Promise<MapRecord[]> {
    return this.http.get(`${ROOT}/public`);
  }

  /** All of the company. */
  loadMapsForAdminRealm(): Promise<MapRecord[]> {
    return this.http.get(`${ROOT}/admin`);
  }

  createMap(map: NewMap): Promise<unknown> {
    return this.http.post(ROOT, map);
  }

  /**
   * Sends the whole record, entries included, and not only what has changed.
   */
  updateMap(map: MapRecord): Promise<unknown> {
    return this.http.put(path`${ROOT}/${map.id}`, map);
  }

  deleteMap(mapId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}/${mapId}`);
  }

  markMapAsFavorite(mapId: string, favorite: boolean): Promise<MapRecord> {
    return this.http.put(path`${ROOT}/${mapId}/favorite`, { favorite });
  }

  /**
   * The new entry has no entryId yet. The caller finds it in the entries of the map that is
   * answered.
   */
  addMapEntry(mapId: string, entry: NewMapEntry): Promise<MapRecord> {
    return this.http.post(path`${ROOT}/${mapId}/entry`, entry);
  }

  /**
   * The entryId names the entry in the address and is sent in the body, too.
   */
  saveMapEntry(mapId: string, entry: MapEntry): Promise<MapRecord> {
    return this.http.put(path`${ROOT}/${mapId}/entry/${entry.entryId}`, entry);
  }

  /**
   * May answer undefined, which MapCacheService takes as a sign to load the maps again.
   */
  deleteMapEntry(mapId: string, entryId: string): Promise<MapRecord | undefined> {
    return this.http.delete(path`${ROOT}/${mapId}/entry/${entryId}`);
  }
}
