import type { PlaceDetails } from "./map-service";

/** A place in somebody's profile, stored as JSON, with the words that were chosen for it. */
export interface ProfilePlace extends PlaceDetails {
  displayName: string;
}

/** Nothing for a text that names no place on the map. */
export function readProfilePlace(value = ""): ProfilePlace | undefined {
  try {
    const place = JSON.parse(value);
    const isPlace = [place.latitude, place.longitude].every(Number.isFinite);
    return isPlace && typeof place.displayName === "string" ? place : undefined;
  } catch {
    return undefined;
  }
}
