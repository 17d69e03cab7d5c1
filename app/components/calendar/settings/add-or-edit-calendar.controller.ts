/*
 * Runs the dialog that creates a calendar, or changes or deletes an existing one. The calendar in
 * the parameters decides which: its settings are copied into the edited record, or defaults are
 * made for a new one. Saving creates the calendar from the draft, or lays the changes over its
 * present state before updating it. The dialog answers with the new calendar, or with a word for
 * what was done.
 */
import { t, tMarkup } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { omit } from "@/base/utils/omit";
import { SharedSettings } from "@/common/access/shared-settings";
import type { Calendar, NewCalendar } from "@/common/calendars/calendar";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { completeRestriction } from "@/common/users/restriction";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { RecordDialogController } from "@/ui/modal/record-dialog";

/** A new calendar, or the settings of one. */
export class AddOrEditCalendarController extends RecordDialogController<
  { calendar?: Calendar },
  "saved" | "deleted" | Calendar
> {
  private readonly cache = inject(CalendarCacheService);

  private readonly stored = this.parameters.calendar;
  readonly isNew = !this.stored;
  readonly edited = new SharedSettings(this.stored ? settingsOf(this.stored) : newCalendar());
  readonly kept = keepChanges(`calendar/${this.stored?.id ?? "new"}`, this.edited);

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
    // The first field that may be chosen; if there is none, nothing is added.
    const field = this.dateFields.find(({ disable }) => !disable);
    if (!field) return;
    this.edited.addType({
      customProfileFieldConfig: {
        customFieldId: Number(field.value),
        recurrence: { repeat: "yearly", interval: 1 },
      },
    });
  }

  async delete(): Promise<void> {
    await this.deleteWith(
      t("add-or-edit-calendar.popup.title.delete_calendar"),
      tMarkup("add-or-edit-calendar.popup.body.delete_calendar"),
      () => this.cache.deleteCalendar(this.stored!.id),
      "deleted",
    );
  }

  protected async mayBeSaved(): Promise<boolean> {
    // A calendar needs at least one type, so removing the last one blocks saving.
    return this.edited.types.length > 0 && this.edited.mayBeSaved();
  }

  /** Answers a new one. */
  protected async write(): Promise<"saved" | Calendar> {
    const { stored, edited } = this;
    if (!stored) return this.cache.createCalendar(plain(edited.draft));
    // The draft has no id and may be older than what others have saved since, so the changes are
    // applied to the calendar as it is loaded now.
    const changed = await laidOver(edited, () => this.cache.loadPresent(stored.id));
    await this.cache.updateCalendar(changed);
    return "saved";
  }
}

function settingsOf(calendar: Calendar): NewCalendar {
  // A deep copy, so that typing doesn't alter the calendar passed in. The fields left out are not
  // settings; plain() comes first because structuredClone throws on proxies.
  return structuredClone(omit(plain(calendar), "id", "entries", "favorite"));
}

/**
 * Starts with two nameless types in the tenant's colors, with tempId 0 and 1, so the rule of at
 * least one type is already met. The person becomes the only owner, which requires somebody to be
 * signed in.
 */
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
