import type { DeviceDate } from "./calendar";

/** Stands in for the phone's calendar in the browser of whoever builds the app: odd days are busy. */
export function findDatesOfDevelopers(from: Date): (DeviceDate & { id: string })[] {
  if (from.getDate() % 2 === 0) return [];
  const [year, month, day] = [from.getFullYear(), from.getMonth(), from.getDate()];
  return [
    {
      id: "test 1",
      title: "Test title for browser lorem ipsum",
      notes: "",
      calendar: "TestCalendar",
      isAllDay: true,
      start: new Date(Date.UTC(year, month, day)),
      end: new Date(Date.UTC(year, month, day + 1)),
    },
    {
      id: "test 2",
      title: "Test title 2",
      notes: "",
      calendar: "TestCalendar2",
      isAllDay: false,
      start: new Date(year, month, day, 10),
      end: new Date(year, month, day, 11),
    },
  ];
}
