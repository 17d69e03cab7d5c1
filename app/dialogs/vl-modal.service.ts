import type { FileWish } from "@/common/files/choose-files";
import type { ImageCropParameters } from "@/common/images/image-crop.controller";
import type { InviteeSignUpParameters } from "@/common/registration/invitee-signup-instructions.controller";
import type { InviteesSignUpParameters } from "@/common/registration/invitees-signup-instructions.controller";
import type { CodeOfInvitee } from "@/common/registration/sign-up-guide";
import type { ShowUsersParameters } from "@/common/statistic-user-dialog/statistic-user-dialog.controller";
import type { UserWrapper } from "@/common/users/user-wrapper";
import type { ColorSchemeChooserParameters } from "@/components/color-scheme-chooser/color-scheme-chooser-dialog.controller";
import type { EditProfileParameters } from "@/components/editprofile/editprofile.controller";
import type { ForgotpasswordParameters } from "@/components/forgotpassword/forgotpassword-start.controller";
import type { ChooseLanguageParameters } from "@/components/mysettings/chooselanguage/chooselanguage.controller";
import type { FinishProfileParameters } from "@/components/register/register-finish-profile/register-finish-profile.controller";
import type { RegisterParameters } from "@/components/register/registerstart.controller";
import type { ChooseElementParameters } from "@/ui/choose-element/choose-element.controller";
import type {
  CustomTimeRange,
  CustomTimeRangeParameters,
} from "@/ui/custom-time-range/custom-time-range.controller";
import { fromBottom, fromRight, preloadDialog } from "@/ui/modal/catalogue-entry";
import type { IframeParameters } from "@/ui/modal/iframe.controller";
import type { MultiSelectParameters, SelectOption } from "@/ui/multiselect/multiselect.controller";

/**
 * Every dialog of the app, by name. An entry names the view, below `app/`, the side from which the
 * dialog enters and its size; the view exists as soon as its file does. Who builds a dialog says here
 * what it takes and gives: `fromBottom<Parameters, Result>(…)`.
 */
export class VlModalService {
  // Sign-in, registration and tenant

  showSignin = fromBottom("components/signin/signin.modal", {
    narrow: true,
    dontCloseOnAutomaticSignOut: true,
  });
  showSwitchDialog = fromBottom("components/switch/switch.modal", { narrow: true });
  showRequestCode = fromBottom("components/register/request-code/request-code.modal", {
    narrow: true,
  });
  showRegister = fromBottom<RegisterParameters, "cancel">(
    "components/register/registerstartemail.modal",
    { narrow: true },
  );
  showRegisterFinishProfile = fromBottom<FinishProfileParameters>(
    "components/register/register-finish-profile/register-finish-profile.modal",
  );
  showRegisterFinishPassword = fromBottom<{ registrationId: string }>(
    "components/register/register-finish-password/register-finish-password.modal",
  );
  showForgotpassword = fromBottom<ForgotpasswordParameters, "cancel">(
    "components/forgotpassword/forgotpassword-start-password-request.modal",
    { narrow: true },
  );
  showForgotpasswordFinish = fromBottom<{ confirmationId: string }>(
    "components/forgotpassword/forgotpassword-finish-set-new-password.modal",
    { narrow: true },
  );
  showScreenLock = fromBottom<object, "cancel">(
    "components/mysettings/screen-lock/screen-lock.modal",
  );
  showSwitchTenantDialog = fromRight<object>("components/home/switch_tenant/switch-tenant.modal", {
    narrow: true,
  });
  showInviteeEditDetails = fromBottom<object, CodeOfInvitee>(
    "common/registration/invitee-edit-details.modal",
  );
  showInviteeSignUpInstructions = fromBottom<InviteeSignUpParameters, UserWrapper>(
    "common/registration/invitee-signup-instructions.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showInviteesSignUpInstructions = fromBottom<InviteesSignUpParameters>(
    "common/registration/invitees-signup-instructions.modal",
  );

  // Users, groups and chat

  showUserProfile = fromRight<{ userId: string }, UserWrapper>(
    "components/userprofile/userprofile.modal",
    { narrow: true },
  );
  showEditProfile = fromBottom<EditProfileParameters>("components/editprofile/editprofile.modal");
  showAddUsersAndUserGroupsFromBottom = fromBottom(
    "components/add-users-and-user-groups/add-users-and-user-groups.modal",
    { narrow: "unless set" },
  );
  showAddUsersAndUserGroupsFromRight = fromRight(
    "components/add-users-and-user-groups/add-users-and-user-groups.modal",
    { narrow: "unless set" },
  );
  showUsers = fromBottom<ShowUsersParameters>(
    "common/statistic-user-dialog/statistic-user-dialog.modal",
    {
      narrow: true,
    },
  );
  showCreateGroup = fromBottom("components/create-group/create-group.modal");
  showChooseGroups = fromBottom("components/group/choose-groups/choose-groups.modal", {
    narrow: true,
  });
  showGroupSettings = fromBottom("components/group/settings/settings.modal");
  showConvertChatIntoGroup = fromBottom(
    "components/group/convert-chat-into-group/convert-chat-into-group.modal",
  );
  showGroupNotificationSettings = fromRight(
    "components/group/settings/notification/notificationsettings.modal",
  );
  showEditMessage = fromRight("components/group/messages/edit-message.modal");
  showImportantMessageDialog = fromRight(
    "components/group/messages/important-message/important-message.modal",
  );

