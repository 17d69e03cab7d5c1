/*
 * Describes as plain data the form on which a company sets up its app, for the controller that
 * wraps `SETTINGS` in an `EditedSettings`. Sections and settings stand in a fixed order, and a
 * setting that can be changed names its field of the tenant properties, while a "fact" only tells
 * a text. What depends on the company, such as whether a row is shown, is a function of its
 * properties. Choices are functions as well, so the registry is asked for the possible rights when
 * they are needed and not when the module loads.
 */
import { inMegabytes } from "@/base/language/numbers";
import { t, type TextKey } from "@/base/language/texts";
import { AppSystemService } from "@/base/tenant/app-system.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import {
  type Choice,
  OPPOSITE_SWITCH,
  type SettingsSection,
  SWITCH,
} from "@/common/administration/setting";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { UPLOAD_TYPES } from "./upload-types";

/**
 * Leaves what follows `Beginning` in the text keys that start with it:
 * "appconfiguration.label.title" gives "title" for "appconfiguration.label.", and a key that
 * starts otherwise drops out as `never`. `Key` has to be a type parameter, though nobody passes
 * it, because a conditional type goes through a union one by one only for a bare parameter.
 */
type After<Beginning extends string, Key = TextKey> = Key extends `${Beginning}${infer Rest}`
  ? Rest
  : never;

/**
 * The intersection keeps the names that have both a label and a help text, so `named` can't build
 * a key that has no text. A setting whose two keys end differently, like the allowed file types,
 * has to write them out.
 */
type Named = After<"appconfiguration.helptext."> & After<"appconfiguration.label.">;

/** The texts of a setting. */
const named = <Name extends Named>(name: Name) =>
  ({
    label: `appconfiguration.label.${name}`,
    help: `appconfiguration.helptext.${name}`,
  }) as const;

/** Who may do something. */
const RIGHT = { control: "choice", choices: protections, none: [] } as const;
/**
 * In this module the name hides the global `URL` class. Spread it after `field`, as the two
 * addresses below do; a key written after the spread would replace the shared one.
 */
const URL = { control: "text", type: "url", none: "", most: 200, isRequired: true } as const;

/**
 * The values are seconds: 60 goes with one minute, 900 with fifteen and 3600 with an hour. Four
 * hours are `null` and not 14400, and `null` is also the `none` of the setting that offers this
 * list, so the two have to change together.
 */
const DURATIONS: Choice[] = [
  { value: 0, text: "mysettings.screen-lock.label.duration.immediately" },
  { value: 60, text: "mysettings.screen-lock.label.duration.after-1-minute" },
  { value: 900, text: "mysettings.screen-lock.label.duration.after-15-minute" },
  { value: 3600, text: "mysettings.screen-lock.label.duration.after-1-hour" },
  { value: null, text: "mysettings.screen-lock.label.duration.after-4-hours" },
];

/**
 * The values are those of `backupWithCodeEnabled` itself: true means the device code, false the
 * app password. Neither is simply "off", so they are offered as two named choices and not as a
 * switch.
 */
const UNLOCKS: Choice[] = [
  { value: true, text: "appconfiguration.label.unlock_screen_lock_with_device_code" },
  { value: false, text: "appconfiguration.label.unlock_screen_lock_with_app_password" },
];

/**
 * Asks whether the lock object is there, not what is in it. Switching the lock on stores `{
 * mandatoryEnabled: false, backupWithCodeEnabled: true }`, which counts as a lock although it
 * isn't mandatory; switching it off stores `undefined`, and the three indented settings that edit
 * its parts are hidden, as they have no object to belong to.
 */
const hasLock = ({ biometricLock }: TenantProperties) => Boolean(biometricLock);

