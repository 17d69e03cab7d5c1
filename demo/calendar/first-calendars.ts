import type { Calendar, CalendarEntry } from "../../app/common/calendars/calendar";
import type { Recurrence } from "../../app/common/recurrence/series";
import { instantOf } from "../../app/common/recurrence/zone-clock";
import { type Names, firstSharedRecord, type } from "../first-shared-record";
import { FIELD } from "../tenant/profile-fields";
import { restrictionTo } from "../user/restrictions";
import type { World } from "../world";

const DAY = 24 * 3_600_000;

/**
 * What stands in the calendars of Corvane: the day, counted from the Monday of this week, the time or for
 * how many days, the type, title, German title, place, and how it repeats.
 */
const COMPANY = `
  -21 | 18 days     | work     | Hall B: new racks going up        | Halle B: neue Regale                 | Hamburg, hall B        |
  -13 | 9:00-10:00  | date     | Safety walk in the yard           | Sicherheitsrundgang im Hof           | Hamburg, gate 2        |
  -13 | 3 days      | fair     | Ports & Wind, Antwerp             | Häfen & Wind, Antwerpen              | Hall 4, stand 218      |
  0   | 10:00-11:30 | date     | The year 2026, for everybody      | Das Jahr 2026, für alle              | Canteen, and live      |
  0   | 3 days      | date     | Auditors in the house             | Prüfer im Haus                       | Hamburg                |
  3   | 13:00-15:00 | date     | Budget 2027                       | Budget 2027                          | Room 3.01              |
  -28 | 7:00-7:30   | date     | Shift handover                    | Schichtübergabe                      | Hall A                 | weekly MO,TU,WE,TH,FR
  -24 | 12:00-13:00 | date     | Lunch with the apprentices        | Mittagessen mit den Azubis           | Canteen                | monthly -1FR
  -32 | 16:00-17:00 | date     | Works council, open hour          | Sprechstunde des Betriebsrats        | Room 2.14              | weekly TH
  11  | 1 days      | deadline | Last day for receipts             | Letzter Tag für Belege               | Accounting             | monthly
  12  | 22:00-6:00  | work     | Night shift: the crane moves      | Nachtschicht: Der Kran zieht um      | Gate 4                 |
  8   | 21 days     | work     | Wind tunnel 2, calibration        | Windkanal 2, Kalibrierung            | Hamburg                |
  9   | 0:00-1:00   | work     | The servers restart               | Die Server starten neu               |                        |
`;

const TRAINING = `
  -6  | 11:00-13:00 | course   | Forklift licence, theory          | Staplerschein, Theorie               | Room 1.12              | weekly MO
  2   | 15:00-16:30 | course   | First aid refresher               | Erste Hilfe, Auffrischung            | Room 2.04              |
  3   | 14:00-16:00 | course   | Reading wind maps                 | Windkarten lesen                     | Room 1.12              |
  7   | 9:00-10:00  | start    | First day for six new colleagues  | Erster Tag für sechs Neue            | Reception              |
  10  | 8:00-12:00  | course   | Forklift licence, practice        | Staplerschein, Praxis                | Yard                   |
`;

const OPEN_DOORS = `
  -13 | 3 days      | fair     | Ports & Wind, Antwerp             | Häfen & Wind, Antwerpen              | Hall 4, stand 218      |
  -4  | 16:00-20:00 | visit    | Christmas market in the yard      | Weihnachtsmarkt im Hof               | Hamburg, gate 1        |
  -32 | 14:00-15:30 | visit    | Tour of the wind tunnel           | Führung durch den Windkanal          | Hamburg, gate 1        | weekly TH
  12  | 10:00-15:00 | visit    | Open workshop                     | Offene Werkstatt                     | Hamburg, hall A        |
`;

export function firstCalendars(world: World): Calendar[] {
  let count = 0;
  const newId = () => `e${++count}`;

  const calendar = (id: string, names: Names, more: Partial<Calendar>): Calendar => ({
    ...firstSharedRecord(world, id, names),
    favorite: false,
    ...more,
  });
  return [
    calendar(
      "company",
      { en: "Company calendar", de: "Firmenkalender" },
      {
        types: [
          type("date", "#2f77a8", "Company date", "Firmentermin"),
          type("fair", "#c85a1e", "Trade fair", "Messe"),
          type("work", "#a07a14", "Building work", "Bauarbeiten"),
          type("deadline", "#6b747b", "Deadline", "Frist"),
        ],
        entries: read(COMPANY, "company", newId),
        authorRestriction: restrictionTo(world, "anna, samir"),
      },
    ),
    calendar(
      "open-doors",
      { en: "Come and see us", de: "Besuchen Sie uns" },
      {
        types: [
          type("visit", "#2f77a8", "Open to everybody", "Für alle offen"),
          type("fair", "#c85a1e", "Trade fair", "Messe"),
        ],
        entries: read(OPEN_DOORS, "open-doors", newId),
        activeInInternalArea: false,
        activeInPublicArea: true,
      },
    ),
    calendar(
      "training",
      { en: "Courses and beginnings", de: "Kurse und Anfänge" },
      {
        types: [
          type("course", "#7d55a8", "Training", "Schulung"),
          type("start", "#1b7286", "New colleagues", "Neue Leute"),
        ],
        entries: read(TRAINING, "training", newId),
        ownerRestriction: restrictionTo(world, "elif"),
      },
    ),
    calendar(
      "birthdays",
      { en: "Birthdays", de: "Geburtstage" },
      {
        types: [
          {
            ...type("birthday", "#c23f6e", "Birthday", "Geburtstag"),
            customProfileFieldConfig: {
              customFieldId: Number(FIELD.birthday),
              recurrence: { repeat: "yearly", interval: 1 },
            },
          },
        ],
      },
    ),
  ];
}

function read(text: string, calendarId: string, newId: () => string): CalendarEntry[] {
  const now = new Date();
  const today = Date.UTC(now.getFullYear(), now.getMonth(), now.getDate());
  const monday = today - ((now.getDay() + 6) % 7) * DAY;
  return text
    .trim()
    .split("\n")
    .map((line) => {
      const cells = line.split("|").map((cell) => cell.trim());
      const [day, time = "", typeId = "", en = "", de = "", place, rule] = cells;
      const at = (clock: string, later = 0) => {
        const [hour = 0, minute = 0] = clock.split(":").map(Number);
        const wall = monday + (Number(day) + later) * DAY + (hour * 60 + minute) * 60_000;
        return new Date(instantOf(wall, "Europe/Berlin")).toISOString();
      };
      const days = / days$/.test(time) ? parseInt(time) : 0;
      const [from = "", to = ""] = time.split("-");
      const midnight = (later: number) =>
        new Date(monday + (Number(day) + later) * DAY).toISOString();
      return {
        entryId: newId(),
        calendarId,
        typeId,
        isAllDay: days > 0,
        start: days ? midnight(0) : at(from),
        end: days ? midnight(days) : at(to, parseInt(to) < parseInt(from) ? 1 : 0),
        recurring: rule ? readRule(rule) : undefined,
        names: { en, de },
        locations: place ? { en: place } : undefined,
      };
    });
}

function readRule(rule: string): Recurrence {
  const [repeat, days] = rule.split(" ") as [Recurrence["repeat"], string?];
  const [, position, weekDay] = /^(-?\d)(\w\w)$/.exec(days ?? "") ?? [];
  if (position) return { repeat, pos: Number(position), weekDays: weekDay, interval: 1 };
  return { repeat, weekDays: days, interval: 1 };
}
