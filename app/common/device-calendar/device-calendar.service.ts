/*
 * Puts a date into a calendar of the phone, or changes the copy that an earlier save left there.
 * `save` checks the permission, lets `write` do the work and turns the outcome into a message.
 * `write` looks for a copy first, and asks for a calendar only when there is none. Nothing is
 * remembered here: the reference in the notes is the link between the two.
 */
import { sortedByName } from "@/base/language/sort-names";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { BASE_CONFIG, Config } from "@/config";
import {
  changeDeviceDate,
  createDeviceDate,
  findDeviceDates,
  listDeviceCalendars,
  mayUseCalendar,
  type NewDeviceDate,
} from "@/device/calendar";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** Calendars that the phone fills by itself. */
const READ_ONLY = ["Subscription", "Birthday"];

/** Writes dates of the app into a calendar of the phone, which the person chooses. */
export class DeviceCalendarService {
  private readonly notifications = inject(NotificationFactory);

  /**
   * Tells what came of it, and answers whether the date is there now. One that the phone has already is
   * known by the reference in its notes, and is changed.
   */
  async save(date: NewDeviceDate, reference?: string): Promise<boolean> {
    if (!(await mayUseCalendar("WRITE"))) {
      // The popup is not waited for, so the caller gets its answer while it may still be open.
      void this.sayNotPermitted();
      return false;
    }
    try {
      // False means that no calendar was chosen. That is the person's decision and no failure, so
      // neither message appears.
      if (!(await this.write(date, reference))) return false;
    } catch (error) {
      vlRemoteLogger.error("DeviceCalendarService: Error saving a date", error);
      void this.notifications.error(
        t("events.notification.body.save_calendar_entry_error"),
        t("events.notification.title.save_calendar_entry_error"),
      );
      return false;
    }
    this.notifications.success(t("events.notification.body.save_calendar_entry_success"));
    return true;
  }

  private async write(date: NewDeviceDate, reference?: string): Promise<boolean> {
    // Without a reference this would read "Ref: undefined", but then the notes leave it out and
    // there is nothing to search.
    const line = `Ref: ${reference}`;
    // "Bring salad" with the reference "87" becomes "Bring salad", an empty line, "---" and "Ref:
    // 87". Copies are recognised by that last line, so a change of its form would lose those
    // already saved.
    const notes = reference ? `${date.notes}\n\n---\n${line}` : date.notes;
    const present = reference ? await findDeviceDates(date.start, date.end) : [];
    // Whole lines are compared, so "Ref: 87" does not match "Ref: 8731". The split takes line
    // breaks with and without a carriage return.
    const copy = present.find((other) => other.notes.split(/\r?\n/).includes(line));
    if (copy) {
      // `notes` stands after the spread to replace the date's own; otherwise the reference would
      // be lost and the next save would find no copy.
      await changeDeviceDate(copy.id, { ...date, notes });
      return true;
    }
    const calendarId = await this.chooseCalendar();
    if (calendarId) await createDeviceDate(calendarId, { ...date, notes });
    return Boolean(calendarId);
  }

  private async chooseCalendar(): Promise<string | undefined> {
    // A calendar without a type counts as writable. One without a name is left out, as the dialog
    // would have nothing to show for it.
    const writable = (await listDeviceCalendars()).filter(
      ({ name, type = "" }) => name && !READ_ONLY.includes(type),
    );
    const calendars = sortedByName(writable, ({ name }) => name);
    const chosen = await inject(VlModalService).showChooseElement({
      elementList: calendars.map(({ id, name }) => ({ value: id, title: name })),
      dialogTitle: "events.calendar.label.select_calendar",
      dialogHelptext: "events.calendar.helptext.select_calendar",
      emptyTitleKey: "common.label.calendar",
    });
    // Null, the answer of a dialog without a choice, becomes undefined, and `write` then creates
    // nothing.
    return chosen ?? undefined;
  }

  private sayNotPermitted(): Promise<unknown> {
    const { appName } = BASE_CONFIG.settings;
    return inject(VlPopupService).alert(
      t("events.savetocalendar.popover.title.no_permission"),
      Config.OS.isIOS
        ? t("events.savetocalendar.popover.body.no_permission_ios", { appName })
        : t("events.savetocalendar.popover.body.no_permission_not_ios"),
      t("common.button.ok_got_it"),
    );
  }
}
