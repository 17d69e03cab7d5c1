import type { LanguageContainer } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { type Changes, EditedRecord } from "@/base/records/edited-record";
import { PermissionService } from "@/common/security/permission.service";
import { completeRestriction, type Restriction } from "@/common/users/restriction";
import { loadUserVisibility } from "@/common/users/user-visibility";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { EditedLanguages } from "@/ui/language/edited-languages";

/** What a company gives a name and shows to some of its people: a calendar, a map, a channel or a quick link. */
export interface SharedThing {
  names: LanguageContainer;
  /** Only channels have any. */
  descriptions?: LanguageContainer;
  shortDescriptions?: LanguageContainer;
  /** Only quick links have any. */
  urls?: LanguageContainer;
  /** Calendars and maps are divided into them. */
  types?: ThingType[];
  readerRestriction: Restriction;
  /** May write in it, too. */
  authorRestriction?: Restriction;
  /** May also change and delete it. */
  ownerRestriction?: Restriction;
  /** Missing where it always shows. */
  activeInInternalArea?: boolean;
  activeInPublicArea?: boolean;
}

export interface ThingType {
  /** The back end gives it. */
  typeId?: string;
  /** In its place until the type is saved. */
  tempId?: number;
  /** Empty while somebody still has to choose it. */
  color?: string;
  names?: LanguageContainer;
}

const RESTRICTIONS = ["readerRestriction", "authorRestriction", "ownerRestriction"] as const;
export type RestrictionName = (typeof RESTRICTIONS)[number];

export type TypeOf<T extends SharedThing> = NonNullable<T["types"]>[number];

const COLOR = /^#[\da-f]{6}$/i;

/** The settings of such a thing while somebody edits them. */
export class SharedSettings<T extends SharedThing> extends EditedRecord<T> {
  readonly languages = new EditedLanguages(() => {
    const { names, urls, descriptions, shortDescriptions } = this.draft;
    return [names, urls, descriptions, shortDescriptions, ...this.types.map((type) => type.names)];
  });
  /** Unknown while they are counted. */
  visibleFor?: string[];

  constructor(
    settings: T,
    /** Quick links can only be read. */
    readonly rights: readonly RestrictionName[] = RESTRICTIONS,
  ) {
    for (const name of rights) settings[name] = completeRestriction(settings[name]);
    super(settings);
    void this.countReaders();
  }

  override giveBack(changes: Changes<T>): void {
    super.giveBack(changes);
    this.followDraft();
  }

  override reset(): void {
    super.reset();
    this.followDraft();
  }

  isColorFine({ color = "" }: ThingType): boolean {
    return COLOR.test(color);
  }

  get types(): TypeOf<T>[] {
    return (this.draft.types ?? []) as TypeOf<T>[];
  }

  addType(type: Partial<TypeOf<T>> = {}): void {
    const numbers = this.types.map(({ tempId }) => tempId ?? -1);
    this.draft.types?.push({ tempId: Math.max(-1, ...numbers) + 1, names: {}, ...type });
  }

  removeType(type: ThingType): void {
    this.draft.types = this.types.filter((other) => other !== type);
  }

  setRestriction(name: RestrictionName, restriction: Restriction): void {
    this.draft[name] = restriction;
    void this.countReaders();
  }

  showReaders(): void {
    const { visibleFor: userIds } = this;
    const headerTranslationKey = "statistics.label.visible_for";
    if (userIds?.length) void inject(VlModalService).showUsers({ userIds, headerTranslationKey });
  }

  /** Says what is missing, and asks where nobody or everybody would see it. */
  async mayBeSaved(): Promise<boolean> {
    this.wasChecked = true;
    const { activeInInternalArea, activeInPublicArea } = this.draft;
    if (!this.types.every((type) => this.isColorFine(type))) return false;
    if (!(await this.languages.areComplete())) return false;
    return inject(PermissionService).showReallySaveDialogWithRestrictionWarning({
      restrictions: this.rights.map((name) => this.draft[name]),
      activeInInternalArea,
      activeInPublicArea,
    });
  }

  /** Other people may read it now, and the language in sight may be gone. */
  private followDraft(): void {
    const { languages } = this;
    if (!languages.all.includes(languages.current)) languages.current = languages.all[0]!;
    void this.countReaders();
  }

  private async countReaders(): Promise<void> {
    this.visibleFor = undefined;
    const restrictions = this.rights.map((name) => this.draft[name]);
    try {
      const users = await loadUserVisibility(restrictions);
      // Another answer may be on its way.
      if (this.rights.some((name, index) => this.draft[name] !== restrictions[index])) return;
      this.visibleFor = users.map(({ user }) => user.id);
    } catch (error) {
      vlRemoteLogger.error("SharedSettings: Error loading user visibility", error);
    }
  }
}
