import dayjs from "dayjs";
import { markRaw, toRefs, watch } from "vue";
import { completeUrl } from "@/base/requests/complete-url";
import { ActiveItems } from "@/base/router/active-items";
import { onSignOut } from "@/base/session/sign-out";
import { plain } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { isInFront } from "@/base/update/is-in-front";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { isOffDuty } from "@/common/users/absence";
import { UserCacheService } from "@/common/users/user-cache.service";
import { Config } from "@/config";
import { desktopNotifications } from "@/device/desktop-notifications";
import { playMessageSound } from "@/device/system-sound";
import { Live } from "@/live";
import { inject } from "@/registry";
import { leaveDialogs } from "@/ui/modal/leave-dialogs";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { FrontWindow } from "./front-window";

/** One piece of news. It is plain data, since another window may show it. */
export interface Notice {
  text: string;
  /** The operation of the navigation that opens it, and for which group, channel or form. Warnings open nothing. */
  opens?:
    | "navigateToGroup"
    | "navigateToGroupMembersTab"
    | "navigateToGroupEventTab"
    | "navigateToChannel"
    | "navigateToFormTemplate"
    | "navigateToMyDocuments";
  id?: string;
  /** It is about something farther up in the chat that is open. */
  isHere?: true;
}

/** After a night, there is news from everywhere. The bell has the number of all. */
const MOST_SHOWN = 4;

/** Tells people of news by one sign: in the app while they use it, else beside it. Off duty, by none. */
export class NoticesService extends Live {
  /** Those on the screen, the newest last. */
  shown: Notice[] = [];
  private readonly front = markRaw(new FrontWindow((notice) => this.show(notice)));

  constructor() {
    super();
    onSignOut(() => this.closeAll());
    const { groupId, channelId } = toRefs(inject(ActiveItems));
    watch([groupId, channelId], () => {
      this.shown = this.shown.filter((notice) => !isOpenHere(notice));
    });
  }

  async tell(notice: Notice): Promise<void> {
    const users = inject(UserCacheService);
    await users.followOtherDevices();
    if (isOffDuty(plain(users.currentUser)?.user.presence, dayjs())) return;
    if (isInFront()) {
      if (isOpenHere(notice)) return;
      this.show(notice);
      if (!inject(VlUpdateService).isRecentlyResumed()) void playMessageSound();
      return;
    }
    // A phone has told it by itself.
    if (!Config.IsBuildTargetBrowser) return;
    if (!(await this.front.take(notice)) && !this.showBesideApp(notice)) {
      // It waits until the person comes back.
      this.show(notice);
    }
  }

  /** Tells what goes wrong while the person does something else. */
  warn(text: string): void {
    this.show({ text });
  }

  endWarning(text: string): void {
    this.shown = this.shown.filter((notice) => notice.opens || notice.text !== text);
  }

  async open(notice: Notice): Promise<void> {
    if (!notice.opens) return this.close(notice);
    if (!(await leaveDialogs())) return;
    this.close(notice);
    void inject(NavigationService)[notice.opens](notice.id ?? "");
  }

  close(notice: Notice): void {
    this.shown = this.shown.filter((one) => one !== notice);
  }

  /** For whoever looks through all news anyway. */
  closeAll(): void {
    this.shown = [];
  }

  private show(notice: Notice): void {
    if (isOpenHere(notice) || this.shown.some(({ text }) => text === notice.text)) return;
    this.shown = [...this.shown, notice].slice(-MOST_SHOWN);
  }

  private showBesideApp(notice: Notice): boolean {
    return desktopNotifications.show({
      title: inject(TenantConfigurationService).getTitle(),
      body: notice.text,
      icon: completeUrl(inject(ImageUrlService).tenantAppIconSmall()),
      onClick: () => this.open(notice),
    });
  }
}

/** What is before one's eyes needs no sign in this window, whichever has heard of it. */
function isOpenHere({ id, isHere }: Notice): boolean {
  const { groupId, channelId } = inject(ActiveItems);
  return !isHere && id !== undefined && (id === groupId || id === channelId);
}
