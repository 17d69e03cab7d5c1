/*
 * Gives callers one typed entry for each dialog, so that they need not know where its view lies or
 * how it is laid out. The entries are fields, made by `fromBottom` and `fromRight` when the
 * service is constructed, and none of them refers to another. The controllers are imported as
 * types only: they let the type checker compare what callers hand over and get back, but leave no
 * import at run time. Some views serve two entries that differ in side, size or address. The two
 * functions at the end open nothing; they hand the path of a view to `preloadDialog`.
 */
import type { ColorSchemeChooserDialogController } from "@/common/color-scheme/color-scheme-chooser-dialog.controller";
import type { EditCommentController } from "@/common/comments/edit-comment.controller";
import type { DocumentUploadDetailsController } from "@/common/documents/document-upload-details/document-upload-details.controller";
import type { EditRichTextController } from "@/common/edit-rich-text/edit-rich-text.controller";
import type { EditTitleAndDescriptionController } from "@/common/edit-title-and-description/edit-title-and-description.controller";
import type { BrowserUploadController } from "@/common/files/browser-upload-dialog/browser-upload.controller";
import type { ImageCropController } from "@/common/images/image-crop.controller";
import type { EditRecurringSettingsController } from "@/common/recurrence/edit-recurring-settings.controller";
import type { InviteeEditDetailsController } from "@/common/registration/invitee-edit-details.controller";
import type { InviteeSignUpInstructionsController } from "@/common/registration/invitee-sign-up-instructions.controller";
import type { InviteesSignUpInstructionsController } from "@/common/registration/invitees-sign-up-instructions.controller";
import type { TextPropertiesController } from "@/common/rich-text-editor/properties/text-properties.controller";
import type { ReadStatisticsController } from "@/common/statistic-user-dialog/read-statistics.controller";
import type { StatisticUserDialogController } from "@/common/statistic-user-dialog/statistic-user-dialog.controller";
import type { AddUsersAndUserGroupsController } from "@/components/add-users-and-user-groups/add-users-and-user-groups.controller";
import type { AppInstallationController } from "@/components/app-installation/app-installation.controller";
import type { AddOrEditDocumentDispatchDefinitionController } from "@/components/appadminrealm/document-dispatch/add-or-edit-document-dispatch-definition/add-or-edit-document-dispatch-definition.controller";
import type { AddOrEditFormTemplateController } from "@/components/appadminrealm/form-templates/add-or-edit-form-template/add-or-edit-form-template.controller";
import type { FormTemplateSettingsNotAppAdminController } from "@/components/appadminrealm/form-templates/form-template-settings-not-app-admin/form-template-settings-not-app-admin.controller";
import type { FormTemplateSettingsController } from "@/components/appadminrealm/form-templates/form-template-settings/form-template-settings.controller";
import type { AddOrEditLinkController } from "@/components/appadminrealm/links/add-or-edit-link/add-or-edit-link.controller";
import type { AddOrEditMultiSelectAttributeController } from "@/components/appadminrealm/userprofilefields/add-or-edit-multi-select-attribute/add-or-edit-multi-select-attribute.controller";
import type { AddOrEditUserProfileCustomFieldController } from "@/components/appadminrealm/userprofilefields/add-or-edit-user-profile-custom-field/add-or-edit-user-profile-custom-field.controller";
import type { AddOrEditUserGroupController } from "@/components/appadminrealm/users/user-groups/add-or-edit-user-group/add-or-edit-user-group.controller";
import type { UsagesOfUserGroupController } from "@/components/appadminrealm/users/user-groups/usages-of-user-group/usages-of-user-group.controller";
import type { AddOrEditCalendarEventController } from "@/components/calendar/entry/add-or-edit-calendar-event.controller";
import type { AddOrEditCalendarController } from "@/components/calendar/settings/add-or-edit-calendar.controller";
import type { SubscribeToEventsController } from "@/components/calendar/subscribe/subscribe-to-events.controller";
import type { ConfigureNotificationScheduleController } from "@/components/configure-notification-schedule/configure-notification-schedule.controller";
import type { NotificationScheduleEditDayController } from "@/components/configure-notification-schedule/notification-schedule-edit-day/notification-schedule-edit-day.controller";
import type { ContactAppSupportController } from "@/components/contact-app-support/contact-app-support.controller";
import type { EditChannelController } from "@/components/content/channel/edit-channel.controller";
import type { ChooseChannelController } from "@/components/content/choose-channel/choose-channel.controller";
import type { EditChannelArticleController } from "@/components/content/edit/edit-channel-article.controller";
import type { ReorderArticlesController } from "@/components/content/reorder-articles/reorder-articles.controller";
import type { ShowChannelArticleController } from "@/components/content/show/show-channel-article.controller";
import type { CreateGroupController } from "@/components/create-group/create-group.controller";
import type { AppearanceSettingsController } from "@/components/dashboard/appearance-settings/appearance-settings.controller";
import type { AddOrEditDispatchMappingController } from "@/components/document-dispatch/add-or-edit-dispatch-mapping/add-or-edit-dispatch-mapping.controller";
import type { EditProfileController } from "@/components/editprofile/editprofile.controller";
import type { ForgotpasswordFinishController } from "@/components/forgotpassword/forgotpassword-finish.controller";
import type { ForgotpasswordStartController } from "@/components/forgotpassword/forgotpassword-start.controller";
import type { InstanceAnswerController } from "@/components/form/show-answer-dialog/instance-answer.controller";
import type { FormAnswerDetailsController } from "@/components/form/show-details/form-answer-details.controller";
import type { SendingDetailsController } from "@/components/form/show-details/sending-details.controller";
import type { SurveyAnswerDetailsController } from "@/components/form/show-details/survey-answer-details.controller";
import type { FullTextSearchController } from "@/components/full-text-search/full-text-search.controller";
import type { ChooseGroupsController } from "@/components/group/choose-groups/choose-groups.controller";
import type { ConvertChatIntoGroupController } from "@/components/group/convert-chat-into-group/convert-chat-into-group.controller";
import type { EventDescriptionController } from "@/components/group/event/adddescription/event-description.controller";
import type { EventSetParticipationController } from "@/components/group/event/answer/set-participation.controller";
import type { EditEventController } from "@/components/group/event/edit/edit-event.controller";
import type { EventOptionsController } from "@/components/group/event/edit/event-options.controller";
import type { EventParticipationController } from "@/components/group/event/participants/participation.controller";
import type { EventShowController } from "@/components/group/event/show/event-show.controller";
import type { EventVoteAndFinalizeController } from "@/components/group/event/vote/vote-and-finalize.controller";
import type { EditMessageController } from "@/components/group/messages/edit-message.controller";
import type { ImportantMessageController } from "@/components/group/messages/important-message/important-message.controller";
import type { ShowMessagesController } from "@/components/group/messages/show-messages/show-messages.controller";
import type { GroupNotificationSettingsController } from "@/components/group/settings/notification/group-notification-settings.controller";
import type { SettingsController } from "@/components/group/settings/settings.controller";
import type { SwitchTenantController } from "@/components/home/switch-tenant/switch-tenant.controller";
import type { InfoAndHelpController } from "@/components/infoandhelp/info-and-help.controller";
import type { AddLocationController } from "@/components/map/add-location/add-location.controller";
import type { AddOrEditLocationController } from "@/components/map/add-or-edit-location/add-or-edit-location.controller";
import type { AddOrEditMapController } from "@/components/map/add-or-edit-map/add-or-edit-map.controller";
import type { MySpaceController } from "@/components/my-space/my-space.controller";
import type { AccessibilitySettingsController } from "@/components/mysettings/accessibility-settings/accessibility-settings.controller";
import type { ChooseLanguageController } from "@/components/mysettings/chooselanguage/chooselanguage.controller";
import type { DevDebugScreenController } from "@/components/mysettings/devdebug/devdebug-screen.controller";
import type { MySettingsNotificationSettingsController } from "@/components/mysettings/mysettings-notification-settings.controller";
import type { MySettingsController } from "@/components/mysettings/mysettings.controller";
import type { ScreenLockController } from "@/components/mysettings/screen-lock/screen-lock.controller";
import type { RegisterFinishPasswordController } from "@/components/register/register-finish-password/register-finish-password.controller";
import type { RegisterFinishProfileController } from "@/components/register/register-finish-profile/register-finish-profile.controller";
import type { RegisterstartController } from "@/components/register/registerstart.controller";
import type { RequestCodeController } from "@/components/register/request-code/request-code.controller";
import type { SignInController } from "@/components/signin/signin.controller";
import type { SwitchController } from "@/components/switch/switch.controller";
import type { AddOrEditTaskContainerController } from "@/components/tasks/add-or-edit-task-container/add-or-edit-task-container.controller";
import type { EditTaskController } from "@/components/tasks/edit-task/edit-task.controller";
import type { UserProfileController } from "@/components/userprofile/userprofile.controller";
import type { ChooseElementController } from "@/ui/choose-element/choose-element.controller";
import type { ChooseCustomTimeRangeController } from "@/ui/custom-time-range/choose-custom-time-range.controller";
import type { EditLinkController } from "@/ui/links/edit-link.controller";
import { fromBottom, fromRight, preloadDialog } from "@/ui/modal/catalogue-entry";
import type { IframeController } from "@/ui/modal/iframe.controller";
import type { MultiSelectController } from "@/ui/multiselect/multiselect.controller";

