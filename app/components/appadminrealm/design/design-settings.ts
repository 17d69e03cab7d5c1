/*
 * Lists the settings for the look of the app in three groups, which the controller joins into one
 * section, so that they are edited and saved together.
 */
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { OPPOSITE_SWITCH, type Setting, SWITCH } from "@/common/administration/setting";

type DesignSetting = Setting<TenantProperties>;

/** Chosen by what it looks like, and not from a list. */
const PICTURED = { control: "choice", choices: () => [], none: "" } as const;

export const newAccounts: DesignSetting[] = [
  {
    label: "appconfiguration.label.simpleAvatarImageEnabled",
    help: "appconfiguration.helptext.simpleAvatarImageEnabled",
    field: "simpleAvatarImageEnabled",
    ...SWITCH,
  },
];

/**
 * The labels speak of enabled and the fields of disabled, hence the opposite switch: a plain one
 * would show the reverse of what is stored.
 */
export const startPage: DesignSetting[] = [
  {
    label: "appconfiguration.label.sliderEnabled",
    help: "appconfiguration.helptext.sliderEnabled",
    field: "sliderDisabled",
    ...OPPOSITE_SWITCH,
  },
  {
    label: "appconfiguration.label.calendarDashboardEnabled",
    help: "appconfiguration.helptext.calendarDashboardEnabled",
    field: "calendarDashboardDisabled",
    ...OPPOSITE_SWITCH,
  },
];

/**
 * The first three have an empty list of choices, so the page has to offer the pictures itself.
 */
export const looks: DesignSetting[] = [
  { label: "appconfiguration.label.themeDesktop", field: "themeDesktop", ...PICTURED },
  { label: "appconfiguration.label.themePhoneTablet", field: "themeMobile", ...PICTURED },
  { label: "appconfiguration.label.colorTheme", field: "colorScheme", ...PICTURED },
  {
    label: "appconfiguration.label.topBarThemeColorEnabled",
    field: "topBarThemeColorEnabled",
    ...SWITCH,
  },
];
