import type { LanguageContainer } from "@/base/language/vl-language.service";
import type { DerivedColors } from "./derived-colors";

type Id = string;

/** Who may do something: at most one entry; without any, everybody may. */
export type Protection = ("ADMIN" | "SUPERIOR" | "ADMIN_AND_SELF")[];

export interface LoginLabels {
  defaultLoginLabel: string;
  outboundLoginLabel: string;
}

/** One value that a profile field offers to choose. */
export interface MultiSelectAttribute {
  multiSelectAttributeId: Id;
  names: LanguageContainer;
  position: number;
  imageUrls?: LanguageContainer;
  readProtection?: Protection;
  writeProtection?: Protection;
  outboundAuthenticationMapping?: string;
  /** Who gets this value becomes a superior. */
  executeFunctionSetRoleSuperior?: boolean;
  /** Who chooses this value is listed in the directory. */
  executeFunctionEnableFlagCanBeFoundByAllUsers?: boolean;
}

/** One field of the user profile, as the company defines it. */
export interface CustomFieldConfig {
  customFieldId: Id;
  names: LanguageContainer;
  position: number;
  type:
    | "text"
    | "number"
    | "date"
    | "multi-select"
    | "email"
    | "tel"
    | "url"
    | "qr-code"
    | "longitude-latitude";
  enabled: boolean;
  mandatory: boolean;
  unique?: boolean;
  refId?: boolean; // reference id of the users
  multiFactorAuth?: boolean; // asked as second factor at registration
  readProtection?: Protection;
  writeProtection?: Protection;
  visibility?: Record<Id, string[]>; // shown only when these fields hold one of the values
  multiSelectAttributes?: MultiSelectAttribute[];
  notification?: { show: boolean; effect: string; text: LanguageContainer };
  emoji?: string;
  outboundAuthenticationMapping?: string;
}

/** A value before its field is saved. Until then a new one has an id of the app. */
export interface EditedAttribute extends Omit<MultiSelectAttribute, "multiSelectAttributeId"> {
  multiSelectAttributeId?: Id;
  tempIdUntilEntityWasSaved?: string;
}

/** A profile field while somebody designs it. The back end gives a new one its id. */
export interface EditedProfileField extends Omit<
  CustomFieldConfig,
  "customFieldId" | "position" | "multiSelectAttributes"
> {
  customFieldId?: Id;
  multiSelectAttributes?: EditedAttribute[];
}

/**
 * The configuration of one company's app. Only the two keys are always there; a missing flag is
 * false. The record is shared by everybody who reads it and replaced, never changed.
 */
