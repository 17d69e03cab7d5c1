/*
 * Edits one location of a map, new or stored, on a draft that holds title, address and position
 * for each language. A new address clears the position and starts a delayed search, whose answer
 * goes into the info that it was asked for. Saving needs texts and a position in every language of
 * the draft, then a confirmation, and hands the result to the map cache. The fields of the class
 * depend on their order: the stored entry decides the first language, and both decide what the
 * draft starts from.
 */
import { t, tMarkup } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { EditedRecord } from "@/base/records/edited-record";
import { LatestQuestion } from "@/base/requests/latest-question";
import { plain } from "@/base/storage/stored-entry";
import { email } from "@/common/contact/contact-rules";
import { MapCacheService } from "@/common/maps/map-cache.service";
import { isPosition } from "@/common/maps/map-places";
import type { MapEntryInfo, MapRecord, NewMapEntry } from "@/common/maps/map-record";
import { PlacesService } from "@/common/places/places.service";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { sayIncomplete } from "@/ui/language/incomplete-language";
import { RecordDialogController } from "@/ui/modal/record-dialog";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

interface Parameters {
  map: MapRecord;
  /** Without it, the location is a new one. */
  entryId?: string;
}

const TYPING_PAUSE = 500;
/** How long a number or address may be by which people reach the place. */
const LONGEST = { phone: 256, email: 512, link: 1024 };
type Contact = keyof typeof LONGEST;

/** One location of a map: its texts in several languages, and where its address lies. */
export class AddOrEditLocationController extends RecordDialogController<Parameters, MapRecord> {
  private readonly cache = inject(MapCacheService);
  private readonly popups = inject(VlPopupService);

  readonly map = this.parameters.map;
  private readonly stored = plain(this.map).entries.find(
    ({ entryId }) => entryId === this.parameters.entryId,
  );
  readonly isNew = !this.stored;
  language = this.firstLanguage();
  /**
   * A new location starts with the first type of the map, or with none where the map has no types,
   * and with one empty info under the language chosen above.
   */
  readonly edited = new EditedRecord<NewMapEntry>(
    this.stored ?? { typeId: this.map.types[0]?.typeId, infos: { [this.language]: emptyInfo() } },
  );
  /**
   * All new locations of a map share one key: for map m1 that is "location/m1/new", while a stored
   * one has its own entryId at the end.
   */
  readonly kept = keepChanges(
    `location/${this.map.id}/${this.parameters.entryId ?? "new"}`,
    this.edited,
  );
  readonly draft = this.edited.draft;

  private readonly search = new LatestQuestion();
  /** What the map service says of the address in sight. */
  finding: "found" | "unknown" | "failed" = "found";

  get activeLanguages(): string[] {
    return Object.keys(this.draft.infos);
  }

  /** Of the language that is edited. */
  get info(): MapEntryInfo {
    // Reading may write: a language that has no info gets an empty one in the draft, and counts as
    // active from then on.
    return (this.draft.infos[this.language] ??= emptyInfo());
  }

  get isSearching(): boolean {
    return this.search.isOpen;
  }

  mistakeIn(contact: Contact): string | undefined {
    const text = this.info[contact] ?? "";
    // The limit itself is still allowed: a phone text of 256 characters passes, one of 257 does
    // not. Length comes first, so an overlong email gets this message and not the one about its
    // form.
    if (text.length > LONGEST[contact]) return t("common.error.maxlength");
    return contact === "email" && !email(text) ? t("editprofile.error.common.email") : undefined;
  }

  chooseLanguage(language: string): void {
    this.language = language;
    // What was found out belonged to the address of the language before.
    this.finding = "found";
    // Nobody is typing here, so the search need not wait. Without an address, findPlace ends
    // before it asks anything.
    if (!isPosition(this.info)) void this.findPlace(0);
  }

  addLanguage(language: string): void {
    // The language in sight stays the same. The empty info blocks saving until it is filled in or
    // removed, and it would replace one that is already there.
    this.draft.infos[language] = emptyInfo();
  }