  // Events, calendars, maps and tasks

  showEventDetails = fromRight("components/group/event/show/event-show.modal");
  showVoteEvent = fromRight("components/group/event/voteandfinalize/vote-and-finalize.modal");
  showEditEventPoll = fromBottom("components/group/event/edit/edit-poll.modal");
  showEditEventFinalized = fromBottom("components/group/event/edit/edit-finalized.modal");
  showEventParticipants = fromRight("components/group/event/participation/participation.modal");
  showEventSetParticipation = fromRight(
    "components/group/event/setparticipation/setparticipation.modal",
  );
  showEventDescription = fromRight("components/group/event/adddescription/event-description.modal");
  showEventOptions = fromRight("components/group/event/options/event-options.modal");
  showAddLocation = fromBottom("common/map/addlocation/addlocation.modal");
  showAddOrEditCalendar = fromBottom(
    "components/calendar/add-or-edit-calendar/add-or-edit-calendar.modal",
  );
  showAddOrEditCalendarEvent = fromBottom(
    "components/calendar/add-or-edit-calendar-event/add-or-edit-calendar-event.modal",
  );
  showEditRecurringSettings = fromBottom(
    "components/calendar/edit-recurring-settings/edit-recurring-settings.modal",
    { narrow: true },
  );
  showSubscribeToEvents = fromBottom(
    "components/calendar/subscribe-to-events/subscribe-to-events.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showChooseCalendar = fromBottom("common/calendar/choosecalendar/choose-calendar.modal");
  showAddOrEditMap = fromBottom("components/map/add-or-edit-map/add-or-edit-map.modal");
  showAddOrEditLocation = fromBottom(
    "components/map/add-or-edit-location/add-or-edit-location.modal",
  );
  showEditTask = fromBottom("components/tasks/edit-task/edit-task.modal");

  // Channels, documents and forms

  showEditChannel = fromBottom("components/content/channel/editchannel.modal");
  showChooseChannel = fromBottom("components/content/choose_channel/choose-channel.modal", {
    narrow: true,
  });
  showChannelArticle = fromRight("components/content/show/show-channel-article.modal");
  showEditChannelArticle = fromRight("components/content/edit/edit-channel-article.modal");
  showEditSimplePost = fromRight("components/content/edit/edit-simple-post.modal");
  showReorderChannelArticles = fromRight(
    "components/content/reorder_articles/reorderarticles.modal",
  );
  showEditComment = fromRight("components/content/comment/edit-comment.modal");
  showEditRichText = fromRight("common/edit-rich-text/edit-rich-text.modal");
  showBrowserUploadDialog = fromRight<FileWish, File[]>(
    "common/files/browser-upload-dialog/browser-upload.modal",
    { narrow: true },
  );
  showDocumentUploadDetails = fromBottom(
    "common/documents/document-upload-details/document-upload-details.modal",
  );
  showAddOrEditDocumentDispatchMapping = fromBottom(
    "components/document-dispatch/add-or-edit-dispatch-mapping/add-or-edit-dispatch-mapping.modal",
  );
  showFormInstanceAnswerInput = fromRight(
    "components/form/show-answer-dialog/instance-answer.modal",
  );
  showFormAnswerDetails = fromRight("components/form/show-details/form-answer-details.modal");
  showCampaignAnswerDetails = fromRight(
    "components/form/show-details/campaign-answer-details.modal",
  );
  showSurveyAnswerDetails = fromRight("components/form/show-details/survey-answer-details.modal");
  showEditTitleAndDescription = fromRight(
    "common/edit-title-and-description/edit-title-and-description.modal",
  );
  showFormTemplateSettingsNotAppAdmin = fromBottom(
    "components/appadminrealm/form-templates/form-template-settings-not-app-admin/form-template-settings-not-app-admin.modal",
  );

  // Home, settings, notifications and public area

  showMySpace = fromBottom("components/my-space/my-space.modal", {
    cssClass: "vl-my-space-modal",
    hideBackdrop: true,
  });
  showMySettings = fromBottom("components/mysettings/mysettings.modal", { narrow: true });
  showMySettingsNotificationSettings = fromRight(
    "components/mysettings/mysettings-notification-settings.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showMySettingsGroupNotificationSettings = fromRight(
    "components/mysettings/mysettings-group-notification-settings.modal",
  );
  showConfigureNotificationSchedule = fromRight(
    "components/configure-notification-schedule/configure-notification-schedule.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showNotificationScheduleEditDay = fromRight(
    "components/configure-notification-schedule/notification-schedule-edit-day/notification-schedule-edit-day.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showAppearanceSettings = fromBottom(
    "components/dashboard/dashboard-settings/dashboard-settings.modal",
    { narrow: true },
  );
  showInfoAndHelp = fromBottom("components/infoandhelp/info_and_help.modal", { narrow: true });
  showContactInternalAppSupport = fromBottom(
    "components/contact-app-support/contact-app-support.modal",
    { narrow: true },
  );
  showAppInstallation = fromRight("components/app-installation/app-installation.modal");
  showFullTextSearch = fromBottom("components/full-text-search/full-text-search.modal");
  showMessages = fromBottom("components/full-text-search/show-messages/show-messages.modal");
  showWalkthrough = fromRight("components/intro/intro.modal");
  showSendInquiry = fromBottom("components/send-inquiry/send-inquiry.modal", { narrow: true });
  showGreatPhotoOfOrganisationModal = fromBottom(
    "components/send-photo-of-organisation/send-photo-of-organisation.modal",
    { narrow: true },
  );
  showChooseLanguage = fromRight<ChooseLanguageParameters>(
    "components/mysettings/chooselanguage/chooselanguage.modal",
    { narrow: true },
  );
  showAccessibilitySettings = fromRight(
    "components/mysettings/accessibility-settings/accessibility-settings.modal",
    { narrow: true },
  );

  // Administration

  showAddOrEditLink = fromBottom("components/appadminrealm/links/edit-link/edit-link.modal");
  showAddOrEditUserProfileCustomField = fromBottom(
    "components/appadminrealm/userprofilefields/add-or-edit-user-profile-custom-field/add-or-edit-user-profile-custom-field.modal",
  );
  showAddOrEditMultiSelectAttribute = fromBottom(
    "components/appadminrealm/userprofilefields/add-or-edit-multi-select-attribute/add-or-edit-multi-select-attribute.modal",
  );
  showAddOrEditUserGroup = fromBottom(
    "components/appadminrealm/users/user-groups/add-or-edit-user-group/add-or-edit-user-group.modal",
  );
  showUsagesOfUserGroup = fromBottom(
    "components/appadminrealm/users/user-groups/show-usages-of-user-group/show-usages-of-user-group.modal",
  );
  showAddOrEditTaskContainer = fromBottom(
    "components/appadminrealm/task-containers/add-or-edit-task-container/add-or-edit-task-container.modal",
  );
  showAddOrEditDocumentDispatchDefinition = fromBottom(
    "components/appadminrealm/document-dispatch/add-or-edit-document-dispatch-definition/add-or-edit-document-dispatch-definition.modal",
  );
  showAddOrEditFormTemplate = fromBottom(
    "components/appadminrealm/form-templates/add-or-edit-form-template/add-or-edit-form-template.modal",
  );
  showFormTemplateSettings = fromBottom(
    "components/appadminrealm/form-templates/form-template-settings/form-template-settings.modal",
  );

  // Shared tools

  showMultiSelect = fromRight<MultiSelectParameters, SelectOption[]>(
    "ui/multiselect/multiselect.modal",
    { narrow: ({ selectOptions }) => selectOptions.length < 8 },
  );
  showChooseElement = fromBottom<ChooseElementParameters, string>(
    "ui/choose-element/choose-element.modal",
    { narrow: true },
  );
  showIframe = fromBottom<IframeParameters>("ui/modal/iframe.modal");
  showImageCrop = fromBottom<ImageCropParameters, Blob>("common/images/image-crop.modal", {
    narrow: true,
  });
  showChooseCustomTimeRange = fromRight<CustomTimeRangeParameters, CustomTimeRange>(
    "ui/custom-time-range/custom-time-range.modal",
    { narrow: true },
  );
  showColorSchemeChooser = fromBottom<ColorSchemeChooserParameters, string>(
    "components/color-scheme-chooser/color-scheme-chooser-dialog.modal",
    { narrow: true },
  );

  // Dialogs that must open without delay

  preloadEditFinalizedEvent = () =>
    preloadDialog("components/group/event/edit/edit-finalized.modal");
  preloadEditPollEvent = () => preloadDialog("components/group/event/edit/edit-poll.modal");
  preloadVoteEvent = () =>
    preloadDialog("components/group/event/voteandfinalize/vote-and-finalize.modal");
  preloadEventParticipants = () =>
    preloadDialog("components/group/event/participation/participation.modal");
  preloadUserProfile = () => preloadDialog("components/userprofile/userprofile.modal");
}
