import { t, type TextKey, tMarkup } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { isEqual } from "@/base/utils/is-equal";
import { omit } from "@/base/utils/omit";
import type { Calendar, CalendarEventType, NewCalendar } from "@/common/calendars/calendar";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { PermissionService } from "@/common/security/permission.service";
import { StatisticUserDialogService } from "@/common/statistic-user-dialog/statistic-user-dialog.service";
import { completeRestriction, type Restriction } from "@/common/users/restriction";
import { loadUserVisibility } from "@/common/users/user-visibility";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

const RESTRICTIONS = ["readerRestriction", "authorRestriction", "ownerRestriction"] as const;
export type RestrictionName = (typeof RESTRICTIONS)[number];

const COLOR = /^#[\da-f]{6}$/i;

/** A new calendar, or the settings of one. Answers whether it was saved or deleted. */
export class AddOrEditCalendarController extends DialogController<
  { calendarId?: string },
  "saved" | "deleted"
> {
  private readonly cache = inject(CalendarCacheService);
  private readonly notifications = inject(NotificationFactory);
  private readonly popups = inject(VlPopupService);

  private readonly stored = this.cache.getCachedCalendar(this.parameters.calendarId ?? "");
  readonly isNew = !this.stored;
  language: string = inject(VlLanguageService).getLanguage();
  private nextTempId = 0;
  readonly draft: NewCalendar = this.makeDraft();
  private readonly before = structuredClone(plain(this.draft));
  /** Unknown while they are counted. */
  visibleFor?: string[];
  /** Mistakes show when somebody has tried to save. */
  wasChecked = false;
  isSaving = false;

  constructor(parameters: { calendarId?: string }, close: (result?: "saved" | "deleted") => void) {
    super(parameters, close);
    void this.countReaders();
  }

  get activeLanguages(): string[] {
    return Object.keys(this.draft.names);
  }

  /** Those that the person may neither see nor fill in can't be chosen. */
  get dateFields() {
    const system = inject(AppSystemService);
    return system
      .getUserProfileCustomFields()
      .filter(({ type }) => type === "date")
      .map(({ customFieldId, customFieldConfigDisplayName, readProtection, writeProtection }) => ({
        value: String(customFieldId),
        text: customFieldConfigDisplayName,
        disable: ![readProtection, writeProtection].some((protection) =>
          system.isProtectedButAllowedForCurrentUser(protection),
        ),
      }));
  }

  isColorFine({ color = "" }: CalendarEventType): boolean {
    return COLOR.test(color);
  }

  addType(): void {
    this.draft.types.push({ tempId: this.nextTempId++, names: {} });
  }

  /** Shows a day from the profiles, such as the birthdays. */
  addProfileType(): void {
    const field = this.dateFields.find(({ disable }) => !disable);
    if (!field) return;
    this.draft.types.push({
      tempId: this.nextTempId++,
      names: {},
      customProfileFieldConfig: {
        customFieldId: Number(field.value),
        recurrence: { repeat: "yearly", interval: 1 },
      },
    });
  }

  removeType(type: CalendarEventType): void {
    this.draft.types = this.draft.types.filter((other) => other !== type);
  }

  addLanguage(language: string): void {
    this.draft.names[language] = "";
  }

  removeLanguage(language: string): void {
    delete this.draft.names[language];
    for (const { names } of this.draft.types) delete names?.[language];
  }

  setRestriction(name: RestrictionName, restriction: Restriction): void {
    this.draft[name] = restriction;
    void this.countReaders();
  }

  showReaders(): void {
    if (!this.visibleFor?.length) return;
    inject(StatisticUserDialogService).showUsers(this.visibleFor, "statistics.label.visible_for");
  }

  override hasUnsavedChanges(): boolean {
    return !isEqual(plain(this.draft), this.before);
  }

  async save(): Promise<void> {
    this.wasChecked = true;
    const { types, names, activeInInternalArea, activeInPublicArea } = this.draft;
    if (types.length === 0 || !types.every((type) => this.isColorFine(type))) return;
    const missing = this.activeLanguages.find((language) => !names[language]?.trim());
    if (missing && missing !== this.language) await this.sayIncomplete(missing);
    if (missing) return;

    const restrictions = RESTRICTIONS.map((name) => this.draft[name]);
    const mayGoOn = await inject(PermissionService).showReallySaveDialogWithRestrictionWarning({
      restrictions,
      activeInInternalArea,
      activeInPublicArea,
    });
    if (!mayGoOn) return;
    this.isSaving = true;
    try {
      await this.write();
      this.notifications.success(t("common.notification.save_success"));
      this.closeModal("saved");
    } catch {
      // It has been told, and what was typed is still here.
    } finally {
      this.isSaving = false;
    }
  }

  async delete(): Promise<void> {
    const isSure = await this.popups.confirmDelete(
      t("add-or-edit-calendar.popup.title.delete_calendar"),
      tMarkup("add-or-edit-calendar.popup.body.delete_calendar"),
      t("common.button.yes_delete"),
    );
    if (!isSure) return;
    this.notifications.showWithSpinner();
    try {
      await this.cache.deleteCalendar(this.stored!.id);
    } catch {
      return;
    }
    this.notifications.success();
    this.closeModal("deleted");
  }

  private write(): Promise<Calendar> {
    const changed = plain(this.draft);
    // What others have changed meanwhile, such as the entries, stays.
    const present = this.stored && plain(this.cache.getCachedCalendar(this.stored.id));
    return present
      ? this.cache.updateCalendar({ ...present, ...changed })
      : this.cache.createCalendar(changed);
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
      vlRemoteLogger.error("AddOrEditCalendarController: Error loading user visibility", error);
    }
  }

  private sayIncomplete(language: string) {
    return this.popups.alert(
      t("common.notification.title.form_not_valid_in_this_language", {
        language: t(`common.language.${language}` as TextKey),
      }),
      t("common.notification.body.form_not_valid_in_this_language"),
      t("common.button.ok_got_it"),
    );
  }

  private makeDraft(): NewCalendar {
    if (this.stored) {
      const settings = omit(plain(this.stored), "id", "entries", "favorite");
      return withRestrictions(structuredClone(settings));
    }
    const { primaryColor, secondaryColor } = inject(
      TenantConfigurationService,
    ).getTenantProperties();
    const calendar = withRestrictions({
      names: { [this.language]: "" },
      types: [primaryColor, secondaryColor].map((color) => ({
        tempId: this.nextTempId++,
        color,
        names: {},
      })),
      activeInInternalArea: true,
      activeInPublicArea: false,
    } as unknown as NewCalendar);
    calendar.ownerRestriction.userIds.push(inject(UserService).getUserId()!);
    return calendar;
  }
}

function withRestrictions(calendar: NewCalendar): NewCalendar {
  for (const name of RESTRICTIONS) calendar[name] = completeRestriction(calendar[name]);
  return calendar;
}