export interface TenantProperties extends DerivedColors {
  appKey: string;
  tenantKey: string;
  tenantName?: string; // the Company-ID that people type
  title?: string;
  iconURL?: string;
  webURL?: string;
  appInfosUrl?: string;
  docURL?: string;
  supportEmail?: string;
  supportEmailDisabled?: boolean;
  supportPhone?: string;
  suspendedEnabled?: boolean;
  appReviewEnabled?: boolean;
  // modules
  groupEnabled?: boolean;
  rapidGroupEnabled?: boolean; // chats
  taskEnabled?: boolean;
  calendarEnabled?: boolean;
  mapEnabled?: boolean;
  formEnabled?: boolean;
  campaignEnabled?: boolean;
  surveyEnabled?: boolean;
  userDirectoryEnabled?: boolean;
  documentDispatchEnabled?: boolean;
  languageTranslationEnabled?: boolean;
  aiEnabled?: boolean;
  // language
  addressUserFormally?: boolean;
  languageTranslations?: string[];
  // registration and sign-in
  registrationWithEmailAllowed?: boolean;
  emailWhitelistRegex?: string;
  smsSelfRegistrationEnabled?: boolean;
  smsInvitationEnabled?: boolean;
  explicitConfirmationOfLegalDocuments?: boolean;
  hideDefaultPrivacy?: boolean;
  strongerPasswordPolicyEnabled?: boolean;
  simpleAvatarImageEnabled?: boolean;
  userNotSearchable?: boolean;
  outboundAuthenticationLoginEnabled?: boolean;
  appLoginEnabled?: boolean;
  outboundAuthenticationUrlAuthorize?: string; // holds {redirect_uri}, {state}, {nonce}
  outboundAuthenticationUrlLogout?: string; // holds {post_logout_redirect_uri}
  outboundAuthenticationCloud?: "global" | "german";
  outboundAuthenticationTenantId?: string;
  outboundAuthenticationClientId?: string;
  outboundAuthenticationMappingAdmin?: string;
  outboundAuthenticationMappingSuperior?: string; // groups, separated by commas
  outboundAuthenticationLanguages?: Record<string, LoginLabels>;
  gatewayEnabled?: boolean;
  gatewayUsername?: string;
  // rights
  createGroupProtection?: Protection;
  createRapidGroupProtection?: Protection;
  showUserDirectoryProtection?: Protection;
  inviteNotRegisteredUsersProtection?: Protection;
  editTaskTagsProtection?: Protection;
  userChangeNameProtection?: Protection;
  createChannelSuperiorEnabled?: boolean;
  createCalendarSuperiorEnabled?: boolean;
  createFormTemplateSuperiorEnabled?: boolean;
  createCampaignTemplateSuperiorEnabled?: boolean;
  createSurveyTemplateSuperiorEnabled?: boolean;
  editTaskContainersSuperiorEnabled?: boolean;
  editUserProfileSuperiorEnabled?: boolean;
  deactivateUserSuperiorEnabled?: boolean;
  deleteUserSuperiorEnabled?: boolean;
  reportUserEnabled?: boolean;
  blockingUserEnabled?: boolean;
  hideArticleUserReadDetails?: boolean;
  profileAsIdCardEnabled?: boolean;
  tenantSwitchEnabled?: boolean;
  // limits
  maxDocumentUploadSizeInMb?: number; // a text counts as 50
  maxMembersInRapidGroup?: number | null;
  maxCustomFields?: number;
  supportedDocumentUploadTypes?: string[]; // MIME types; missing: every type
  maxUser?: number; // accounts that the company may have
  // start page and notifications
  dashboardArticleDesktopCount?: number;
  dashboardArticleMobileCount?: number;
  sliderDisabled?: boolean;
  calendarDashboardDisabled?: boolean;
  myDocumentsLeftSideMenuDisabled?: boolean;
  appRateEnabled?: boolean;
  dailyReportAppEnabled?: boolean;
  dailyReportUserEnabled?: boolean;
  // screen lock of devices; missing: off unless the user wants it
  biometricLock?: {
    mandatoryEnabled?: boolean;
    backupWithCodeEnabled?: boolean;
    mandatoryAfter?: number | null; // seconds
  };
  // device versions
  requiredMinimalVersion?: string;
  requiredStoreType?: "PUBLIC_STORE" | "PRIVATE_STORE" | string;
  iosStoreURL?: string;
  androidStoreURL?: string;
  // design; colours as "#" and six hex digits
  primaryColor?: string;
  secondaryColor?: string; // always send these two
  primaryColorLight?: string;
  secondaryColorLight?: string;
  topBarBackgroundColor?: string;
  topBarButtonPrimaryColor?: string;
  topBarButtonSecondaryColor?: string;
  topBarColor?: string; // older name
  topBarThemeColorEnabled?: boolean;
  noticeColor?: string;
  warningColor?: string;
  externalLinkColor?: string;
  colorScheme?: "" | "1" | "2" | "3" | "4" | "5";
  backgroundColorScheme?: (string | null)[]; // up to seven; the scheme fills the gaps
  backgroundColorSchemeLight?: (string | null)[];
  themeDesktop?: "" | "LIGHT" | "DARK"; // empty: as the system of the device
  themeMobile?: "" | "LIGHT" | "DARK";
  frontendProperties?: {
    defaultFont?: string;
    headingFont?: string;
    headingFontVariant?: string;
    lastSavedAppVersion?: string;
  };
  tenantConfigProfileFieldResponseList?: CustomFieldConfig[];
}
