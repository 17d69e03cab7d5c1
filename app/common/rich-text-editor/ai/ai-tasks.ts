import { t, type TextKey } from "@/base/language/texts";

export interface AiTask {
  title: string;
  instruction: string;
  /** Without a selection, the whole text is meant. */
  takesWholeText?: boolean;
}

type Task = [name: string, instruction: string];

/** The instructions are sent in English, whatever the language of the text. */
const CHANGES: Task[] = [
  [
    "improve",
    "Fix spelling mistakes, use proper grammar and apply good writing practices. Do not lose the original meaning.",
  ],
  ["friendly", "Improve using friendly, comforting language, to convey understanding and empathy."],
  [
    "professional",
    "Improve using polished, formal, and respectful language to convey professional expertise and competence.",
  ],
  ["concise", "Make the following text more concise."],
];
const SUMMARIES: Task[] = [
  [
    "summary",
    "Summarize this content into one paragraph of text. Include only the key ideas and conclusions. Keep it short. Do not keep original text formatting.",
  ],
  ["key-points", "Summarize the key points of the following text and summarize their content."],
  ["table", "Create a table from the key points of the following text."],
  ["list", "Create a list from the key points of the following text and summarize their content."],
];

const named = ([name, instruction]: Task): AiTask => ({
  title: t(`rich-text-editor.ai-popup.command.${name}` as TextKey),
  instruction,
  takesWholeText: true,
});

/** What can be asked for with one tap, in two groups. */
export const aiTasks = (): AiTask[][] => [CHANGES.map(named), SUMMARIES.map(named)];
