/*
 * Decides which tools a toolbar shows, and in which groups. toolGroupsOf takes the full or the
 * reduced set, puts the group for AI in front, and then drops tools that are left out and groups
 * that are left empty. Screens steer this by options, the editor by the actions it passes in, and
 * Config by platform.
 */
import { Config } from "@/config";
import { backgroundColor, fontColor } from "./colors";
import { type Headings, headingSelector } from "./headings";
import { ai, emoji, image, link, media, symbols, table } from "./inserts";
import { listProperties } from "./list-properties";
import {
  alignment,
  bold,
  bullets,
  clearFormat,
  codeBlock,
  font,
  indent,
  italic,
  line,
  numbers,
  outdent,
  quote,
  redo,
  strikethrough,
  subscript,
  superscript,
  todoList,
  underline,
  undo,
} from "./text-tools";
import type { Tool } from "./tool";

/** What a screen lets people do with its text. */
export interface ToolbarOptions {
  /** For short texts. */
  reducedToolbar?: boolean;
  /**
   * Wins over reducedToolbarAddSimpleHeader if both are set.
   */
  reducedToolbarAddHeader?: boolean;
  reducedToolbarAddSimpleHeader?: boolean;
  /**
   * Heeded by the full toolbar only, as the reduced one has no tool for images.
   */
  noImageUploadInToolbar?: boolean;
  /**
   * For the reduced toolbar. The full one has emoji anyway, and neither shows them on phones or
   * tablets.
   */
  showEmojiPickerInToolbar?: boolean;
  /**
   * Also for the reduced toolbar alone: the full one always has the list.
   */
  showTodoListInToolbar?: boolean;
  /**
   * In the reduced toolbar this matters only together with reducedToolbarAddHeader.
   */
  hideHeading1?: boolean;
}

/** What the tools need of the editor around them. */
export interface ToolActions {
  /** Missing where texts hold no pictures. */
  uploadImages?: (files: File[]) => void;
  openEmojiPicker: (event: Event) => void;
  /** Missing where the company has none. */
  openAi?: (event: Event) => void;
  toggleSymbols: () => void;
  areSymbolsOpen: () => boolean;
}

/** The tools, in the groups in which they stand. */
export function toolGroupsOf(options: ToolbarOptions, actions: ToolActions): Tool[][] {
  const groups = options.reducedToolbar
    ? reducedGroups(options, actions)
    : fullGroups(options, actions);
  // Tools have to be filtered before groups: without openAi the first group is [undefined], which
  // becomes empty and only then can be dropped.
  return [[actions.openAi && ai(actions.openAi)], ...groups]
    .map((group) => group.filter((tool): tool is Tool => Boolean(tool)))
    .filter((group) => group.length > 0);
}

/**
 * Conditions stand right among the tools and leave false or undefined behind. toolGroupsOf takes
 * these out, so groups of this type must not go to a toolbar directly.
 */
type Group = (Tool | false | undefined)[];

function fullGroups(
  { hideHeading1, noImageUploadInToolbar }: ToolbarOptions,
  { uploadImages, openEmojiPicker, toggleSymbols, areSymbolsOpen }: ToolActions,
): Group[] {
  const { isMobileOrTablet } = Config;
  // The order here is the order in which tools are answered. An image needs both a screen that
  // allows it and an uploadImages.
  return [
    [headingSelector(hideHeading1 ? "from-second" : "all")],
    [bold(), italic(), underline(), backgroundColor(), fontColor(), quote()],
    [
      link(),
      !noImageUploadInToolbar && uploadImages && image(uploadImages),
      media(),
      !isMobileOrTablet && table(),
      symbols(toggleSymbols, areSymbolsOpen),
      !isMobileOrTablet && emoji(openEmojiPicker),
    ],
    [bullets(), numbers(), todoList(), listProperties()],
    [alignment(), outdent(), indent()],
    [strikethrough(), font(), superscript(), subscript()],
    [line(), codeBlock()],
    [undo(), redo()],
    [clearFormat()],
  ];
}

function reducedGroups(options: ToolbarOptions, { openEmojiPicker }: ToolActions): Group[] {
  const { IsBuildTargetBrowser, isMobileOrTablet } = Config;
  const { reducedToolbarAddHeader, reducedToolbarAddSimpleHeader } = options;
  // Stays undefined if neither option asks for headings, and the whole first group then falls
  // away.
  const headings: Headings | undefined = reducedToolbarAddHeader
    ? options.hideHeading1
      ? "from-second"
      : "all"
    : reducedToolbarAddSimpleHeader
      ? "one"
      : undefined;
  return [
    [headings && headingSelector(headings)],
    [bold(), italic(), quote()],
    [
      options.showEmojiPickerInToolbar && !isMobileOrTablet && emoji(openEmojiPicker),
      IsBuildTargetBrowser && link(),
      IsBuildTargetBrowser && media(),
      bullets(),
      numbers(),
      options.showTodoListInToolbar && todoList(),
      codeBlock(),
      IsBuildTargetBrowser && clearFormat(),
    ],
  ];
}
