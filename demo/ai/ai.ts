/*
 * Answers the chat requests of signed-in people without a model. The last message is split into a
 * task and its content, the wording of the task picks the kind of answer, and the HTML goes back
 * in a fenced block.
 */
import type { ChatRequest } from "../../app/common/ai/ai-data.service";
import { signedIn } from "../rights";
import type { Service } from "../server";

/** No real one: it says so, and does something simple and visible with the text. */
export const ai: Service = (app) => {
  app.addHook("preHandler", signedIn);

  app.post<{ Body: ChatRequest }>("/chat/completions", async ({ body }) => {
    const wish = body.messages.at(-1)!.content;
    const [task, content] = wish.split("\n\nContent:\n");
    const text = content ?? `<p>${task!.split("\n")[1]}</p>`;
    return { result: { output: { content: `\`\`\`html${answer(task!, text)}\`\`\`` } } };
  });
};

function answer(task: string, html: string): string {
  // "<p>One. Two!</p>" gives "One." and "Two!"; the filter drops the empty rest that the closing
  // tag leaves.
  const sentences = html
    .replace(/<[^>]+>/g, " ")
    .split(/(?<=[.!?:])\s+/)
    .map((sentence) => sentence.trim())
    .filter(Boolean);
  if (/list from/.test(task)) {
    return `<ul>${sentences.map((one) => `<li>${one}</li>`).join("")}</ul>`;
  }
  if (/table from/.test(task)) {
    const rows = sentences.map((one, index) => `<tr><td>${index + 1}</td><td>${one}</td></tr>`);
    return `<figure class="table"><table><tbody>${rows.join("")}</tbody></table></figure>`;
  }
  if (/concise|Summarize/.test(task)) return `<p>[Demo] ${sentences[0] ?? ""}</p>`;
  // The mark goes inside a leading tag: "<p>Hi</p>" becomes "<p>[Demo] Hi</p>".
  return html.replace(/^(<[^>]+>)?/, "$1[Demo] ");
}
