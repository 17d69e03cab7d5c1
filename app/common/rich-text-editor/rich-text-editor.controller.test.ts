/*
 * Runs the controller with an editor in the page and mocked listeners, and judges it by the
 * cursor, the text it returns and the calls to its host. The opening helper hands back the very
 * options that the controller holds, so a test can play the host by changing them. Words written
 * before the editor came enter through goOn. Each test ends its controller, which also destroys
 * the editor.
 */
import type { EditorView } from "@tiptap/pm/view";
import { expect, test, vi } from "vitest";
import { toGoOn } from "./early-text";
import { RichTextEditorController, type RichTextEditorProps } from "./rich-text-editor.controller";

function open(content: string, props: RichTextEditorProps = {}) {
  const listeners = {
    onContentDirty: vi.fn(),
    onContentChanged: vi.fn(),
    onEnterPressed: vi.fn(),
    onFileDropAndClipboardInput: vi.fn(),
    onUploading: vi.fn(),
    onFocus: vi.fn(),
  };
  const options = { showTitleInEditor: true, content, ...props };
  const vm = new RichTextEditorController(options, listeners);
  vm.open(document.body.appendChild(document.createElement("div")));
  return { vm, listeners, options };
}

function press(key: string, view: EditorView): void {
  // Asks the key handlers of the editor directly, without an event in the page, until one of them
  // takes the key.
  view.someProp("handleKeyDown", (handle) => handle(view, new KeyboardEvent("keydown", { key })));
}

// Places count the borders of blocks too: "Boat" fills 1 to 5, the paragraph's text begins at 7,
// and 9 lies between "Bl" and "ue".
test.each([
  { content: "<h1>Boat</h1><p>Blue</p>", showTitleInEditor: true, end: 5, place: 9 },
  { content: "<p>The ferry leaves</p>", showTitleInEditor: false, end: 17, place: 5 },
])("whoever comes back to $content, or writes there, goes on where he was", (given) => {
  const { content, end, place, ...props } = given;
  const { vm } = open(content, props);
  const { editor } = vm.text!;
  vm.focus();
  expect(editor.state.selection.from).toBe(end);
  editor.commands.setTextSelection(place);
  vm.focus();
  expect(editor.state.selection.from).toBe(place);
  editor.view.dom.blur();
  vm.focus();
  expect(editor.state.selection.from).toBe(place);
  // In another text, he was nowhere.
  vm.reload();
  vm.focus();
  expect(editor.state.selection.from).toBe(end);
  vm.end();
});

test("an arrow key that is pressed right after the editor got the focus keeps its effect", async () => {
  const { vm } = open("<p>The ferry leaves</p>", { showTitleInEditor: false });
  vm.focus();
  // Watched only from here, so the focus just given doesn't count, but one in the next frame
  // would.
  const focusAgain = vi.spyOn(vm.text!.editor.view, "focus");
  await new Promise(requestAnimationFrame);
  // That would put the cursor back to where it was.
  expect(focusAgain).not.toHaveBeenCalled();
  vm.end();
});

test("whoever has deleted all that he wrote can undo it, also when his host has heard of it", () => {
  const { vm, options } = open("<p>The ferry leaves</p>", { showTitleInEditor: false });
  const { editor } = vm.text!;
  editor.commands.clearContent();
  options.content = "";
  // Host and editor are both empty now, so nothing is loaded and the undo history survives. After
  // the undo there is text against an empty content, and the same call clears it.
  vm.contentChanged();
  editor.commands.undo();
  expect(editor.getText()).toBe("The ferry leaves");

  // It was sent elsewhere.
  vm.contentChanged();
  expect(editor.getText()).toBe("");
  vm.end();
});

test.each([true, false])(
  "what was selected before the editor came is replaced in it",
  (isUntouched) => {
    const { vm, listeners } = open("<h1>Boat</h1><p>The ferry leaves</p>");
    // Counted in the words, "ferry" runs from 10 to 15, both line ends included. Untouched words
    // only get the selection; others are loaded again and reported at once.
    vm.goOn({ before: "", words: "Boat\n\nThe ferry leaves", start: 10, end: 15, isUntouched });
    expect(listeners.onContentChanged).toHaveBeenCalledTimes(isUntouched ? 0 : 1);
    const { state, view } = vm.text!.editor;
    view.dispatch(state.tr.insertText("tide"));
    expect(vm.getText().content).toBe("<p>The tide leaves</p>");
    vm.end();
  },
);

