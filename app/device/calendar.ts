import { Config } from "@/config";
import { inject } from "@/registry";
import { findDatesOfDevelopers } from "./calendar-of-developers";
import { onDevice } from "./platform-ready";
import { VlAndroidPermissionService } from "./vl-android-permission.service";
import { vlHelper } from "./vl-helper";

/** One of the calendars of the phone. */
export interface DeviceCalendar {
  id: string;
  name?: string;
  type?: string;
}

/** A date in the calendar of the phone. Whole days go from midnight to midnight in UTC, wherever it is. */
export interface DeviceDate {
  title: string;
  notes: string;
  location?: string;
  /** The name of the calendar that holds it. */
  calendar?: string;
  isAllDay: boolean;
  start: Date;
  end: Date;
}

export interface NewDeviceDate extends DeviceDate {
  /** The phone reminds its owner so long before. */
  reminderMinutes: number;
  recurrence?: { repeat: string; interval: number; until?: Date };
}

export type CalendarAccess = "READ" | "WRITE";

/** Answers whether the app may, and on Android asks for it. */
export async function mayUseCalendar(access: CalendarAccess): Promise<boolean> {
  if (!vlHelper.isDeviceBridgeSupported()) return true;
  if (await onDevice(({ calendar }) => calendar.isAllowed(access))) return true;
  const permissions = inject(VlAndroidPermissionService);
  return (
    Config.OS.isAndroid &&
    permissions.requestPermissionForAndroid6AndAbove(`${access}_CALENDAR` as const)
  );
}

export async function listDeviceCalendars(): Promise<DeviceCalendar[]> {
  return (await onDevice(({ calendar }) => calendar.list())) ?? [];
}

/** Whatever touches the time between two moments. */
export async function findDeviceDates(
  from: Date,
  to: Date,
): Promise<(DeviceDate & { id: string })[]> {
  return (await onDevice(({ calendar }) => calendar.find(from, to))) ?? findDatesOfDevelopers(from);
}

export async function createDeviceDate(calendarId: string, date: NewDeviceDate): Promise<void> {
  await onDevice(({ calendar }) => calendar.create(calendarId, date));
}

export async function changeDeviceDate(id: string, date: DeviceDate): Promise<void> {
  await onDevice(({ calendar }) => calendar.change(id, date));
}

/** Leaves the app. */
export async function openDeviceCalendar(date: Date): Promise<void> {
  await onDevice(({ calendar }) => calendar.open(date));
}
