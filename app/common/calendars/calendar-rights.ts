/*
 * Asks anew on each call whether calendars may be created.
 */
import { AppSystemService } from "@/base/tenant/app-system.service";
import { inject } from "@/registry";

export const mayCreateCalendars = () =>
  inject(AppSystemService).mayManage("createCalendarSuperiorEnabled");
