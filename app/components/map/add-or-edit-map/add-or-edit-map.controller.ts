/*
 * Edits the settings of a new or stored map on a draft, while its locations are saved one at a
 * time in a dialog of their own. The values of a chosen multi-select field become types of the
 * draft, next to types that belong to no field. Locations refer to stored types, so they can be
 * edited only while the ids in the draft equal the stored ones. The entries stay out of the draft
 * and are read from the cache, or from a copy held here where the cache has no such map.
 */
import { t, tMarkup } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { AppSystemService, type NamedProfileField } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { omit } from "@/base/utils/omit";
import { SharedSettings } from "@/common/access/shared-settings";
import { MapCacheService } from "@/common/maps/map-cache.service";
import type { MapEntry, MapRecord, MapType, NewMap } from "@/common/maps/map-record";
import { attributesInOrder } from "@/common/profile-fields/profile-values";
import { completeRestriction } from "@/common/users/restriction";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { RecordDialogController } from "@/ui/modal/record-dialog";

interface Parameters {
  map?: MapRecord;
  /** A new map that also shows where the people are. */
  userLocationEnabled?: boolean;
}

/** A new map, or the settings of one. */
export class AddOrEditMapController extends RecordDialogController<
  Parameters,
  "saved" | "deleted"
> {
  private readonly cache = inject(MapCacheService);

  private readonly stored = this.parameters.map;
  readonly isNew = !this.stored;
  readonly edited = new SharedSettings(
    this.stored ? settingsOf(this.stored) : newMap(Boolean(this.parameters.userLocationEnabled)),
  );
  /** A new map of places is not one of people. */
  readonly kept = keepChanges(
    `map/${this.stored?.id ?? "new"}/${this.draft.userLocationEnabled}`,
    this.edited,
  );

  get draft(): NewMap {
    return this.edited.draft;
  }

  /** Administrators also look after maps that they may not read: those are not in the cache. */
  private uncached = this.stored;

  /** As they are now: they are saved one by one, while the settings are edited. */
  get entries(): MapEntry[] {
    return this.present?.entries ?? [];
  }

  private get present(): MapRecord | undefined {
    // A map that is not stored yet has no present state. The cache goes first, and the copy counts
    // only where the cache does not know the map.
    return this.stored && (this.cache.getCachedMap(this.stored.id) ?? this.uncached);
  }

  /** What is not saved yet has no id, and locations cannot belong to it. */
  get areTypesChanged(): boolean {
    // A type without an id joins as an empty text: t1 and one added type give "t1,", which differs
    // from the stored "t1". The order counts as well, so "t2,t1" is a change from "t1,t2".
    const idsOf = (types: readonly MapType[] = []) => types.map(({ typeId }) => typeId).join();
    return idsOf(this.draft.types) !== idsOf(this.stored?.types);
  }

  get profileFields(): NamedProfileField[] {
    return inject(AppSystemService)
      .getUserProfileCustomFields()
      .filter(({ type }) => type === "multi-select");
  }

  /** The values of the field become types, in place of those of the field before. */
  chooseProfileField(customFieldId: string): void {
    const { draft } = this;
    // Types that stem from no field value stay. Those of the field before have to go first, as
    // addMissingTypes only appends.
    draft.types = draft.types.filter((type) => !type.multiSelectAttributeId);
    // Without a choice the id becomes undefined; addMissingTypes then finds no field and adds
    // nothing.
    draft.customFieldId = customFieldId || undefined;
    this.addMissingTypes();
  }

  /** For values that the field has got since. */
  addMissingTypes(): void {
    const { draft } = this;
    // The draft holds the id as text, so that of the field is turned into text before the two are
    // compared.
    const field = this.profileFields.find(
      ({ customFieldId }) => String(customFieldId) === draft.customFieldId,
    );
    if (!field) return;
    // Values that have a type keep it, with its id and color. If a1 is known and the field has a1
    // and a2, only a2 is added.
    const known = new Set(draft.types.map((type) => type.multiSelectAttributeId));
    const { primaryColor: color } = inject(TenantConfigurationService).getTenantProperties();
    for (const { multiSelectAttributeId, names } of attributesInOrder(field)) {
      if (known.has(multiSelectAttributeId)) continue;
      // The names are copied, so that renaming the type leaves the value of the profile field as
      // it is.
      this.edited.addType({ names: { ...names }, color, multiSelectAttributeId });
    }
  }

  async editLocation(entry?: MapEntry): Promise<void> {
    const map = this.present;
    // Without a stored map there is nothing to add a location to, and with changed types the
    // dialog would offer the stored types instead of those in the draft.
    if (!map || this.areTypesChanged) return;
    const modals = inject(VlModalService);
    const changed = await modals.showAddOrEditLocation({ map, entryId: entry?.entryId });
    // Keeps the entries up to date for a map that is not in the cache. Without this, the list
    // would go on showing the state from before the dialog.
    if (changed) this.uncached = changed;
  }

  /**
   * Only for a stored map, since the id comes from it.
   */
  async delete(): Promise<void> {
    await this.deleteWith(
      t("add-or-edit-map.popup.title.delete_map"),
      tMarkup("add-or-edit-map.popup.body.delete_map"),
      () => this.cache.deleteMap(this.stored!.id),
      "deleted",
    );
  }

  protected async mayBeSaved(): Promise<boolean> {
    const { userLocationEnabled, customFieldId } = this.draft;
    // A map of people cannot be saved without a profile field, because its types come from the
    // values of that field. The rules of the shared settings apply on top.
    return (!userLocationEnabled || Boolean(customFieldId)) && this.edited.mayBeSaved();
  }

  protected async write(): Promise<"saved"> {
    const { stored, edited } = this;
    if (stored) {
      // The map is loaded again at the time of saving, and the edits are laid over that state
      // instead of the one from which the dialog started.
      await this.cache.updateMap(await laidOver(edited, () => this.cache.loadPresent(stored.id)));
    } else await this.cache.createMap(plain(edited.draft));
    return "saved";
  }
}

function settingsOf(map: MapRecord): NewMap {
  // The clone shares no nested object with the stored map, so edits to names or types in the draft
  // do not reach it. The id, the entries and the favorite mark are not settings and stay out.
  return structuredClone(omit(plain(map), "id", "entries", "favorite"));
}

function newMap(userLocationEnabled: boolean): NewMap {
  const { primaryColor, secondaryColor } = inject(TenantConfigurationService).getTenantProperties();
  // A map of people starts without types, as these come with the profile field. Any other map
  // starts with two, in the primary and secondary color, with the tempIds 0 and 1.
  const colors = userLocationEnabled ? [] : [primaryColor, secondaryColor];
  // The person who creates the map is its first owner. The user id has to be known by now.
  return {
    names: { [inject(VlLanguageService).getLanguage()]: "" },
    types: colors.map((color, tempId) => ({ tempId, color, names: {} })),
    readerRestriction: completeRestriction(undefined),
    authorRestriction: completeRestriction(undefined),
    ownerRestriction: { userIds: [inject(UserService).getUserId()!], userGroupIds: [] },
    activeInInternalArea: true,
    userLocationEnabled,
  };
}