/**
 * Every dialog of the app, by name. An entry names the view, below `app/`, the side from which the
 * dialog enters and its size. Who builds a dialog names its controller here, which says what the dialog
 * takes and gives back.
 */
export class VlModalService {
  // Sign-in, registration and tenant

  showSignin = fromBottom<SignInController>("components/signin/signin.modal", {
    narrow: true,
    dontCloseOnAutomaticSignOut: true,
  });
  /**
   * Does not set `dontCloseOnAutomaticSignOut`. The sign-in entry alone has it, and the option
   * does not spread to its neighbours: a dialog that needs it has to name it itself.
   */
  showSwitchDialog = fromBottom<SwitchController>("components/switch/switch.modal", {
    narrow: true,
  });
  /**
   * Path and controller are written down separately, and nothing in the entry ties one to the
   * other. When a dialog moves or gets another controller, both places need a look.
   */
  showRequestCode = fromBottom<RequestCodeController>(
    "components/register/request-code/request-code.modal",
    { narrow: true },
  );
  /**
   * The entry and its view have different names: whoever looks for `registerstart` finds its
   * callers under `showRegister`.
   */
  showRegister = fromBottom<RegisterstartController>("components/register/registerstart.modal", {
    narrow: true,
  });
  /**
   * Has no options, although the registration dialogs before and after it are narrow. Whoever
   * gives them a common layout has to add the option here too.
   */
  showRegisterFinishProfile = fromBottom<RegisterFinishProfileController>(
    "components/register/register-finish-profile/register-finish-profile.modal",
  );
  showRegisterFinishPassword = fromBottom<RegisterFinishPasswordController>(
    "components/register/register-finish-password/register-finish-password.modal",
    { narrow: true },
  );
  /**
   * Start and finish are two entries with a controller each. Nothing here leads from the first to
   * the second, so whoever needs both opens both.
   */
  showForgotpassword = fromBottom<ForgotpasswordStartController>(
    "components/forgotpassword/forgotpassword-start.modal",
    { narrow: true },
  );
  showForgotpasswordFinish = fromBottom<ForgotpasswordFinishController>(
    "components/forgotpassword/forgotpassword-finish.modal",
    { narrow: true },
  );
  /**
   * Stands with the sign-in dialogs although its view lies below `mysettings`. The sections of
   * this class do not follow the folders, so look for a dialog by its name or path.
   */
  showScreenLock = fromBottom<ScreenLockController>(
    "components/mysettings/screen-lock/screen-lock.modal",
  );
  /**
   * Not the same as `showSwitchDialog`, which has another view and controller. It is also the one
   * entry of this section that enters from the right.
   */
  showSwitchTenantDialog = fromRight<SwitchTenantController>(
    "components/home/switch-tenant/switch-tenant.modal",
    { narrow: true },
  );
  showInviteeEditDetails = fromBottom<InviteeEditDetailsController>(
    "common/registration/invitee-edit-details.modal",
  );
  /**
   * One letter parts this entry from `showInviteesSignUpInstructions`. They have different views
   * and controllers, and only this one is narrow and carries a class, so a slip of the name opens
   * another dialog.
   */
  showInviteeSignUpInstructions = fromBottom<InviteeSignUpInstructionsController>(
    "common/registration/invitee-sign-up-instructions.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  /**
   * The plural of the entry above, without any options. A change to the size of the one does not
   * reach the other.
   */
  showInviteesSignUpInstructions = fromBottom<InviteesSignUpInstructionsController>(
    "common/registration/invitees-sign-up-instructions.modal",
  );

  // Users, groups and chat

  showUserProfile = fromRight<UserProfileController>("components/userprofile/userprofile.modal", {
    narrow: true,
    cssClass: "vl-more-height-modal",
  });
  /**
   * A profile is shown from the right and narrow, but edited from the bottom and without options.
   * The two entries share neither view nor controller.
   */
  showEditProfile = fromBottom<EditProfileController>("components/editprofile/editprofile.modal");
  /**
   * The width depends on what the caller hands over. Without `vlIsNarrowInsetModal` the default
   * makes the dialog narrow; with false it is not. The default stands in for undefined only, so a
   * null would be passed on as null.
   */
  showAddUsersAndUserGroupsFromBottom = fromBottom<AddUsersAndUserGroupsController>(
    "components/add-users-and-user-groups/add-users-and-user-groups.modal",
    {
      narrow: ({ vlIsNarrowInsetModal = true }) => vlIsNarrowInsetModal,
      cssClass: "vl-more-height-modal",
    },
  );
  /**
   * Has the view, the controller and the options of the entry above, and differs only in the side.
   * The options are written twice, so a change to one has to be repeated in the other if they are
   * to stay alike.
   */
  showAddUsersAndUserGroupsFromRight = fromRight<AddUsersAndUserGroupsController>(
    "components/add-users-and-user-groups/add-users-and-user-groups.modal",
    {
      narrow: ({ vlIsNarrowInsetModal = true }) => vlIsNarrowInsetModal,
      cssClass: "vl-more-height-modal",
    },
  );
  /**
   * The name speaks of users, while view and controller speak of statistics. It lies in one folder
   * with the read statistics below, but has its own controller and does not carry their class for
   * more height.
   */
  showUsers = fromBottom<StatisticUserDialogController>(
    "common/statistic-user-dialog/statistic-user-dialog.modal",
    { narrow: true },
  );
  showReadStatistics = fromBottom<ReadStatisticsController>(
    "common/statistic-user-dialog/read-statistics.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showCreateGroup = fromBottom<CreateGroupController>("components/create-group/create-group.modal");
  showChooseGroups = fromBottom<ChooseGroupsController>(
    "components/group/choose-groups/choose-groups.modal",
    {
      narrow: true,
    },
  );
  /**
   * `SettingsController` is the one for a group, as its import path tells. The settings of the
   * person have `MySettingsController` and the entry `showMySettings`.
   */
  showGroupSettings = fromBottom<SettingsController>("components/group/settings/settings.modal");
  showConvertChatIntoGroup = fromBottom<ConvertChatIntoGroupController>(
    "components/group/convert-chat-into-group/convert-chat-into-group.modal",
  );
  /**
   * The general settings of a group enter from the bottom without options, this part of them from
   * the right and narrow. `showMySettingsNotificationSettings` is a separate dialog with its own
   * controller.
   */
  showGroupNotificationSettings = fromRight<GroupNotificationSettingsController>(
    "components/group/settings/notification/group-notification-settings.modal",
    { narrow: true },
  );
  showEditMessage = fromRight<EditMessageController>(
    "components/group/messages/edit-message.modal",
  );
  showImportantMessageDialog = fromRight<ImportantMessageController>(
    "components/group/messages/important-message/important-message.modal",
  );

  // Events, calendars, maps and tasks

  showEventDetails = fromRight<EventShowController>("components/group/event/show/event-show.modal");
  /**
   * The name mentions the vote alone, but view and controller also name the finalizing. There is
   * no separate entry for that in this class.
   */
  showVoteEvent = fromRight<EventVoteAndFinalizeController>(
    "components/group/event/vote/vote-and-finalize.modal",
  );
  /**
   * The only event dialog of a group here that enters from the bottom; those for showing, voting,
   * participants, participation, description and options enter from the right.
   */
  showEditEvent = fromBottom<EditEventController>("components/group/event/edit/edit-event.modal");
  showEventParticipants = fromRight<EventParticipationController>(
    "components/group/event/participants/participation.modal",
    { narrow: true },
  );
  /**
   * Easily mixed up with the entry above: that one has the view `participation`, this one
   * `set-participation`. Side and width are the same, so only the controller type tells the two
   * calls apart.
   */
  showEventSetParticipation = fromRight<EventSetParticipationController>(
    "components/group/event/answer/set-participation.modal",
    { narrow: true },
  );
  showEventDescription = fromRight<EventDescriptionController>(
    "components/group/event/adddescription/event-description.modal",
  );
  /**
   * Its view lies beside that of `showEditEvent`, yet it enters from the other side and is narrow.
   * The folder says nothing about the layout.
   */
  showEventOptions = fromRight<EventOptionsController>(
    "components/group/event/edit/event-options.modal",
    { narrow: true },
  );
  /**
   * Not a short form of `showAddOrEditLocation`: each has its own view and controller, and only
   * this one is narrow. A field added to one dialog does not appear in the other.
   */
  showAddLocation = fromBottom<AddLocationController>(
    "components/map/add-location/add-location.modal",
    { narrow: true },
  );
  /**
   * The calendar itself, whose view lies below `settings`. What stands in a calendar has the next
   * entry, and the event of a group has `showEditEvent`; the three controllers are different
   * types.
   */
  showAddOrEditCalendar = fromBottom<AddOrEditCalendarController>(
    "components/calendar/settings/add-or-edit-calendar.modal",
  );
  showAddOrEditCalendarEvent = fromBottom<AddOrEditCalendarEventController>(
    "components/calendar/entry/add-or-edit-calendar-event.modal",
  );
  /**
   * The view lies below `common/`, not with the calendar. The path starts at `app/` in each entry,
   * so it has to name that folder in full.
   */
  showEditRecurringSettings = fromBottom<EditRecurringSettingsController>(
    "common/recurrence/edit-recurring-settings.modal",
    { narrow: true },
  );
  showSubscribeToEvents = fromBottom<SubscribeToEventsController>(
    "components/calendar/subscribe/subscribe-to-events.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showAddOrEditMap = fromBottom<AddOrEditMapController>(
    "components/map/add-or-edit-map/add-or-edit-map.modal",
  );
  showAddOrEditLocation = fromBottom<AddOrEditLocationController>(
    "components/map/add-or-edit-location/add-or-edit-location.modal",
  );
  /**
   * The container of tasks has its entry under Administration, although both views lie below
   * `components/tasks`.
   */
  showEditTask = fromBottom<EditTaskController>("components/tasks/edit-task/edit-task.modal");

  // Channels, documents and forms

  showEditChannel = fromBottom<EditChannelController>(
    "components/content/channel/edit-channel.modal",
  );
  showChooseChannel = fromBottom<ChooseChannelController>(
    "components/content/choose-channel/choose-channel.modal",
    { narrow: true },
  );
  /**
   * The only entry with `hasAddress`. The path stands a second time in `preloadChannelArticle` and
   * a third time in the preview below; if the view moves, all three have to follow.
   */
  showChannelArticle = fromRight<ShowChannelArticleController>(
    "components/content/show/show-channel-article.modal",
    { cssClass: "vl-sheet-modal", hasAddress: true },
  );
  /**
   * The same view, controller and class as the entry above, but without `hasAddress`. That option
   * is the whole difference, so adding it here would make the preview equal to the article.
   */
  showArticlePreview = fromRight<ShowChannelArticleController>(
    "components/content/show/show-channel-article.modal",
    { cssClass: "vl-sheet-modal" },
  );
  /**
   * Shares view and controller with `showEditSimplePost`. Here the dialog gets the sheet class
   * that the shown article has too.
   */
  showEditChannelArticle = fromRight<EditChannelArticleController>(
    "components/content/edit/edit-channel-article.modal",
    { cssClass: "vl-sheet-modal" },
  );
  /**
   * The same editor as above in another layout: narrow, and with more height in place of the
   * sheet. Whoever changes the view has to look at it in both sizes.
   */
  showEditSimplePost = fromRight<EditChannelArticleController>(
    "components/content/edit/edit-channel-article.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showReorderChannelArticles = fromRight<ReorderArticlesController>(
    "components/content/reorder-articles/reorder-articles.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showEditComment = fromRight<EditCommentController>("common/comments/edit-comment.modal", {
    narrow: true,
  });
  /**
   * Not narrow, unlike the dialogs for comments and uploads around it. The properties of a text
   * are a different dialog, which enters from the bottom.
   */
  showEditRichText = fromRight<EditRichTextController>(
    "common/edit-rich-text/edit-rich-text.modal",
  );
  showBrowserUploadDialog = fromRight<BrowserUploadController>(
    "common/files/browser-upload-dialog/browser-upload.modal",
    { narrow: true },
  );
  showTextProperties = fromBottom<TextPropertiesController>(
    "common/rich-text-editor/properties/text-properties.modal",
    { narrow: true },
  );
  /**
   * Edits a link with the shared view below `ui/`. The links that administrators keep have
   * `showAddOrEditLink`, with another view and controller.
   */
  showEditLink = fromBottom<EditLinkController>("ui/links/edit-link.modal", { narrow: true });
  showDocumentUploadDetails = fromBottom<DocumentUploadDetailsController>(
    "common/documents/document-upload-details/document-upload-details.modal",
    { narrow: true },
  );
  /**
   * Mapping and definition differ in the last word only. The definition has its entry under
   * Administration and a controller of its own, so the argument types show which of the two is
   * meant.
   */
  showAddOrEditDocumentDispatchMapping = fromBottom<AddOrEditDispatchMappingController>(
    "components/document-dispatch/add-or-edit-dispatch-mapping/add-or-edit-dispatch-mapping.modal",
  );
  showFormInstanceAnswerInput = fromRight<InstanceAnswerController>(
    "components/form/show-answer-dialog/instance-answer.modal",
  );
  /**
   * The details of an answer have three entries: form, campaign and survey. They agree in side and
   * have no options, but each has its own view and controller, so the caller must know the kind
   * before it opens one.
   */
  showFormAnswerDetails = fromRight<FormAnswerDetailsController>(
    "components/form/show-details/form-answer-details.modal",
  );
  /**
   * View and controller do not share a name here: the view says campaign, the controller
   * `SendingDetailsController`. Searching for one name does not lead to the other except through
   * this entry.
   */
  showCampaignAnswerDetails = fromRight<SendingDetailsController>(
    "components/form/show-details/campaign-answer-details.modal",
  );
  showSurveyAnswerDetails = fromRight<SurveyAnswerDetailsController>(
    "components/form/show-details/survey-answer-details.modal",
  );
  /**
   * The width follows the `type` that the caller hands over: "campaign" gives a narrow dialog,
   * while another value or a missing one gives false. The comparison is exact, so a renamed type
   * would change the layout without an error at run time.
   */
  showEditTitleAndDescription = fromRight<EditTitleAndDescriptionController>(
    "common/edit-title-and-description/edit-title-and-description.modal",
    { narrow: ({ type }) => type === "campaign" },
  );
  /**
   * The settings of a form template exist twice, here and as `showFormTemplateSettings` under
   * Administration. Both views lie below `appadminrealm`, so the folder does not tell who gets
   * which; the caller chooses by the entry.
   */
  showFormTemplateSettingsNotAppAdmin = fromBottom<FormTemplateSettingsNotAppAdminController>(
    "components/appadminrealm/form-templates/form-template-settings-not-app-admin/form-template-settings-not-app-admin.modal",
  );

  // Home, settings, notifications and public area

  showMySpace = fromBottom<MySpaceController>("components/my-space/my-space.modal", {
    cssClass: "vl-my-space-modal",
    hideBackdrop: true,
  });
  /**
   * Narrow, unlike My Space above, which has a class of its own and is the only entry that sets
   * `hideBackdrop`.
   */
  showMySettings = fromBottom<MySettingsController>("components/mysettings/mysettings.modal", {
    narrow: true,
  });
  showMySettingsNotificationSettings = fromRight<MySettingsNotificationSettingsController>(
    "components/mysettings/mysettings-notification-settings.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  /**
   * Has the same side, width and class as the dialog for a single day below. The options are
   * written out in both, so change them together if the two are to keep one size.
   */
  showConfigureNotificationSchedule = fromRight<ConfigureNotificationScheduleController>(
    "components/configure-notification-schedule/configure-notification-schedule.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showNotificationScheduleEditDay = fromRight<NotificationScheduleEditDayController>(
    "components/configure-notification-schedule/notification-schedule-edit-day/notification-schedule-edit-day.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showAppearanceSettings = fromBottom<AppearanceSettingsController>(
    "components/dashboard/appearance-settings/appearance-settings.modal",
    { narrow: true },
  );
  showInfoAndHelp = fromBottom<InfoAndHelpController>(
    "components/infoandhelp/info-and-help.modal",
    { narrow: true },
  );
  /**
   * The word "Internal" stands in the name of the entry only; view and controller are called
   * `contact-app-support` and `ContactAppSupportController`.
   */
  showContactInternalAppSupport = fromBottom<ContactAppSupportController>(
    "components/contact-app-support/contact-app-support.modal",
    { narrow: true },
  );
  showAppInstallation = fromRight<AppInstallationController>(
    "components/app-installation/app-installation.modal",
    { narrow: true },
  );
  showFullTextSearch = fromBottom<FullTextSearchController>(
    "components/full-text-search/full-text-search.modal",
  );
  /**
   * The view lies with the messages of a group, but the entry stands in this section. It has no
   * options, like the search above it.
   */
  showMessages = fromBottom<ShowMessagesController>(
    "components/group/messages/show-messages/show-messages.modal",
  );
  /**
   * Names no controller, as do the next two entries. What may be handed over then follows from the
   * default type of `fromRight`, and no controller type describes an answer.
   */
  showWalkthrough = fromRight("components/intro/intro.modal");
  showSendInquiry = fromBottom("components/send-inquiry/send-inquiry.modal", { narrow: true });
  /**
   * The view is called `send-photo-of-organisation`, so the path is the only link between the two
   * names. The entry also ends in "Modal", which the others leave out.
   */
  showGreatPhotoOfOrganisationModal = fromBottom(
    "components/send-photo-of-organisation/send-photo-of-organisation.modal",
    { narrow: true },
  );
  showChooseLanguage = fromRight<ChooseLanguageController>(
    "components/mysettings/chooselanguage/chooselanguage.modal",
    { narrow: true },
  );
  showAccessibilitySettings = fromRight<AccessibilitySettingsController>(
    "components/mysettings/accessibility-settings/accessibility-settings.modal",
    { narrow: true },
  );
  /** For developers, who open it by hand. */
  showDevDebugScreen = fromBottom<DevDebugScreenController>(
    "components/mysettings/devdebug/devdebug-screen.modal",
    { narrow: true },
  );

  // Administration

  showAddOrEditLink = fromBottom<AddOrEditLinkController>(
    "components/appadminrealm/links/add-or-edit-link/add-or-edit-link.modal",
    { narrow: true },
  );
  showAddOrEditUserProfileCustomField = fromBottom<AddOrEditUserProfileCustomFieldController>(
    "components/appadminrealm/userprofilefields/add-or-edit-user-profile-custom-field/add-or-edit-user-profile-custom-field.modal",
  );
  /**
   * Concerns an attribute in the profiles of users. The dialog in which people pick from a list is
   * `showMultiSelect` below, with a view and controller of its own.
   */
  showAddOrEditMultiSelectAttribute = fromBottom<AddOrEditMultiSelectAttributeController>(
    "components/appadminrealm/userprofilefields/add-or-edit-multi-select-attribute/add-or-edit-multi-select-attribute.modal",
  );
  showAddOrEditUserGroup = fromBottom<AddOrEditUserGroupController>(
    "components/appadminrealm/users/user-groups/add-or-edit-user-group/add-or-edit-user-group.modal",
  );
  /**
   * The dialogs of this section all enter from the bottom, but only this one and the links are
   * narrow. Editing the group itself, one entry above, has no options.
   */
  showUsagesOfUserGroup = fromBottom<UsagesOfUserGroupController>(
    "components/appadminrealm/users/user-groups/usages-of-user-group/usages-of-user-group.modal",
    { narrow: true, cssClass: "vl-more-height-modal" },
  );
  showAddOrEditTaskContainer = fromBottom<AddOrEditTaskContainerController>(
    "components/tasks/add-or-edit-task-container/add-or-edit-task-container.modal",
  );
  /**
   * The counterpart of `showAddOrEditDocumentDispatchMapping` from the section on documents.
   * Neither has options, so they look alike in this class and differ in path and controller.
   */
  showAddOrEditDocumentDispatchDefinition =
    fromBottom<AddOrEditDocumentDispatchDefinitionController>(
      "components/appadminrealm/document-dispatch/add-or-edit-document-dispatch-definition/add-or-edit-document-dispatch-definition.modal",
    );
  showAddOrEditFormTemplate = fromBottom<AddOrEditFormTemplateController>(
    "components/appadminrealm/form-templates/add-or-edit-form-template/add-or-edit-form-template.modal",
  );
  /**
   * For administrators; `showFormTemplateSettingsNotAppAdmin` is the entry for others. A setting
   * that both groups need has to be looked after in two views.
   */
  showFormTemplateSettings = fromBottom<FormTemplateSettingsController>(
    "components/appadminrealm/form-templates/form-template-settings/form-template-settings.modal",
  );

  // Shared tools

  showMultiSelect = fromRight<MultiSelectController>("ui/multiselect/multiselect.modal", {
    // Short lists get a narrow dialog: 7 options are narrow, 8 are not, and an empty list is
    // narrow too. The options have to be there when the width is worked out, because reading the
    // length of undefined throws.
    narrow: ({ selectOptions }) => selectOptions.length < 8,
  });
  /**
   * Narrow whatever the number of elements, unlike the multiselect above, and it enters from the
   * bottom.
   */
  showChooseElement = fromBottom<ChooseElementController>(
    "ui/choose-element/choose-element.modal",
    { narrow: true },
  );
  showIframe = fromBottom<IframeController>("ui/modal/iframe.modal");
  /**
   * Sets width and height class together, like several entries above. The two are independent:
   * leaving out the class does not change `narrow`.
   */
  showImageCrop = fromBottom<ImageCropController>("common/images/image-crop.modal", {
    narrow: true,
    cssClass: "vl-more-height-modal",
  });
  showChooseCustomTimeRange = fromRight<ChooseCustomTimeRangeController>(
    "ui/custom-time-range/choose-custom-time-range.modal",
    { narrow: true },
  );
  showColorSchemeChooser = fromBottom<ColorSchemeChooserDialogController>(
    "common/color-scheme/color-scheme-chooser-dialog.modal",
    { narrow: true },
  );

  // Dialogs that must open without delay

  preloadChannelArticle = () => preloadDialog("components/content/show/show-channel-article.modal");
  /**
   * An arrow function, so nothing is fetched while the service is constructed, only when somebody
   * calls it. The path has to stay equal to that of `showUserProfile`: if they drift apart, the
   * call prepares another view and the dialog gains nothing.
   */
  preloadUserProfile = () => preloadDialog("components/userprofile/userprofile.modal");
}