test.each(["<p>Blue</p><p>&nbsp;</p><p>Boat</p>", "<p>&nbsp;</p><p>Blue boat</p>"])(
  "whoever waits at the end of %s goes on there, however its empty lines were shown",
  (content) => {
    const { vm } = open(content, { showTitleInEditor: false });
    const { words } = toGoOn(content);
    vm.focus();
    vm.goOn({ before: "", words, start: words.length, end: words.length, isUntouched: true });
    vm.insertText("s");
    expect(vm.getText().content).toBe(content.replace(/<\/p>$/, "s</p>"));
    // Two signs before the old end, between "Bo" and "at". Without isUntouched the words are
    // loaded anew, so their empty lines must be counted rightly once more.
    const place = words.length - 2;
    vm.goOn({ before: "", words: `${words}s`, start: place, end: place });
    vm.insertText("-");
    expect(vm.getText().content).toMatch(/[Bb]o-ats<\/p>$/);
    vm.end();
  },
);

test("an emoji stands behind a text in which nobody has been yet", () => {
  const { vm } = open("<p>See you</p>", { showTitleInEditor: false });
  // Nobody has focused it, so the insertion itself first moves the cursor to the end.
  vm.insertText("🙂");
  expect(vm.getText().content).toBe("<p>See you🙂</p>");
  vm.end();
});

test("what was written before the editor came is told to whoever has seen the editor without it", () => {
  const { vm, listeners } = open("");
  vm.goOn({ before: "", words: "Boat" });
  const text = expect.objectContaining({ optionalTitle: "Boat" });
  expect(listeners.onContentChanged).toHaveBeenLastCalledWith(text);
  vm.end();
});

test.each([
  ["a cell", "<table><tr><td>Gate 4</td></tr></table>", "Gate 4: open"],
  [
    "a line of an editor like this one",
    '<p data-pm-slice="1 1 []">Gate 4<br></p>',
    "Gate 4<br>: open",
  ],
])("as plain text too, %s is pasted with the lines that it had", (_, html, pasted) => {
  const { vm } = open("<h1>Boat</h1><p>: open</p>", { pasteAsPlainText: true });
  vm.text!.editor.commands.setTextSelection(vm.text!.titleEnd + 2);
  // The cell's last line end is cut off before pasting. Markup with data-pm-slice comes from an
  // editor, so there it stays and becomes the break.
  const copied: Record<string, string> = { "text/html": html, "text/plain": "Gate 4\r\n" };
  const clipboardData = { getData: (type: string) => copied[type] };
  vm.text!.editor.view.dom.dispatchEvent(Object.assign(new Event("paste"), { clipboardData }));
  expect(vm.getText().content).toBe(`<p>${pasted}</p>`);
  vm.end();
});

test.each([
  { typed: "Boat\nIt is blue,\nand new.  So\n\nsail", showTitleInEditor: true },
  { typed: "It is blue,\nand new.  So\n\nsail", showTitleInEditor: false },
])("wherever the editor comes in between, nothing of $typed is lost", ({ typed, ...props }) => {
  for (let count = 1; count <= typed.length; count++) {
    const { vm } = open("", props);
    // Without start and end the cursor goes behind all the words, where the remaining signs are
    // typed. With a count of 4, "Boat" comes early and Enter is the first key.
    vm.goOn({ before: "", words: typed.slice(0, count) });
    const { editor } = vm.text!;
    for (const sign of typed.slice(count)) {
      if (sign === "\n") press("Enter", editor.view);
      else editor.view.dispatch(editor.state.tr.insertText(sign));
    }
    const { doc } = editor.state;
    // Breaks and borders of paragraphs both read as a line end here, and hard blanks as plain
    // ones, so only lost or moved words can differ.
    const words = doc.textBetween(0, doc.content.size, "\n", "\n").replaceAll("\u00a0", " ");
    // An empty line may become the space between two paragraphs.
    expect(words.replace(/\n+/g, "\n"), `after ${count} signs`).toBe(typed.replace(/\n+/g, "\n"));
    vm.end();
  }
});