/** What a company decides on its app. */
export const SETTINGS: SettingsSection<TenantProperties>[] = [
  {
    title: "appconfiguration.label.configuration_general",
    settings: [
      {
        ...named("title"),
        field: "title",
        control: "text",
        none: "",
        least: 2,
        most: 64,
        isRequired: true,
      },
      { ...named("webURL"), control: "fact", tell: ({ webURL = "" }) => webURL },
      { ...named("appInfosUrl"), field: "appInfosUrl", ...URL },
      { ...named("docURL"), field: "docURL", ...URL },
      {
        ...named("supportPhoneNumber"),
        field: "supportPhone",
        control: "text",
        type: "tel",
        none: "",
        most: 100,
      },
      {
        ...named("supportEmailAddress"),
        field: "supportEmail",
        control: "text",
        type: "email",
        none: "",
        most: 100,
      },
      { ...named("supportEmailEnabled"), field: "supportEmailDisabled", ...OPPOSITE_SWITCH },
    ],
  },
  {
    title: "appconfiguration.label.configuration_registration",
    settings: [
      {
        ...named("inviteNotRegisteredUsersProtection"),
        field: "inviteNotRegisteredUsersProtection",
        ...RIGHT,
      },
      {
        ...named("registrationWithEmailAllowed"),
        field: "registrationWithEmailAllowed",
        ...SWITCH,
      },
      { ...named("smsSelfRegistrationEnabled"), field: "smsSelfRegistrationEnabled", ...SWITCH },
      { ...named("smsInvitationEnabled"), field: "smsInvitationEnabled", ...SWITCH },
      {
        ...named("emailWhitelistRegex"),
        field: "emailWhitelistRegex",
        control: "text",
        type: "regexp",
        none: "",
        most: 200,
      },
    ],
  },
  {
    title: "appconfiguration.label.configuration_permission",
    settings: [
      { ...named("createGroupProtection"), field: "createGroupProtection", ...RIGHT },
      { ...named("createRapidGroupProtection"), field: "createRapidGroupProtection", ...RIGHT },
      {
        ...named("maxMembersInRapidGroup"),
        field: "maxMembersInRapidGroup",
        control: "number",
        none: null,
        least: 2,
        most: 999,
      },
      { ...named("userChangeNameProtection"), field: "userChangeNameProtection", ...RIGHT },
      { ...named("showUserDirectoryProtection"), field: "showUserDirectoryProtection", ...RIGHT },
      {
        ...named("editTaskTagsProtection"),
        field: "editTaskTagsProtection",
        ...RIGHT,
        // The right concerns the tags of tasks, so it goes with them. A missing `taskEnabled`
        // counts as off.
        isShown: ({ taskEnabled }) => Boolean(taskEnabled),
      },
    ],
  },
  {
    title: "appconfiguration.label.extended_permissions_superior_user",
    isPart: true,
    settings: [
      {
        ...named("deactivateUserSuperiorEnabled"),
        field: "deactivateUserSuperiorEnabled",
        ...SWITCH,
      },
      { ...named("deleteUserSuperiorEnabled"), field: "deleteUserSuperiorEnabled", ...SWITCH },
      {
        ...named("editUserProfileSuperiorEnabled"),
        field: "editUserProfileSuperiorEnabled",
        ...SWITCH,
      },
      {
        ...named("createChannelSuperiorEnabled"),
        field: "createChannelSuperiorEnabled",
        ...SWITCH,
      },
      {
        ...named("editTaskContainersSuperiorEnabled"),
        field: "editTaskContainersSuperiorEnabled",
        ...SWITCH,
      },
      {
        ...named("createFormTemplateSuperiorEnabled"),
        field: "createFormTemplateSuperiorEnabled",
        ...SWITCH,
      },
      {
        ...named("createCampaignTemplateSuperiorEnabled"),
        field: "createCampaignTemplateSuperiorEnabled",
        ...SWITCH,
      },
      {
        ...named("createSurveyTemplateSuperiorEnabled"),
        field: "createSurveyTemplateSuperiorEnabled",
        ...SWITCH,
      },
      {
        ...named("createCalendarSuperiorEnabled"),
        field: "createCalendarSuperiorEnabled",
        ...SWITCH,
      },
    ],
  },
  {
    title: "appconfiguration.label.reporting_and_blocking_users",
    isPart: true,
    settings: [
      { ...named("reportUserEnabled"), field: "reportUserEnabled", ...SWITCH },
      { ...named("blockingUserEnabled"), field: "blockingUserEnabled", ...SWITCH },
    ],
  },
  {
    title: "appconfiguration.label.security",
    settings: [
      {
        ...named("strongerPasswordPolicyEnabled"),
        field: "strongerPasswordPolicyEnabled",
        ...SWITCH,
      },
      {
        ...named("enable_screen_lock_by_default"),
        field: "biometricLock",
        control: "switch",
        none: undefined,
        on: { mandatoryEnabled: false, backupWithCodeEnabled: true },
        off: undefined,
      },
      {
        ...named("enable_screen_lock_by_default_mandatory"),
        field: "biometricLock",
        part: "mandatoryEnabled",
        ...SWITCH,
        isIndented: true,
        isShown: hasLock,
      },
      {
        ...named("enable_screen_lock_at_least_after"),
        field: "biometricLock",
        part: "mandatoryAfter",
        control: "choice",
        none: null,
        // These are the same whatever is chosen, so the function ignores its argument, unlike
        // `protections`.
        choices: () => DURATIONS,
        isIndented: true,
        isShown: hasLock,
      },
      {
        ...named("unlock_screen_lock_with"),
        field: "biometricLock",
        part: "backupWithCodeEnabled",
        control: "choice",
        none: true,
        // True, the device code, is the `none` of this setting and also what the switch above
        // stores with a new lock. Keep the two alike, or the first choice would depend on how the
        // lock came about.
        choices: () => UNLOCKS,
        isIndented: true,
        isShown: hasLock,
      },
      { ...named("hideArticleUserReadDetails"), field: "hideArticleUserReadDetails", ...SWITCH },
      { ...named("userSearchable"), field: "userNotSearchable", ...OPPOSITE_SWITCH },
      {
        label: "appconfiguration.label.allowedFileTypesForUpload.part1",
        help: "appconfiguration.helptext.allowedFileTypesForUpload",
        field: "supportedDocumentUploadTypes",
        control: "switch",
        none: undefined,
        on: UPLOAD_TYPES.map(({ value }) => value),
        off: undefined,
      },
      {
        label: "appconfiguration.label.allowedFileTypesForUpload.part2",
        field: "supportedDocumentUploadTypes",
        control: "several",
        none: undefined,
        options: UPLOAD_TYPES,
        isIndented: true,
        // The switch above stores either all the types or `undefined`, and this list appears with
        // the first. An empty array is truthy in JavaScript, so a company with an empty list would
        // still see the choice.
        isShown: ({ supportedDocumentUploadTypes }) => Boolean(supportedDocumentUploadTypes),
      },
    ],
  },
  {
    title: "appconfiguration.label.additional_settings",
    settings: [
      { ...named("profileAsIdCardEnabled"), field: "profileAsIdCardEnabled", ...SWITCH },
      { ...named("addressUserFormally"), field: "addressUserFormally", ...SWITCH },
      {
        ...named("myDocumentsLeftSideMenuDisabled"),
        field: "myDocumentsLeftSideMenuDisabled",
        ...SWITCH,
      },
      { ...named("appRateEnabled"), field: "appRateEnabled", ...SWITCH },
      { ...named("dailyReportAppEnabled"), field: "dailyReportAppEnabled", ...SWITCH },
      {
        ...named("dailyReportUserEnabled"),
        field: "dailyReportUserEnabled",
        ...SWITCH,
        isIndented: true,
        // Belongs to the setting above it and is hidden while that one is off or missing. Hiding
        // it here does not change what is stored in `dailyReportUserEnabled`.
        isShown: ({ dailyReportAppEnabled }) => Boolean(dailyReportAppEnabled),
      },
      {
        ...named("tenantSwitchEnabled"),
        field: "tenantSwitchEnabled",
        ...SWITCH,
        // Depends on the configuration of the app and not on the company. `publicAreaEnabled`
        // below asks for the opposite, so one of the two is shown and never both.
        isShown: () => BASE_CONFIG.features.tenantKeyRequired,
      },
      {
        ...named("maxDocumentUploadSizeInMb"),
        control: "fact",
        // `Number` turns a missing value into NaN, and NaN, 0 and null all fall through to 50. A
        // stored "25" or 25 gives 25.
        tell: ({ maxDocumentUploadSizeInMb }) =>
          inMegabytes(Number(maxDocumentUploadSizeInMb) || 50),
      },
      {
        ...named("publicAreaEnabled"),
        control: "fact",
        // Comes from the configuration of the app, which the company can't change here, hence a
        // fact and not a switch. The text is looked up at each call, not once when the module
        // loads.
        tell: () =>
          t(BASE_CONFIG.switches.enablePublicArea ? "common.label.yes" : "common.label.no"),
        // The counterpart of the condition on `tenantSwitchEnabled`.
        isShown: () => !BASE_CONFIG.features.tenantKeyRequired,
      },
    ],
  },
];

/** What is stored may be a choice that is offered for profile fields only. */
function protections(chosen: unknown): Choice[] {
  // Has to stay inside the function: `SETTINGS` is built while the module loads, and this puts off
  // the lookup until the choices are asked for.
  const system = inject(AppSystemService);
  // `String` lets a list of one and a plain string compare alike: `["ADMIN_AND_SELF"]` becomes
  // "ADMIN_AND_SELF". A list of two would be joined with a comma and not match, and nothing chosen
  // becomes "undefined" or an empty text, which leads to the usual options.
  const isOther = String(chosen) === "ADMIN_AND_SELF";
  const options = isOther
    ? system.getPossibleProtectionValuesForUserProfile()
    : system.getPossibleProtectionValues();
  // A right is held as a list, so "ADMIN_AND_SELF" is offered as `["ADMIN_AND_SELF"]`. An option
  // without a value becomes the empty list, which is the `none` of `RIGHT`. The lists are new at
  // each call, so they can match a stored one by content but not by identity.
  return options.map(({ value, description }) => ({
    value: value ? [value] : [],
    text: description,
  }));
}
