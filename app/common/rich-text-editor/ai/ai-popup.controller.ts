import { AiCacheService } from "@/common/ai/ai-cache.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import type { RichText } from "../rich-text";
import type { AiTask } from "./ai-tasks";

/** Has the text, or what is selected of it, changed by the company's AI. */
export class AiPopupController extends Controller {
  wish = "";
  task?: AiTask;
  isRunning = false;
  /** Missing after a failure. */
  suggestion?: string;
  private isWholeText = false;
  private count = 0;

  constructor(private readonly text: RichText) {
    super();
  }

  runWish(): void {
    const instruction = this.wish.trim();
    if (instruction) void this.run({ title: instruction, instruction });
  }

  /** Only the answer to the latest task counts. */
  async run(task: AiTask): Promise<void> {
    const number = ++this.count;
    this.task = task;
    this.isRunning = true;
    this.suggestion = undefined;
    const { selected } = this.text;
    this.isWholeText = !selected && Boolean(task.takesWholeText);
    const html = this.isWholeText ? this.text.html : selected;
    const answer = await inject(AiCacheService)
      .chatCompletions(html, task.instruction)
      .catch(() => undefined);
    if (number !== this.count) return;
    this.suggestion = answer;
    this.isRunning = false;
  }

  /** The wish stays, so that it can be changed. */
  leave(): void {
    this.count++;
    this.task = undefined;
  }

  replace(): void {
    if (this.isWholeText) this.text.replaceAll(this.suggestion!);
    else this.text.replaceSelection(this.suggestion!);
    this.wish = "";
  }

  copy(): void {
    void copyTextToClipboard(this.suggestion!);
    this.wish = "";
  }
}
