import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { inject } from "@/registry";
import type { Message } from "./message";

/** The calls of the message service. */
export class MessagesDataService {
  private readonly http = inject(HttpClient);

  /** The last message of every group and chat that has any, by their ids. */
  async listLatestMessagesForGroups(): Promise<Record<string, Message>> {
    const answer = this.http.get<{ latest: Record<string, Message> }>(
      `${BaseUrl.message}group/latest`,
    );
    return (await answer).latest;
  }
}
