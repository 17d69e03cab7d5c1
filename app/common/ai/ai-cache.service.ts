/*
 * Turns an instruction, with or without an HTML text, into a single request to the AI service and
 * answers the bare content. Whether there is a text decides both the system prompt and the shape
 * of the user message. Nothing is kept between calls, so the same question is sent again each
 * time.
 */
import { inject } from "@/registry";
import { AiDataService } from "./ai-data.service";

const CHANGE =
  'Your task is to execute the instruction using the provided HTML content. Use the language from the HTML content. Follow the instruction closely. Your answer must be a properly formatted HTML code but only as HTML fragment and without styles. Surround tables with "<figure class="table"></figure>". Do not add any additional remarks or notes. Do not act like a chatbot or a real person.';
const WRITE =
  "Your task is to generate HTML content accordingly to the given instruction. Never include <img> tag in your response even if asked for. Your answer must be a well-structured and properly formatted HTML code but only as HTML fragment and without styles. Answer only with the generated HTML content. Do not add any additional remarks or notes. Do not act like a chatbot or a real person.";

/** Has texts written and changed. */
export class AiCacheService {
  private readonly data = inject(AiDataService);

  /** Without a text, one is written. Answers formatted text; rejects when there is none. */
  async chatCompletions(html: string, instruction: string): Promise<string> {
    const task = `Instruction:\n${instruction}`;
    // An empty text counts as none: the message is then the instruction alone, and WRITE goes with
    // it instead of CHANGE.
    const content = html
      ? `${task}\nYou must keep the text formatting.\n\nContent:\n${html}`
      : task;
    const { result } = await this.data.chatCompletions({
      maxTokens: 4000,
      temperature: 1,
      topP: 1,
      stream: false,
      messages: [
        { role: "system", content: html ? CHANGE : WRITE },
        { role: "user", content },
      ],
    });
    const answer = result?.output?.content;
    // Empty content is refused like missing content.
    if (!answer) throw new Error("AiCacheService: the answer has no content");
    // Language models often wrap HTML in Markdown fences. The longer mark goes first, as removing
    // the bare one first would leave the word "html" in the text.
    return answer.replaceAll("```html", "").replaceAll("```", "");
  }
}
