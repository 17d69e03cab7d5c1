/*
 * Reads and writes a person's notification switches over HTTP and keeps no copy of them. Every
 * address starts from the one getter that joins the user address and the id of the signed-in
 * person. Reading brings a whole set of switches in one call, while writing sends a single switch
 * as `enabled` to an address of its own. Nothing is caught here, so a failed call reaches the
 * caller.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";

/** By which way the person hears of what is new where. */
export interface GlobalNotificationSettings {
  /** Of groups, as the next. */
  pushEnabled: boolean;
  emailEnabled: boolean;
  /** Of chats. */
  rapidGroupPushEnabled: boolean;
  rapidGroupEmailEnabled: boolean;
  channelArticlePushEnabled: boolean;
  channelArticleEmailEnabled: boolean;
  /** Of forms, campaigns and surveys. */
  templateFormPushEnabled: boolean;
  templateFormEmailEnabled: boolean;
}

/** Each has an address of its own, below that of the settings. */
const ADDRESSES: Record<keyof GlobalNotificationSettings, string> = {
  pushEnabled: "push",
  emailEnabled: "email",
  rapidGroupPushEnabled: "rapidgroup/push",
  rapidGroupEmailEnabled: "rapidgroup/email",
  channelArticlePushEnabled: "channelarticle/push",
  channelArticleEmailEnabled: "channelarticle/email",
  templateFormPushEnabled: "template/form/push",
  templateFormEmailEnabled: "template/form/email",
};

/**
 * A group has just these two, so their addresses are "push" and "email", the same words as for the
 * global pair.
 */
export type GroupNotificationSettings = Pick<
  GlobalNotificationSettings,
  "pushEnabled" | "emailEnabled"
>;

/** The calls about what the signed-in person wants to be told of. */
export class UserNotificationDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);

  getNotificationSettingForDailyReportEmail(): Promise<{ enabled: boolean }> {
    return this.http.get(`${this.me}/report/daily`);
  }

  setNotificationSettingForDailyReportEmail(enabled: boolean): Promise<unknown> {
    return this.http.put(`${this.me}/report/daily`, { enabled });
  }

  getGlobalNotificationSettings(): Promise<GlobalNotificationSettings> {
    return this.http.get(`${this.me}/notification`);
  }

  /**
   * Turning off `channelArticlePushEnabled` puts `{ enabled: false }` to
   * "/notification/channelarticle/push" below the person's address.
   */
  setGlobalNotificationSetting(
    name: keyof GlobalNotificationSettings,
    enabled: boolean,
  ): Promise<unknown> {
    // A plain template leaves the slashes within an address such as "rapidgroup/push" as they are.
    return this.http.put(`${this.me}/notification/${ADDRESSES[name]}`, { enabled });
  }

  getGroupNotificationSettings(groupId: string): Promise<GroupNotificationSettings> {
    return this.http.get(path`${this.me}/notification/group/${groupId}`);
  }

  setGroupNotificationSetting(
    groupId: string,
    name: keyof GroupNotificationSettings,
    enabled: boolean,
  ): Promise<unknown> {
    const way = ADDRESSES[name];
    return this.http.put(path`${this.me}/notification/group/${groupId}/${way}`, { enabled });
  }

  /**
   * Worked out anew for each call, so the id is the one `getUserId` gives at that moment.
   */
  private get me(): string {
    return path`${BaseUrl.user}${this.user.getUserId()}`;
  }
}
