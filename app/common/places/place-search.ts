/*
 * Turns typed text into suggestions through a single LatestQuestion; blank text goes to clear
 * instead, which drops the question and empties the list at once.
 */
import { LatestQuestion } from "@/base/requests/latest-question";
import { Live } from "@/live";
import { inject } from "@/registry";
import type { PlacePrediction } from "./map-service";
import { PlacesService } from "./places.service";

const TYPING_PAUSE = 350;

/** Suggests places while somebody types. */
export class PlaceSearch extends Live {
  predictions: PlacePrediction[] = [];
  private readonly question = new LatestQuestion();

  get hasFailed(): boolean {
    return this.question.hasFailed;
  }

  async type(text: string): Promise<void> {
    if (!text.trim()) return this.clear();
    const found = await this.question.ask(() => inject(PlacesService).getPlaces(text), {
      delayMs: TYPING_PAUSE,
    });
    // An empty array also counts as found and replaces the old suggestions; only a missing answer
    // leaves them.
    if (found) this.predictions = found;
  }

  clear(): void {
    this.question.drop();
    this.predictions = [];
  }
}
