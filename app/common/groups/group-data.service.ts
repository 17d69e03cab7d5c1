import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";

const ROOT = BaseUrl.group;

/** The calls of the group service. */
export class GroupDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);

  /** Makes the signed-in person a member. Answers the id of the group. */
  async confirmInvitation(code: string): Promise<string> {
    const body = { userId: this.user.getUserId(), code };
    const answer = this.http.put<{ groupId: string }>(`${ROOT}invitation/confirm/code`, body);
    return (await answer).groupId;
  }

  /** The code with which somebody who is no member of the app yet joins it and the group. */
  getInvitationCodeForGroup(userId: string, groupId: string): Promise<{ code: string }> {
    return this.http.get(path`${ROOT}${groupId}/member/${userId}/invitation/code`);
  }

  sendGroupInvitationReminder(groupId: string, userId: string): Promise<unknown> {
    return this.http.put(path`${ROOT}${groupId}/invitation/reminder`, { userId });
  }
}
