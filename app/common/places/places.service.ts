import { BASE_CONFIG, Config, ENV } from "@/config";
import type { Position } from "./camera";
import { CurrentPosition } from "./current-position";
import type { MapService, PlaceDetails, PlacePrediction } from "./map-service";

/**
 * Knows where places are. An outside service does the work where the build has a key for it; otherwise
 * the app has outlines of the world and its larger towns of its own.
 */
export class PlacesService {
  private service?: Promise<MapService>;

  /** Whoever could not be reached is asked again the next time. */
  mapService(): Promise<MapService> {
    this.service ??= loadMapService().catch((error) => {
      this.service = undefined;
      throw error;
    });
    return this.service;
  }

  async getPlaces(input: string): Promise<PlacePrediction[]> {
    return input ? (await this.mapService()).predict(input) : [];
  }

  async findPlaceFromQuery(text: string): Promise<Position | undefined> {
    return (await this.mapService()).find(text);
  }

  async getPlaceDetailsForPlaceId(placeId: string): Promise<PlaceDetails> {
    return (await this.mapService()).details(placeId);
  }

  /** Answers nothing where nobody can tell; the person hears why. */
  async findPlaceIdOfCurrentPosition(): Promise<string | undefined> {
    const position = await new CurrentPosition().locate();
    return position && (await this.mapService()).placeIdAt(position);
  }
}

async function loadMapService(): Promise<MapService> {
  const key = keyOfBuild();
  if (!key) return new (await import("./own/own-map-service")).OwnMapService();
  return (await import("./outside/outside-map-service")).loadOutsideMapService(key);
}

function keyOfBuild(): string {
  const { settings } = BASE_CONFIG;
  if (ENV.name === "development") return settings.googleMapsApiKeyDevelopment;
  if (Config.IsBuildTargetBrowser) return settings.googleMapsApiKeyBrowser;
  return Config.OS.isIOS ? settings.googleMapsApiKeyIOs : settings.googleMapsApiKeyAndroid;
}
