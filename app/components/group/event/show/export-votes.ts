/*
 * Looks up the given members through the user cache and turns the yes votes of an event into a
 * workbook. The users are fetched together before any sheet is built, so the rows need no further
 * request. Custom profile fields set the columns of both the header and the rows, in the same
 * order.
 */
import dayjs from "dayjs";
import { t } from "@/base/language/texts";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { datesInOrder } from "@/common/group-events/event-dates";
import type { GroupEvent } from "@/common/group-events/group-event";
import { toCellValue } from "@/common/profile-fields/cell-value";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";
import { toDate } from "@/ui/date/server-date";
import { writeExcelFile } from "@/ui/spreadsheets/write-spreadsheet";

/** Writes a spreadsheet with one sheet a date, and on it whoever can come then. */
export async function exportVotes(event: GroupEvent, memberIds: readonly string[]): Promise<void> {
  const cache = inject(UserCacheService);
  const users = await Promise.all(memberIds.map((id) => cache.getUser(id)));
  const members = new Map(users.map(({ user }) => [user.id, user]));
  const fields = inject(AppSystemService).getUserProfileCustomFields();
  const head = [
    "ID",
    t("common.label.givenname"),
    t("common.label.surname"),
    ...fields.map((field) => field.customFieldConfigDisplayName),
  ];
  const names: string[] = [];
  const sheets = datesInOrder(event.possibleEventDates).map((option) => {
    // A missing hour marks a whole day, while hour 0 is midnight and still shows a time.
    const isAllDay = option.date.hour === undefined;
    const date = dayjs(toDate(option.date)).format(isAllDay ? "YYYY-MM-DD" : "YYYY-MM-DD HH mm");
    let name = date;
    // Options that format alike need different sheet names: the second "2026-05-01" becomes
    // "2026-05-01 (1)", the third "2026-05-01 (2)".
    for (let count = 1; names.includes(name); count++) name = `${date} (${count})`;
    names.push(name);
    const rows = (option.usersPositivelyVoted ?? []).map((id) => {
      const user = members.get(id);
      const gone = t("events.label.no_member_anymore");
      // Someone who voted but is not among memberIds keeps a row, so the sheet still has one for
      // each yes.
      if (!user) return [id, gone, gone];
      const values = fields.map((field) =>
        toCellValue(user[`custom${field.customFieldId}`], field),
      );
      return [id, user.firstname ?? "", user.lastname ?? "", ...values];
    });
    return { name, rows: [[`${t("events.label.confirmed_for")} ${date}`], [], head, ...rows] };
  });
  await writeExcelFile(`Export ${dayjs().format()} ${event.name}`, sheets);
}