  removeLanguage(language: string): void {
    delete this.draft.infos[language];
  }

  /** The old position does not belong to the new address. */
  setAddress(address: string): void {
    this.info.address = address;
    this.info.latitude = undefined;
    this.info.longitude = undefined;
    void this.findPlace();
  }

  protected async mayBeSaved(): Promise<boolean> {
    if (this.isSearching || this.hasMistakeInSight) return false;
    // Names the first language in the order of the draft that lacks a title, an address or a
    // position. With "en" complete and "de" just added, that is "de". It has to be told in a
    // popup, since the fields show another language.
    const missing = this.activeLanguages.find((language) => {
      const info = this.draft.infos[language]!;
      return !hasTexts(info) || !isPosition(info);
    });
    if (missing) {
      await sayIncomplete(missing);
      return false;
    }
    const isSure = await this.popups.confirm(
      t("common.notification.title.really_save_changes"),
      tMarkup("common.notification.body.really_save_changes"),
      t("common.button.yes_save_changes"),
    );
    return Boolean(isSure);
  }

  async remove(): Promise<void> {
    const isSure = await this.popups.confirmDelete(
      t("common.notification.title.really_remove_entry"),
      tMarkup("common.notification.body.really_remove_entry"),
      t("common.button.yes_remove"),
    );
    if (!isSure) return;
    // Only for a stored location, since the entryId comes from it.
    await this.closeAfter(() => this.cache.deleteMapEntry(this.map.id, this.stored!.entryId));
  }

  /** The fields say it themselves. */
  private get hasMistakeInSight(): boolean {
    const contacts = Object.keys(LONGEST) as Contact[];
    return !hasTexts(this.info) || contacts.some((contact) => Boolean(this.mistakeIn(contact)));
  }

  /** Whoever reads another language than that of the location may change it without translating it. */
  private firstLanguage(): string {
    const own = inject(VlLanguageService).getLanguage();
    // With texts in "en" and "de", a reader of "de" gets "de", and a reader of "fr" gets "en", the
    // first one. A new location has no texts yet and takes the reader's own language.
    const [first = own, ...others] = Object.keys(this.stored?.infos ?? {});
    return others.includes(own) ? own : first;
  }

  protected async write(): Promise<MapRecord> {
    const { map, stored } = this;
    if (!stored) return this.cache.addMapEntry(map, plain(this.draft));
    // Answers the entry as the cache loads it at the time of saving, or undefined where the map or
    // the entry is not found.
    const load = async () => {
      const { entries } = (await this.cache.loadPresent(map.id)) ?? {};
      return entries?.find(({ entryId }) => entryId === stored.entryId);
    };
    return this.cache.saveMapEntry(map.id, await laidOver(this.edited, load));
  }

  private async findPlace(delayMs = TYPING_PAUSE): Promise<void> {
    // Kept for the time after the wait: the getter may then answer the info of another language,
    // while this answer belongs to the one that was asked for.
    const { info } = this;
    const { address } = info;
    // Nothing to look for. An open search is dropped too, so that its answer cannot bring a
    // position to an empty address.
    if (!address.trim()) {
      this.search.drop();
      this.finding = "found";
      return;
    }
    // The position is wrapped in an object, so that an address without a place, where only the
    // position is missing, differs from having no answer at all.
    const answer = await this.search.ask(
      async () => ({ position: await inject(PlacesService).findPlaceFromQuery(address) }),
      { delayMs },
    );
    if (this.search.hasFailed) this.finding = "failed";
    // The address or the language may be another one by now.
    if (!answer || info.address !== address) return;
    // Where no place was found, Object.assign copies nothing from undefined, and the info stays
    // without a position.
    Object.assign(info, answer.position);
    this.finding = answer.position ? "found" : "unknown";
  }
}

const emptyInfo = (): MapEntryInfo => ({ title: "", address: "" });
/**
 * Texts of nothing but spaces count as missing.
 */
const hasTexts = ({ title, address }: MapEntryInfo) => Boolean(title.trim() && address.trim());
