import { PlaceSearch } from "@/common/places/place-search";
import { DialogController } from "@/ui/modal/dialog";

/** Finds the words for a place: those of the map service, or those that somebody types. */
export class AddLocationController extends DialogController<{ oldLocation?: string }, string> {
  text = this.parameters.oldLocation ?? "";
  readonly search = new PlaceSearch();

  constructor(parameters: { oldLocation?: string }, close: (result?: string) => void) {
    super(parameters, close);
    void this.search.type(this.text);
  }

  type(text: string): void {
    this.text = text;
    void this.search.type(text);
  }
}
