/*
 * Posts a chat request unchanged to the AI service and hands its answer back unchecked, so callers
 * deal with missing parts and failures.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { inject } from "@/registry";

export interface ChatRequest {
  maxTokens: number;
  temperature: number;
  topP: number;
  stream: boolean;
  messages: { role: "system" | "user"; content: string }[];
}

/** Any part may be missing. */
interface ChatAnswer {
  result?: { output?: { content?: string } };
}

/** The one call of the AI service. */
export class AiDataService {
  private readonly http = inject(HttpClient);

  chatCompletions(request: ChatRequest): Promise<ChatAnswer> {
    // Nothing is put between the two, so the base address has to end with a slash.
    return this.http.post(`${BaseUrl.ai}chat/completions`, request);
  }
}
