import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { omit } from "@/base/utils/omit";
import { SharedSettings } from "@/common/access/shared-settings";
import { SharedSettingsController } from "@/common/access/shared-settings.controller";
import type { Calendar, NewCalendar } from "@/common/calendars/calendar";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { completeRestriction } from "@/common/users/restriction";
import { inject } from "@/registry";

/** A new calendar, or the settings of one. */
export class AddOrEditCalendarController extends SharedSettingsController<{ calendarId?: string }> {
  private readonly cache = inject(CalendarCacheService);

  private readonly stored = this.cache.getCachedCalendar(this.parameters.calendarId ?? "");
  readonly isNew = !this.stored;
  readonly settings = new SharedSettings(this.stored ? settingsOf(this.stored) : newCalendar());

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

  /** Shows a day from the profiles, such as the birthdays. */
  addProfileType(): void {
    const field = this.dateFields.find(({ disable }) => !disable);
    if (!field) return;
    this.settings.addType({
      customProfileFieldConfig: {
        customFieldId: Number(field.value),
        recurrence: { repeat: "yearly", interval: 1 },
      },
    });
  }

  async save(): Promise<void> {
    this.settings.wasChecked = true;
    if (this.settings.draft.types.length > 0) await this.saveWith(() => this.write());
  }

  async delete(): Promise<void> {
    await this.deleteWith(
      "add-or-edit-calendar.popup.title.delete_calendar",
      "add-or-edit-calendar.popup.body.delete_calendar",
      () => this.cache.deleteCalendar(this.stored!.id),
    );
  }

  private async write(): Promise<Calendar> {
    if (!this.stored) return this.cache.createCalendar(plain(this.settings.draft));
    // Where it is gone, the back end says so.
    const present = (await this.cache.loadPresent(this.stored.id)) ?? plain(this.stored);
    return this.cache.updateCalendar(this.settings.layOver(present));
  }
}

function settingsOf(calendar: Calendar): NewCalendar {
  return structuredClone(omit(plain(calendar), "id", "entries", "favorite"));
}

function newCalendar(): NewCalendar {
  const { primaryColor, secondaryColor } = inject(TenantConfigurationService).getTenantProperties();
  return {
    names: { [inject(VlLanguageService).getLanguage()]: "" },
    types: [primaryColor, secondaryColor].map((color, tempId) => ({ tempId, color, names: {} })),
    readerRestriction: completeRestriction(undefined),
    authorRestriction: completeRestriction(undefined),
    ownerRestriction: { userIds: [inject(UserService).getUserId()!], userGroupIds: [] },
    activeInInternalArea: true,
    activeInPublicArea: false,
  };
}
