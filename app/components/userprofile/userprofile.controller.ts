import { appEvents } from "@/base/events/app-events";
import { t, type TextKey } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { AppSystemService, type NamedProfileField } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { mayCreateChats } from "@/common/groups/group-rights";
import { ImageUrlService } from "@/common/images/image-url.service";
import { PhotoViewerService } from "@/common/images/photo-viewer/photo-viewer.service";
import { shownValues } from "@/common/profile-fields/shown-values";
import type { User } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import { deletedUser, type UserWrapper } from "@/common/users/user-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import { DialogController } from "@/ui/modal/dialog";
import { leaveDialogs } from "@/ui/modal/leave-dialogs";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import {
  type ActionGroup,
  mayEditProfile,
  profileActions,
  showSignUpInstruction,
} from "./profile-actions";

interface Parameters {
  userId: string;
  /** For whoever comes from the chat with that person. */
  hideStartChatButton?: boolean;
}

/** Shows one person, and what the viewer may know and do. */
export class UserProfileController extends DialogController<Parameters, UserWrapper> {
  private readonly users = inject(UserCacheService);
  private readonly user = inject(UserService);
  private readonly tenant = inject(TenantConfigurationService);
  private readonly system = inject(AppSystemService);
  private readonly dates = inject(VlDateFormatService);
  private readonly serverErrors = inject(ServerErrorService);

  userWrapper?: UserWrapper;

  constructor(parameters: Parameters, closeModal: (result?: UserWrapper) => void) {
    super(parameters, closeModal);
    this.untilEnd(appEvents.on("user:deleted", ({ userId }) => this.deleted(userId)));
    void this.load();
  }

  override async cancel(): Promise<void> {
    this.closeModal(this.userWrapper);
  }

  get isUserHimself(): boolean {
    return this.parameters.userId === this.user.getUserId();
  }

  get isIdCard(): boolean {
    return this.isUserHimself && Boolean(this.tenant.getTenantProperties().profileAsIdCardEnabled);
  }

  /** What the person is in the app. One's own roles are those of the token, which knows first. */
  get badges(): TextKey[] {
    const user = this.userWrapper?.user;
    const badges: TextKey[] = [];
    const isOwn = this.isUserHimself;
    if (user?.admin || (isOwn && this.user.hasRoleAdmin())) badges.push("common.label.app_admin");
    if (user?.superior || (isOwn && this.user.hasRoleSuperior())) {
      badges.push("common.label.app_superior");
    }
    if (user?.outboundAuthenticationEnabled) badges.push("common.label.active_directory_user");
    return badges;
  }

  /** What the person signs in with is not for everybody. */
  get maySeeSignInNames(): boolean {
    return this.isPerson && (this.isUserHimself || this.user.hasRoleAdmin());
  }

  get fields(): NamedProfileField[] {
    return this.system.getUserProfileCustomFields();
  }

  /** The first of the numbers at which the viewer may call the person. */
  get phoneNumber(): string | undefined {
    const { member, fields } = this;
    if (!member || this.isUserHimself) return undefined;
    const values = fields.flatMap((field) => shownValues(member, field, false));
    return values.find(({ address }) => address?.startsWith("tel:"))?.text;
  }

  get mayChat(): boolean {
    const isOffered = !this.parameters.hideStartChatButton && !this.isUserHimself;
    return isOffered && Boolean(this.member) && mayCreateChats();
  }

  get maySendCode(): boolean {
    return this.member?.state === "INVITED" && this.system.mayInvite();
  }

  get actionGroups(): ActionGroup[] {
    return this.member ? profileActions(this.member, () => this.openEditProfileModal()) : [];
  }

  get mayEdit(): boolean {
    return Boolean(this.member && mayEditProfile(this.member));
  }

  async sendDirectMessage(): Promise<void> {
    const { userId } = this.parameters;
    if (await leaveDialogs()) {
      await inject(NavigationService).navigateToRapidGroupWithUserId(userId);
    }
  }

  showPicture(): void {
    const { user, smallProfile } = this.userWrapper!;
    const address = inject(ImageUrlService).profilePreview(user.id, user.lastModified);
    const smallAddress = smallProfile.profileAvatarImageUrl;
    inject(PhotoViewerService).showSwiper([{ address, smallAddress }]);
  }

  showSignUpInstruction(): void {
    showSignUpInstruction(this.parameters.userId);
  }

  openEditProfileModal(): void {
    this.closeModal(this.userWrapper);
    void inject(VlModalService).showEditProfile({ userId: this.parameters.userId });
  }

  /** That the person is not to be disturbed, and until when if others may know that. */
  get absence(): string | undefined {
    const { user, smallProfile } = this.userWrapper ?? {};
    if (!smallProfile?.isUserAbsent || smallProfile.deleted) return undefined;
    if (!user?.presence?.detailsEnabled && !this.isUserHimself) {
      return t("my-space.label.paused-notifications");
    }
    const until = this.dates.formatAsCalendarWithTime(smallProfile.userAbsentAsISOString);
    return t("notification-settings.label.presence-pause.paused", { until });
  }

  /** The person's record, while there is an account that can be changed. */
  private get member(): User | undefined {
    const { user, smallProfile } = this.userWrapper ?? {};
    return this.isPerson && !smallProfile?.deleted ? user : undefined;
  }

  /** And not the app itself, or another program. */
  private get isPerson(): boolean {
    const { isSystemUser, isGatewayUser } = this.userWrapper?.smallProfile ?? {};
    return !isSystemUser && !isGatewayUser;
  }

  /** What is known shows at once, and stays when there is nothing newer to be had. */
  private async load(): Promise<void> {
    const { userId } = this.parameters;
    if (this.users.isUserInCache(userId)) this.userWrapper = await this.users.getUser(userId);
    try {
      this.userWrapper = await this.users.refreshUser(userId);
      // A link can name the app itself, of which there is nothing to show.
      if (this.userWrapper.smallProfile.isSystemUser) this.closeModal();
    } catch (error) {
      // Links outlive the accounts that they lead to.
      if (this.serverErrors.notFound(error)) this.userWrapper ??= deletedUser(userId);
      if (this.userWrapper || this.hasEnded) return;
      this.closeModal();
      this.serverErrors.report(error, "UserProfileController: Error occurred loading user");
    }
  }

  private deleted(userId: string): void {
    if (userId === this.parameters.userId) void this.cancel();
  }
}
