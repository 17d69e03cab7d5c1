import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { haveCollided, layOver } from "@/base/records/lay-over";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { PermissionService } from "@/common/security/permission.service";
import { StatisticUserDialogService } from "@/common/statistic-user-dialog/statistic-user-dialog.service";
import { completeRestriction, type Restriction } from "@/common/users/restriction";
import { loadUserVisibility } from "@/common/users/user-visibility";
import { Live } from "@/live";
import { inject } from "@/registry";
import { sayIncomplete } from "@/ui/language/incomplete-language";

/** What a company gives a name and shows to some of its people: a calendar, a map or a channel. */
export interface SharedThing {
  names: LanguageContainer;
  /** Only channels have any. */
  descriptions?: LanguageContainer;
  shortDescriptions?: LanguageContainer;
  /** Calendars and maps are divided into them. */
  types?: ThingType[];
  readerRestriction: Restriction;
  /** May write in it, too. */
  authorRestriction: Restriction;
  /** May also change and delete it. */
  ownerRestriction: Restriction;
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

export const RESTRICTIONS = ["readerRestriction", "authorRestriction", "ownerRestriction"] as const;
export type RestrictionName = (typeof RESTRICTIONS)[number];

export type TypeOf<T extends SharedThing> = NonNullable<T["types"]>[number];

const TEXTS = ["names", "descriptions", "shortDescriptions"] as const;

const COLOR = /^#[\da-f]{6}$/i;

/** The settings of such a thing while somebody edits them. */
export class SharedSettings<T extends SharedThing> extends Live {
  language: string = inject(VlLanguageService).getLanguage();
  /** Unknown while they are counted. */
  visibleFor?: string[];
  /** Mistakes show when somebody has tried to save. */
  wasChecked = false;
  readonly draft: T;
  private readonly before: T;

  constructor(draft: T) {
    super();
    for (const name of RESTRICTIONS) draft[name] = completeRestriction(draft[name]);
    this.draft = draft;
    this.before = structuredClone(draft);
    void this.countReaders();
  }

  get activeLanguages(): string[] {
    return Object.keys(this.draft.names);
  }

  get hasChanges(): boolean {
    return !isEqual(plain(this.draft), plain(this.before));
  }

  /** What was changed here, laid over the record as it is now: others may have changed more. */
  layOver<R extends SharedThing>(present: R): R {
    return layOver(present, plain(this.before), plain(this.draft));
  }

  /** Whether somebody else has rewritten the same texts since they were opened here. */
  hasCollidedWith(present: SharedThing): boolean {
    const [before, after] = [plain(this.before), plain(this.draft)];
    return TEXTS.some((name) =>
      haveCollided(present[name] ?? {}, before[name] ?? {}, after[name] ?? {}),
    );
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

  addLanguage(language: string): void {
    this.draft.names[language] = "";
  }

  removeLanguage(language: string): void {
    delete this.draft.names[language];
    for (const { names } of this.types) delete names?.[language];
  }

  setRestriction(name: RestrictionName, restriction: Restriction): void {
    this.draft[name] = restriction;
    void this.countReaders();
  }

  showReaders(): void {
    if (!this.visibleFor?.length) return;
    inject(StatisticUserDialogService).showUsers(this.visibleFor, "statistics.label.visible_for");
  }

  /** Says what is missing, and asks where nobody or everybody would see it. */
  async mayBeSaved(): Promise<boolean> {
    this.wasChecked = true;
    const { names, activeInInternalArea, activeInPublicArea } = this.draft;
    if (!this.types.every((type) => this.isColorFine(type))) return false;
    const missing = this.activeLanguages.find((language) => !names[language]?.trim());
    if (missing && missing !== this.language) await sayIncomplete(missing);
    if (missing) return false;
    return inject(PermissionService).showReallySaveDialogWithRestrictionWarning({
      restrictions: RESTRICTIONS.map((name) => this.draft[name]),
      activeInInternalArea,
      activeInPublicArea,
    });
  }

  private async countReaders(): Promise<void> {
    this.visibleFor = undefined;
    const restrictions = RESTRICTIONS.map((name) => this.draft[name]);
    try {
      const users = await loadUserVisibility(restrictions);
      // Another answer may be on its way.
      if (RESTRICTIONS.some((name, index) => this.draft[name] !== restrictions[index])) return;
      this.visibleFor = users.map(({ user }) => user.id);
    } catch (error) {
      vlRemoteLogger.error("SharedSettings: Error loading user visibility", error);
    }
  }
}
