import { type ChainedCommands, isNodeActive } from "@tiptap/core";
import { AllSelection, TextSelection, type Transaction } from "@tiptap/pm/state";
import { liftTarget } from "@tiptap/pm/transform";

/** Whoever selects everything means the text below the title, which can be part of no list or quote. */
export const belowTitle = (chain: ChainedCommands): ChainedCommands =>
  chain.command(({ tr }) => {
    const { doc, selection } = tr;
    const first = doc.firstChild!;
    if (selection instanceof AllSelection && first.type.name === "title") {
      const [start, end] = [first.nodeSize, doc.content.size].map((place) => doc.resolve(place));
      tr.setSelection(TextSelection.between(start!, end!));
    }
    return true;
  });

export const toggleQuote = (chain: ChainedCommands): ChainedCommands =>
  belowTitle(chain).command(({ tr, state, commands }) =>
    isNodeActive(state, QUOTE) ? endQuotes(tr) : commands.wrapIn(QUOTE),
  );

const QUOTE = "blockquote";

/** The editor's own command fails where the selection reaches beyond one quote, as when everything is selected. */
function endQuotes(tr: Transaction): boolean {
  const { from, to } = tr.selection;
  const quotes: { start: number; end: number }[] = [];
  tr.doc.nodesBetween(from, to, (node, position) => {
    if (node.type.name !== QUOTE) return true;
    const [start, end] = [position + 1, position + node.nodeSize - 1];
    quotes.push({ start: Math.max(from, start), end: Math.min(to, end) });
    return false;
  });
  for (const { start, end } of quotes.reverse()) {
    const range = tr.doc
      .resolve(start)
      .blockRange(tr.doc.resolve(end), ({ type }) => type.name === QUOTE);
    const target = range && liftTarget(range);
    if (target != null) tr.lift(range!, target);
  }
  return quotes.length > 0;
}
