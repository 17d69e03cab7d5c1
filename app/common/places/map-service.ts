import type { Camera, Position } from "./camera";

/** What somebody may mean by what he has typed so far. */
export interface PlacePrediction {
  placeId: string;
  description: string;
}

/** A place as profiles store it. */
export interface PlaceDetails extends Position {
  googlePlaceId: string;
  street?: string;
  streetNumber?: string;
  subLocalityLevelOne?: string;
  locality?: string;
  countryCode?: string;
}

/** The drawn world below the pins. */
export interface MapGround {
  show(camera: Camera): void;
  end(): void;
}

/** What the app asks of whoever draws its maps and knows the places of the world. */
export interface MapService {
  /** Who has to be named beside what it has found. */
  readonly attribution?: string;
  drawGround(element: HTMLElement): MapGround;
  predict(text: string): Promise<PlacePrediction[]>;
  /** Answers nothing where there is no such place. */
  find(text: string): Promise<Position | undefined>;
  details(placeId: string): Promise<PlaceDetails>;
  placeIdAt(position: Position): Promise<string>;
}
