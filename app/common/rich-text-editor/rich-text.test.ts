// @vitest-environment jsdom
import { afterEach, expect, test } from "vitest";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import { isCleared, withTitle } from "@/common/rich-text/title";
import { Config } from "@/config";
import { provide } from "@/registry";
import { sendPicture } from "./insert-pictures";
import { cleanForeignText } from "./paste/foreign-text";
import { plainTextToHtml } from "./paste/plain-text";
import { withoutTables } from "./paste/without-tables";
import { RichText, type RichTextOptions } from "./rich-text";
import { sampleTexts } from "./text/sample-texts";
import { withClass, withStyle } from "./text/stored-attributes";
import { pictureAt, placeInFigure, placeInLine } from "./toolbar/picture-changes";
import { alignment, codeBlock, indent, line, quote } from "./toolbar/text-tools";

/**
 * The tests drive a real editor in jsdom and compare what it stores with the HTML that went in, or
 * give HTML directly to the functions that clean it for pasting. A test calls open, which puts its
 * editor into this one variable; select, type, press, copied and paste then work on that editor's
 * current state, and the result is read from html or parts. After a test the editor is destroyed,
 * so a test that opens a second one has to destroy the first itself. Tests of the pure functions
 * open none and leave the former editor in the variable.
 */
let text: RichText;
afterEach(() => {
  text.destroy();
  // One test sets this flag on the shared configuration, so it is put back here; otherwise every
  // later test would run as if on Android.
  Config.OS.isBrowserAndroid = false;
});

/**
 * The options of a test come last and so can replace the address of the app, which decides whether
 * a link counts as one of the app's own.
 */
function open(html: string, options: Partial<RichTextOptions> = {}): RichText {
  const place = document.body.appendChild(document.createElement("div"));
  text = new RichText(place, html, { ownAddress: "https://app.corvane.example", ...options });
  return text;
}

/** Selects a word, or puts the cursor behind the text. */
function select(word?: string): void {
  const { commands, state } = text.editor;
  if (!word) return void commands.focus("end");
  // The walk doesn't stop at a hit, so the last text node that contains the word wins, with the
  // first place in that node. In "one two" the node starts at 1 and "two" at index 4, which
  // selects 5 to 8. Upper and lower case differ, and a word that is split by marks isn't found,
  // which leaves the selection as it was.
  state.doc.descendants((node, position) => {
    const from = node.isText ? node.text!.indexOf(word) : -1;
    if (from < 0) return;
    commands.setTextSelection({ from: position + from, to: position + from + word.length });
  });
}

/** As a keyboard does. */
function type(sign: string): void {
  // Input rules hear of typed text only through handleTextInput. Its first handler that returns
  // true has dealt with the sign itself; only if none does, the sign replaces the selection as
  // plain text.
  const { view } = text.editor;
  const { from, to } = view.state.selection;
  const insert = () => view.state.tr.insertText(sign);
  const isTaken = view.someProp("handleTextInput", (take) => take(view, from, to, sign, insert));
  if (!isTaken) view.dispatch(insert());
}

/**
 * Only the key handlers of the editor run. jsdom adds no action of its own, so a key that nobody
 * handles changes nothing.
 */
function press(key: string): void {
  const { view } = text.editor;
  view.someProp("handleKeyDown", (handle) => handle(view, new KeyboardEvent("keydown", { key })));
}

/**
 * The serializer of the clipboard marks its first element with data-pm-slice, by which a later
 * paste recognises content of an editor and knows how deep the copy was cut open.
 */
function copied(): string {
  const { view } = text.editor;
  return view.serializeForClipboard(view.state.selection.content()).dom.innerHTML;
}

const paste = (html: string) =>
  text.editor.view.pasteHTML(html, new Event("paste") as ClipboardEvent);

test.each(sampleTexts)("untouched, it comes back as it was: $name", ({ html, hasTitle }) => {
  open(html, { hasTitle });
  expect(text.html).toBe(html);
  // Also what stands beside a change.
  if (hasTitle || html.includes("{###") || !/<p>(?!&nbsp;)[^<]*<\/p>$/.test(html)) return;
  // Only a text whose last paragraph holds plain words gets here. The cursor at the end then
  // stands directly before the closing tag, and that is where the replacement in the expectation
  // puts the sign.
  select();
  text.insertText("!");
  expect(text.html).toBe(html.replace(/<\/p>$/, "!</p>"));
});

// Line ends between the loose words become breaks in one paragraph. The last one has nothing
// behind it and makes no line, so the sign lands right behind "friend".
test("lines that end without a tag stay lines when a word is changed", () => {
  open("Dear all,\nbring <b>a cake</b>\nand a friend\n");
  select();
  text.insertText("!");
  expect(text.html).toBe("<p>Dear all,<br>bring <strong>a cake</strong><br>and a friend!</p>");
});

test("its name and its placeholder follow a change of language, what was written stands", () => {
  let word = "Write a comment";
  open("", { label: () => word, placeholder: () => word });
  const { dom } = text.editor.view;
  const shown = () => [dom.getAttribute("aria-label"), dom.querySelector("p")?.dataset.placeholder];
  expect(shown()).toEqual([word, word]);
  // Label and placeholder are functions that read this variable, so the new word shows only once
  // translate has asked them again.
  word = "Napisz komentarz";
  text.translate();
  expect(shown()).toEqual([word, word]);
  text.insertText("Cześć");
  text.translate();
  expect(text.html).toContain("Cześć");
});

// The word stays selected through all the calls, so each of them works on "two". Both styles share
// one span, and the span goes when the last of them is set to null.
test("what somebody writes is stored with the marks of old", () => {
  open("<p>one two</p>");
  select("two");
  text.styleText("color", "hsl(0, 75%, 60%, 100%)");
  text.styleText("font-family", "Courier");
  expect(text.html).toBe(
    '<p>one <span style="color:hsl(0, 75%, 60%, 100%);font-family:Courier;">two</span></p>',
  );
  text.styleText("color", null);
  text.styleText("font-family", null);
  text.styleBlocks(["paragraph"], (stored) => withClass(stored, /^notice/, "notice-warning"));
  text.editor.commands.toggleBold();
  expect(text.html).toBe('<p class="notice-warning">one <strong>two</strong></p>');
  // Clearing takes the class of the paragraph along, and an empty line is stored with a firm blank
  // in it.
  text.editor.commands.clearContent();
  expect(text.html).toBe("<p>&nbsp;</p>");
});

// A single paragraph gives only its words to the line and doesn't take over the bold type of what
// it replaces. Blocks can't stand within a line, so they split the paragraph.
test("a selection is replaced in its line by one paragraph, and by blocks between", () => {
  open("<p>Please <strong>read this</strong> now</p><p>b</p>");
  select("read this");
  expect(text.selected).toBe("<p><strong>read this</strong></p>");
  text.replaceSelection("<p>do <em>that</em></p>");
  expect(text.html).toBe("<p>Please do <em>that</em> now</p><p>b</p>");
  select("that");
  text.replaceSelection("<h2>H</h2><ul><li>1</li></ul>");
  expect(text.html).toContain("<h2>H</h2><ul><li>1</li></ul>");
});

// The sign "<" in the title has to survive being written into HTML and read back. Loading starts a
// new history: undo right after it must not bring the former text into view.
test("title and text come apart, and nothing brings back the text before", () => {
  open(withTitle("Party <3", "<p>Body</p>"), { hasTitle: true });
  expect(text.parts).toEqual({ title: "Party <3", body: "<p>Body</p>" });
  text.load("");
  text.editor.commands.undo();
  expect(text.parts.title).toBe("");
  expect(isCleared(text.parts.body)).toBe(true);
});

// Signs are replaced only where they stand alone: 1/2 becomes a fraction before a blank, but not
// in 1/2/2027 or 11/2, and (c) stays as it is within an address. "24. " at the start of a line
// begins no list, and an address that is typed becomes no link.
test.each([
  ["Hi :)", "Hi 🙂"],
  ["Re:Order", "Re:Order"],
  ["Gate 2 -> 4, 3 <= 4", "Gate 2 → 4, 3 ≤ 4"],
  ["open -- from six --- to 1/2 nine", "open – from six — to ½ nine"],
  ["on 1/2/2027, and 11/2 x", "on 1/2/2027, and 11/2 x"],
  ["at https://a.example/b(c) (c)", "at https://a.example/b(c) ©"],
  ["24. May: write to ann@corvane.example ", "24. May: write to ann@corvane.example&nbsp;"],
])("%s is typed as %s, on a new line too", (typed, shown) => {
  open("<p></p>");
  select();
  // One sign at a time, because the rules see only what has been written so far. After "1/2", it
  // takes the next sign to tell a fraction from a date.
  for (const sign of typed) type(sign);
  expect(text.html).toBe(`<p>${shown}</p>`);
  text.destroy();
  // The firm blank only holds the empty second line open. It has to go with the first sign that is
  // typed, as the expected line doesn't have it.
  open("<p>Hi<br>&nbsp;</p>");
  select();
  for (const sign of typed) type(sign);
  expect(text.html).toBe(`<p>Hi<br>${shown}</p>`);
});

// The editor has no form of its own for 300 nested boxes, or for a comment and unquoted
// attributes. The body comes back letter for letter all the same, since only the title was
// changed.
test.each([
  `${"<div>".repeat(300)}<b>a</b>${"</div>".repeat(300)}`,
  "<!-- b --><P class=c title='d'>a</P>",
])("whatever it is like, a text stays as it was when its title is changed: %s", (body) => {
  open(withTitle("Party", body), { hasTitle: true });
  expect(text.editor.view.dom.textContent).toContain("a");
  // titleEnd is the position behind the last letter of the title: for "Party", 1 + 5 = 6.
  text.editor.commands.insertContentAt(text.titleEnd, "!");
  expect(text.parts).toEqual({ title: "Party!", body });
});

// The cursor at the end is in the body. The paragraph goes on in the line there, and the picture
// follows as a block below it; the pattern leaves open whether the blank before the words is kept.
test("what is put into a text that has a title lands in the text", () => {
  open(withTitle("Party", "<p>Bring </p>"), { hasTitle: true });
  select();
  text.replaceSelection("<p>a friend</p>");
  text.insertBlock('<figure class="image"><img src="https://example.org/a.png"></figure>');
  const { title, body } = text.parts;
  expect(title).toBe("Party");
  expect(body).toMatch(/^<p>Bring ?a friend<\/p><figure class="image"><img src="[^"]*a.png">/);
});

// Pasting a copy of everything over everything changes nothing. Foreign words without a block
// become the title, without their bold type, and leave one empty line as the body.
test("what takes the place of everything begins in the title", () => {
  open(withTitle("Party", "<p>Body</p>"), { hasTitle: true });
  text.editor.commands.selectAll();
  paste(copied());
  expect(text.parts).toEqual({ title: "Party", body: "<p>Body</p>" });
  text.editor.commands.selectAll();
  paste("<b>Ship</b> party");
  expect(text.parts).toEqual({ title: "Ship party", body: "<p>&nbsp;</p>" });
  text.editor.commands.selectAll();
  // The first letter replaces title and body together; the next ones show that the cursor stayed
  // in the title.
  for (const letter of "New") type(letter);
  expect(text.parts).toEqual({ title: "New", body: "<p>&nbsp;</p>" });
});

// Whether the first line ends with a break, a list item or a quote, its words become the title
// without marks. What remains keeps its own form and stands before the old body; a quote that is
// left empty disappears.
test.each([
  ["<b>Pa</b>rty<br>at six<br>in the hall", "<p>at six<br>in the hall</p>"],
  ["<ul><li>Party</li><li>at six</li></ul>", "<ul><li>at six</li></ul>"],
  ["<blockquote><p>Party</p></blockquote><p>at six</p>", "<p>at six</p>"],
])("of %s, the first line that is pasted into a title belongs to it", (pasted, below) => {
  open(withTitle("", "<p>Body</p>"), { hasTitle: true });
  text.editor.commands.focus(1);
  paste(pasted);
  expect(text.parts).toEqual({ title: "Party", body: `${below}<p>Body</p>` });
});

test("the words of a title go on behind what is pasted before them, and below a table", () => {
  open(withTitle("Party", "<p>Body</p>"), { hasTitle: true });
  // Position 1 is directly before the first letter of the title, so "Party" is what has to go on
  // behind the pasted words.
  text.editor.commands.focus(1);
  paste("<p>Gates</p><p>for the&nbsp;</p>");
  expect(text.parts).toEqual({ title: "Gates", body: "<p>for the&nbsp;Party</p><p>Body</p>" });
  // One undo brings back the title and the cursor before it, and the next paste relies on both. A
  // table has no line in which "Party" could go on, so the word gets a paragraph below it.
  text.editor.commands.undo();
  paste("<p>Gates</p><table><tr><td>1</td></tr></table>");
  expect(text.parts.title).toBe("Gates");
  expect(text.parts.body).toMatch(/<td>1<\/td>.*<\/figure><p>Party<\/p><p>Body<\/p>$/);
});

// The history joins changes that follow each other quickly into one step. Paste and cut have to
// begin a new one, or undoing "b" would take "a" along.
test("whoever undoes what was pasted or cut keeps the words that were typed before", () => {
  open("<p></p>");
  select();
  type("a");
  text.editor.view.dom.dispatchEvent(new Event("cut"));
  paste("b");
  text.editor.commands.undo();
  expect(text.html).toBe("<p>a</p>");
});

// The copy comes from the heading that holds the title. In the body its words fill the empty line
// as a paragraph, and the firm blank that stood there goes.
test("the words of a title are no heading where they are pasted", () => {
  open(withTitle("Party", "<p>&nbsp;</p>"), { hasTitle: true });
  text.editor.commands.setTextSelection({ from: 1, to: text.titleEnd });
  const words = copied();
  text.editor.commands.focus("end");
  paste(words);
  expect(text.parts).toEqual({ title: "Party", body: "<p>Party</p>" });
});

// Only the words may come along: neither the caption nor its figure is created anew in the
// paragraph.
test("words that are copied from a caption go on in the line into which they are pasted", () => {
  const hall = '<figure class="image"><img src="x.png"><figcaption>The hall</figcaption></figure>';
  open(`${hall}<p>Meet in the</p>`);
  select("hall");
  const words = copied();
  select("the");
  paste(words);
  expect(text.html).toBe(`${hall}<p>Meet in hall</p>`);
});

// Delete at the end of the title must not draw the body up. Enter leads into the body and
// Backspace at its start back to the title, with nothing joined or left behind, so the two signs
// stand side by side whether an empty line, words or a picture follows.
test.each([
  "<p>&nbsp;</p>",
  "<p>Body</p>",
  '<figure class="image"><img src="https://example.org/a.png"></figure>',
])("a title stays apart from %s below it", (body) => {
  open(withTitle("Party", body), { hasTitle: true });
  text.editor.commands.focus(text.titleEnd);
  press("Delete");
  type("!");
  press("Enter");
  press("Backspace");
  type("?");
  expect(text.parts).toEqual({ title: "Party!?", body });
});

test("on Android, a new line without a key leads out of the title, too", () => {
  Config.OS.isBrowserAndroid = true;
  open(withTitle("Party", "<p>Body</p>"), { hasTitle: true });
  text.editor.commands.focus(text.titleEnd);
  // Without cancelable, preventDefault would have no effect and the check of defaultPrevented
  // below would fail. There is no keydown here, so the handlers for keys don't run.
  const event = new InputEvent("beforeinput", { inputType: "insertParagraph", cancelable: true });
  text.editor.view.dom.dispatchEvent(event);
  // The sign shows where the cursor went: to the start of the existing first paragraph, with no
  // new line before it.
  type("!");
  expect(event.defaultPrevented).toBe(true);
  expect(text.parts).toEqual({ title: "Party", body: "<p>!Body</p>" });
});

// An h1 at the start of the new text replaces the title; without one the old title stays and only
// the body changes. A text that was opened without a title is replaced whole, its heading
// included.
test("a whole text is replaced together with its title or, by one without, below it", () => {
  open(withTitle("Party", "<h2>When</h2><p>Body</p>"), { hasTitle: true });
  text.replaceAll("<p>Short</p>");
  expect(text.parts).toEqual({ title: "Party", body: "<p>Short</p>" });
  text.replaceAll("<h1>Feast</h1><ul><li>a</li></ul>");
  expect(text.parts).toEqual({ title: "Feast", body: "<ul><li>a</li></ul>" });
  text.destroy();
  open("<h2>When</h2><p>Body</p>");
  text.replaceAll("<p>Short</p>");
  expect(text.html).toBe("<p>Short</p>");
});

// The cursor moves into the first cell. The bold type that would go on behind "all" must not come
// along, which is why the cell is expected to hold a bare letter.
test("behind a marked word too, writing goes on in the table that was put in", () => {
  open("<p>Dear <strong>all</strong></p>");
  select();
  text.insertBlock('<figure class="table"><table><tr><td></td><td></td></tr></table></figure>');
  type("x");
  expect(text.html).toMatch(/^<p>Dear <strong>all<\/strong><\/p>.*<td>x<\/td>/);
});

// A rule can't stand inside a caption. It goes below the whole figure, and the selected word is
// neither replaced nor split off.
test("what is put in beside a caption stands below it, and leaves it whole", () => {
  const hall = '<figure class="image"><img src="x.png"><figcaption>The hall</figcaption></figure>';
  open(`${hall}<p>a</p>`);
  select("The");
  text.insertBlock("<hr>");
  expect(text.html).toBe(`${hall}<hr><p>a</p>`);
});

test("a table that is pasted among the words of a title or caption stands below them", () => {
  const hall = '<figure class="image"><img src="x.png"><figcaption>The hall</figcaption></figure>';
  open(withTitle("Party", `${hall}<p>a</p>`), { hasTitle: true });
  const table = "<table><tr><td>1</td><td>2</td></tr></table>";
  // The start of the title, and a place between "Par" and "ty": from both, the table becomes the
  // first block of the body and the title stays in one piece.
  for (const place of [1, text.titleEnd - 2]) {
    text.editor.commands.setTextSelection(place);
    paste(table);
    expect(text.parts.title).toBe("Party");
    expect(text.parts.body).toMatch(/^<figure class="table">.*<td>2<\/td>.*<img/);
    text.editor.commands.undo();
  }
  select("hall");
  // Makes the selection a mere cursor before "hall", so that the paste has nothing to replace.
  text.editor.commands.setTextSelection(text.editor.state.selection.from);
  paste(table);
  expect(text.parts.body).toMatch(/^<figure class="image">.*The hall<.*<td>2<\/td>.*<p>a<\/p>$/);
  // A selection inside one cell copies only its words, so "2" takes the place of "The" in the
  // caption and brings no table.
  select("2");
  const words = copied();
  select("The");
  paste(words);
  expect(text.parts.body).toContain("<figcaption>2 hall</figcaption>");
});

test("whoever deletes a picture, but only half of its caption, keeps the other half, and all by one undo", () => {
  const stored =
    '<p>a</p><figure class="image"><img src="x.png"><figcaption>The hall</figcaption></figure><p>b</p>';
  open(stored);
  // The range runs from before "a" over the picture to just before "hall". What is left of the
  // caption has no picture any more and becomes a paragraph, and that belongs to the same step of
  // the history as the deletion.
  text.editor.commands.setTextSelection({ from: 1, to: 10 });
  text.editor.commands.deleteSelection();
  expect(text.html).toBe("<p>hall</p><p>b</p>");
  text.editor.commands.undo();
  expect(text.html).toBe(stored);
});

// At the end of a line no empty paragraph follows the rule. In the middle the line is split, and
// the blank before "all" is made firm so that it still shows. From the title, the rule goes to the
// start of the body.
test.each([
  { word: "all", expected: "<p>Dear all</p><hr>" },
  { word: "Dear", expected: "<p>Dear</p><hr><p>&nbsp;all</p>" },
  { word: "long", expected: "<hr><p>Dear all</p>" },
])("what is put behind the selected word $word leaves it there", ({ word, expected }) => {
  open(withTitle("A long title", "<p>Dear all</p>"), { hasTitle: true });
  select(word);
  line().run(text, new Event("click"));
  expect(text.parts).toEqual({ title: "A long title", body: expected });
});

// Each row becomes a paragraph with its cells parted by a blank, and so does the caption. A break
// inside a cell turns into a blank too, as the row has to stay one line.
test("a table in a short text becomes lines", () => {
  const table =
    "<table><tr><th>Gate</th><th>Open</th></tr><tr><td>4</td><td>from six</td></tr></table>";
  expect(withoutTables(`<p>a</p><figure class="table">${table}</figure>`)).toBe(
    "<p>a</p><p>Gate Open</p><p>4 from six</p>",
  );
  expect(withoutTables("<table><caption>c</caption><tr><td>a<br>b</td></tr></table>")).toBe(
    "<p>c</p><p>a b</p>",
  );
});

// The second item has to become a to-do list within the first item, not a plain list, and keep its
// own box to tick.
test("what the toolbar moves in stands below the item before it, in every list", () => {
  open('<ul class="to-do"><li><label><input type="checkbox"><span>a</span></label></li></ul>');
  select();
  text.editor.commands.splitListItem("taskItem");
  type("b");
  indent().run(text, new Event("click"));
  expect(text.html).toMatch(
    /^<ul class="to-do">.*a<.*<ul class="to-do">.*b<\/span><\/label><\/li><\/ul><\/li>/,
  );
});

// The tool is off only if no selected line can take an alignment. With everything selected it is
// on, but the style still passes over the line beside the tick.
test("the line beside a tick has no alignment, which would not be stored", () => {
  open(
    '<ul class="to-do"><li><label><input type="checkbox"><span>a</span></label></li></ul><p>b</p>',
  );
  select("a");
  expect(alignment().isOff!(text)).toBe(true);
  text.editor.commands.selectAll();
  expect(alignment().isOff!(text)).toBe(false);
  text.styleBlocks(["paragraph"], (stored) => withStyle(stored, "text-align", "center"));
  const lines = [...text.editor.view.dom.querySelectorAll("p")];
  expect(lines.map(({ style }) => style.textAlign)).toEqual(["", "center"]);
});

// The start is the lowest number here: three items from 5 begin with 5 + 3 - 1 = 7 and count down.
// The numbers are read from the items as shown, not from the stored text.
test("a reversed list from 5 shows 7, 6, 5", () => {
  open('<ol start="5" reversed="reversed"><li>a</li><li>b</li><li>c</li></ol>');
  const numbers = [...text.editor.view.dom.querySelectorAll("li")].map(({ value }) => value);
  expect(numbers.map(Number)).toEqual([7, 6, 5]);
});

test.each([
  { html: "<p>one</p><p>two</p>", quoted: "<blockquote><p>one</p><p>two</p></blockquote>" },
  {
    html: "<h1>Title</h1><p>one</p><ul><li>two</li></ul>",
    quoted: "<h1>Title</h1><blockquote>one<ul><li>two</li></ul></blockquote>",
    hasTitle: true,
  },
])("with everything selected, a quote comes and goes: $html", ({ html, quoted, hasTitle }) => {
  open(html, { hasTitle });
  text.editor.commands.selectAll();
  // This press clicks the button for quotes and hides the helper of the same name. The second
  // click can only work if the first leaves the quoted blocks selected.
  const press = () => quote().run(text, new Event("click"));
  press();
  expect(text.html).toBe(quoted);
  press();
  expect(text.html).toBe(html);
});

// Heading, paragraphs and the break all become line ends in a single box, while the title stays
// out of it. On the way back every line is a paragraph of its own: the heading and the break are
// not restored.
test("several paragraphs are one box of code, and paragraphs again", () => {
  open(withTitle("Party", "<h2>if (a) {</h2><p>&nbsp;b<br>c</p><p>}</p>"), { hasTitle: true });
  text.editor.commands.selectAll();
  codeBlock().run(text, new Event("click"));
  const code = "if (a) {\n\u00a0b\nc\n}".replace("\u00a0", "&nbsp;");
  const expected = `<pre><code class="language-plaintext">${code}</code></pre>`;
  expect(text.parts).toEqual({ title: "Party", body: expected });
  codeBlock().run(text, new Event("click"));
  expect(text.parts.body).toBe("<p>if (a) {</p><p>&nbsp;b</p><p>c</p><p>}</p>");
});

// With only "two" selected, the quote is cut there and "one" stays quoted. With everything
// selected, one click has to lift both quotes.
test("several quotes end together, and of one only what is selected", () => {
  open("<blockquote><p>one</p><p>two</p></blockquote><blockquote><p>three</p></blockquote>");
  select("two");
  quote().run(text, new Event("click"));
  const rest = "<blockquote><p>one</p></blockquote><p>two</p><blockquote><p>three</p></blockquote>";
  expect(text.html).toBe(rest);
  text.editor.commands.undo();
  text.editor.commands.selectAll();
  quote().run(text, new Event("click"));
  expect(text.html).toBe("<p>one</p><p>two</p><p>three</p>");
});

// A link to the app's own address, which open sets, stays plain and opens in place. Any other gets
// a target, and a rel that keeps the new page from reaching back to this one.
test("links lead out of the app in a page of their own", () => {
  open("<p>out in</p>");
  const link = (word: string, href: string) => {
    select(word);
    text.editor.commands.setLink({ href });
  };
  link("out", "https://example.org");
  link("in", "https://app.corvane.example/#/dashboard");
  expect(text.html).toBe(
    '<p><a target="_blank" rel="noopener noreferrer" href="https://example.org">out</a> ' +
      '<a href="https://app.corvane.example/#/dashboard">in</a></p>',
  );
});

// At the edge of a link the editor could put new text inside or outside. It has to be outside, or
// the link would grow with every sentence.
test("what is typed behind a link stands behind it", () => {
  open('<p>See <a href="https://app.corvane.example/#/tasks">here</a></p>');
  select();
  type("!");
  expect(text.html).toMatch(/>here<\/a>!<\/p>$/);
});

test("a text of another program reads as it did there, without its styles and pictures", () => {
  // Hidden parts and buttons vanish, boxes become paragraphs, and a weight of 700 becomes strong.
  // A picture turns into a link with its description as words, but one that stands for an emoji
  // turns into the emoji.
  const page =
    '<div style="color:red"><header><h2>Tyres <i style="display:none">x</i></h2></header><div>Now <span style="font-weight:700">new</span></div>' +
    '<figure><img src="https://a.example/b.png" alt="A tyre"><figcaption>Black</figcaption></figure><table width="9"><tr><td bgcolor="red">1</td></tr></table><button>Buy</button><p><img src="https://a.example/1f389.png" alt="🎉"></p></div>';
  expect(cleanForeignText(page)).toBe(
    '<h2>Tyres </h2><p>Now <strong>new</strong></p><p><a href="https://a.example/b.png">A tyre</a></p><p>Black</p>' +
      '<figure class="table"><table><tbody><tr><td>1</td></tr></tbody></table></figure><p>🎉</p>',
  );
  // The mark data-pm-slice tells that the copy comes from an editor, so even the class stays,
  // which a foreign text would lose.
  const ours = '<p data-pm-slice="1 1 []" class="notice">Mind</p>';
  expect(cleanForeignText(ours)).toBe(ours);
});

// A link whose words are its own address is kept as plain words. Otherwise a correction from "bo"
// to "jo" would change what is read, but not where the link leads.
test("an address is one to be corrected, stored or pasted, and links selected words", () => {
  open('<p>To <a href="mailto:bo@a.example">bo@a.example</a></p>');
  select("bo");
  text.insertText("jo");
  expect(text.html).toBe("<p>To jo@a.example</p>");
  text.destroy();
  open("<p></p>");
  text.editor.view.pasteText("https://a.example/b ", new Event("paste") as ClipboardEvent);
  paste('<a href="mailto:ann@a.example">ann@a.example</a>');
  expect(text.html).toBe("<p>https://a.example/b&nbsp;ann@a.example</p>");
  select("ann");
  // With words selected, a pasted address doesn't replace them but becomes their link.
  text.editor.view.pasteText("https://a.example/c", new Event("paste") as ClipboardEvent);
  expect(text.html).toMatch(/<a [^>]*href="https:\/\/a.example\/c">ann<\/a>@a/);
});

test("an empty line is one line, stored or pasted", () => {
  open("<p>a</p><p><br></p>");
  select();
  type("b");
  expect(text.html).toBe("<p>a</p><p>b</p>");
  // Browsers add this break to a copy as a mark of its edge, so it is no line. The two breaks
  // between the paragraphs are one empty line each, and the one within a paragraph stays.
  const edge = '<br class="Apple-interchange-newline">';
  expect(cleanForeignText(`<b><p>${edge}a</p><br><br><p>b<br>c</p><br></b>`)).toBe(
    "<b><p>a</p><p></p><p></p><p>b<br>c</p><br></b>",
  );
});

test("what Shift+Enter begins at the end of a paragraph is an empty line for everybody", () => {
  const stored = "<p>a<br>&nbsp;</p><p>b</p>";
  // The break that ends the stored paragraph shows no line. A new one at position 2, behind "a",
  // therefore gives one empty line, not two, and is stored with a firm blank that keeps it
  // visible.
  open("<p>a<br></p><p>b</p>");
  select("a");
  text.editor.commands.setTextSelection(2);
  text.editor.commands.setHardBreak();
  expect(text.html).toBe(stored);
  text.load(stored);
  text.editor.commands.setTextSelection(3);
  type("c");
  expect(text.html).toBe("<p>a<br>c</p><p>b</p>");
  // Nobody has written there yet.
  select();
  // At the very end of the text the new line isn't stored as long as it is empty, unlike the one
  // in the first paragraph above.
  text.editor.commands.setHardBreak();
  expect(text.html).toBe("<p>a<br>c</p><p>b</p>");
});

test("a line that is moved or pasted with its end runs into no other one", () => {
  open("<p>a<br>b<br>c</p>");
  // Here "a" lies at 1 to 2, its break at 2 to 3, "b" at 3 to 4 and the next break at 4 to 5, so
  // the copy is "b" together with the end of its line.
  text.editor.commands.setTextSelection({ from: 3, to: 5 });
  const line = copied();
  text.editor.commands.deleteSelection();
  text.editor.commands.setTextSelection(1);
  paste(line);
  expect(text.html).toBe("<p>b<br>a<br>c</p>");
  // The line end of the pasted text counts as one break, even though it is written with two signs.
  const pasteText = () => text.editor.view.pasteText("d\r\n", new Event("paste") as ClipboardEvent);
  pasteText();
  expect(text.html).toBe("<p>b<br>d<br>a<br>c</p>");
  // Behind the last words, there is none, and no empty one comes.
  select("c");
  // The copied break would open an empty line behind the last words, so it is dropped and "e"
  // follows "b" directly. When "a" is replaced, the break that is already there must not be
  // doubled.
  paste(line);
  type("e");
  select("a");
  pasteText();
  expect(text.html).toBe("<p>b<br>d<br>d<br>be</p>");
});

// Browsers don't show a break at the end of a block, not even inside a mark or before white space.
// It may not turn into an empty line when the words before it change.
test.each([
  ["<h2>a<br></h2>", "<h2>ab</h2>"],
  ["<p><strong>a<br></strong>\n</p>", "<p><strong>ab</strong></p>"],
  ["<div>a<br></div>", "<div>ab</div>"],
])("the break at the end of %s shows no line, also behind a change", (stored, changed) => {
  open(`${stored}<p>c</p>`);
  select("a");
  text.insertText("ab");
  expect(text.html).toBe(`${changed}<p>c</p>`);
});

test("a word processor's lists and marks stay", () => {
  // The level gives the depth and the sign the kind of list: "1." makes a numbered one, the dot a
  // bulleted one. The sign itself is then left out of the words.
  const item = (level: number, sign: string, words: string) =>
    `<p class=MsoListParagraph style='mso-list:l0 level${level} lfo1'><![if !supportLists]><span>${sign}</span><![endif]>${words}<o:p></o:p></p>`;
  const page = `<p class=MsoNormal>Be <span style='color:#C00000;font-weight:bold'>early</span></p>${item(1, "1.", "One")}${item(2, "·", "Deep")}`;
  expect(cleanForeignText(page)).toBe(
    '<p>Be <span style="color:rgb(192, 0, 0);"><strong>early</strong></span></p><ol><li>One<ul><li>Deep</li></ul></li></ol>',
  );
});

// What counts is how the copy looked: kept line ends become breaks, indents firm blanks, and an
// empty box one empty line. Boxes side by side in a flex row are no lines and get a blank between
// them, while code keeps plain line ends.
test.each([
  [
    "a message",
    '<span style="white-space:pre-wrap">a\nb\n\n  c</span>',
    "<p>a<br>b<br><br>&nbsp; c</p>",
  ],
  ["boxes", "a<div><br></div><div>b<br></div>", "<p>a</p><p></p><p>b</p>"],
  [
    "an address",
    '<p><span style="display:block">a</span><span style="display:block">b</span></p>',
    "<p>a<br>b</p>",
  ],
  ["code", "<pre><div>a</div><div><br></div><div>b<br>  c</div></pre>", "<pre>a\n\nb\n  c</pre>"],
  ["a card", '<div style="display:flex"><b>a</b><b>b</b></div>', "<p><b>a</b> <b>b</b> </p>"],
  [
    "blank boxes",
    "a<p>b</p>\n<div>&nbsp;</div><div>&nbsp;</div>",
    "<p>a</p><p>b</p><p></p><p></p>",
  ],
  ["an empty paragraph", "<p>a</p><p><br>\n</p><p>b</p>", "<p>a</p><p>\n</p><p>b</p>"],
])("the lines of %s are pasted as they were", (_, copied, pasted) => {
  expect(cleanForeignText(copied)).toBe(pasted);
});

// The class tells a blank that the browser changed from one that somebody wrote as firm, so only
// the former is turned back.
test("blanks that a browser has made firm for the copy are plain ones", () => {
  const copied = 'at<span class="Apple-converted-space">\u00a0</span><b>six</b>';
  expect(cleanForeignText(copied)).toBe("<p>at <b>six</b></p>");
});

test("loose words beside a pasted block don't run together", () => {
  open("");
  paste("<h2>Gates</h2><b>North</b> <i>South</i>");
  expect(text.html).toBe("<h2>Gates</h2><p><strong>North</strong> <em>South</em></p>");
});

// A plain blank at the edge of a paragraph would be lost, so it is made firm if the plain text of
// the copy, the second argument, has one there too. Preformatted text keeps its blanks anyway.
test("a blank at the edge of a copy parts its words from those beside them", () => {
  expect(cleanForeignText("<i>at <b>six</b> </i>", "at six ")).toBe(
    "<p><i>at <b>six</b>&nbsp;</i></p>",
  );
  expect(cleanForeignText("<i> six</i>", " six")).toBe("<p><i>&nbsp;six</i></p>");
  expect(cleanForeignText("six<span>&nbsp;</span>", "six ")).toBe("<p>six&nbsp;</p>");
  expect(cleanForeignText("<pre> six</pre>", " six")).toBe("<pre> six</pre>");
});

test("a copy of a word processor brings no empty line along", () => {
  expect(cleanForeignText("\n<style></style>\n<p>a</p>")).toBe("<p>a</p>");
});

// In HTML a line end without a style is a mere blank. Only the plain text shows whether it was a
// line: with a line end there it becomes a break, without one it stays white space.
test("lines without a style are kept where the plain text has them, too", () => {
  const copied = "<span>Dear\nall</span>";
  expect(cleanForeignText(copied, "Dear\r\nall")).toBe("<p>Dear<br>all</p>");
  expect(cleanForeignText(copied, "Dear all")).toBe("<p>Dear\nall</p>");
});

test("levels and numbers of pasted headings and lists are those that were copied", () => {
  const item = (tag: string, sign: string, words: string, list = "l0 level1 lfo1") =>
    `<${tag} style='mso-list:${list}'><![if !supportLists]>${sign}<![endif]>${words}</${tag}>`;
  // The paragraph "b" interrupts the list, so "c" goes on in a second one that starts with 2. A
  // heading with a number is no list item and keeps the number among its words.
  const steps = `${item("h1", "1.2", "Steps")}${item("p", "1.", "a")}<p>b</p>${item("p", "2.", "c")}`;
  expect(cleanForeignText(steps)).toBe(
    '<h2>1.2 Steps</h2><ol><li>a</li></ol><p>b</p><ol start="2"><li>c</li></ol>',
  );
  // Going from level 1 to level 3 nests only one list deeper. "d" returns to the first list, while
  // "e" belongs to another one and starts anew, although it has the same level.
  const bullets = item("p", "·", "b", "l1 level3 lfo2") + item("p", "·", "c", "l1 level3 lfo2");
  const others = item("p", "2.", "d") + item("p", "1.", "e", "l2 level1 lfo3");
  expect(cleanForeignText(item("p", "1.", "a") + bullets + others)).toBe(
    "<ol><li>a<ul><li>b</li><li>c</li></ul></li><li>d</li></ol><ol><li>e</li></ol>",
  );
  expect(cleanForeignText('<p role="heading" aria-level="2">Part</p>')).toBe("<h2>Part</h2>");
  // Here each item is copied in a list of its own, and only the level on the item tells how they
  // belong together. Neighbours are joined again: "b" and "c" below "a", then "d" beside it.
  const alone = (level: number, words: string) =>
    `<div><ul><li data-aria-level="${level}">${words}</li></ul></div>`;
  expect(cleanForeignText(alone(1, "a") + alone(2, "b") + alone(2, "c") + alone(1, "d"))).toBe(
    "<ul><li>a<ul><li>b</li><li>c</li></ul></li><li>d</li></ul>",
  );
});

// The reference to a remark, its sign and the list of remarks are dropped. The number of a note
// stays as a word but loses its link, whose target isn't part of the copy.
test("remarks on a document stay there, as do the places to which its notes lead", () => {
  const remark = "<span style='mso-special-character:comment'>&nbsp;</span>";
  const copied = `<p>a<a href="#_msocom_1">[B1]</a>${remark}<a href="#n1">1</a></p>`;
  const remarks = "<div style='mso-element:comment-list'><p>No!</p></div>";
  expect(cleanForeignText(copied + remarks)).toBe("<p>a1</p>");
});

test("a single cell is pasted as its words", () => {
  expect(cleanForeignText("<table><tr><td>a</td></tr></table>")).toBe("<p>a</p>");
  // A caption is more than the words of one cell, so this table is kept.
  const named = "<table><caption>Gate</caption><tbody><tr><td>a</td></tr></tbody></table>";
  expect(cleanForeignText(named)).toContain(named);
});

test("the caption inside an old table is no row", () => {
  const table = "<table><caption>Towns</caption><tbody><tr><td>a</td></tr></tbody></table>";
  open(`${table}<p>b</p>`);
  select("a");
  type("c");
  expect(text.html).toBe(`${table.replace(">a<", ">c<")}<p>b</p>`);
  expect(text.editor.view.dom.querySelector("caption")?.textContent).toBe("Towns");
});

// Once a row of plain cells stands above it, the row of headings is no longer the first. It can't
// be stored in a thead then, so all rows go into the tbody.
test("a row above the headings stays there", () => {
  open("<table><thead><tr><th>a</th></tr></thead><tbody><tr><td>b</td></tr></tbody></table>");
  select("a");
  text.editor.commands.addRowBefore();
  expect(text.html).toMatch(/^<table><tbody><tr>.*<tr><th>a<\/th><\/tr><tr>.*<\/tbody><\/table>$/);
});

// An address with blob: is only valid in this page, so the figure is left out of the stored text
// although the editor shows it. The "b" lands in the line behind it.
test("a picture that is still being sent is not stored yet", () => {
  open("<p>a</p>");
  select();
  text.insertBlock('<figure class="image"><img src="blob:x"></figure>');
  text.editor.commands.insertContent("b");
  expect(text.html).toBe("<p>a</p><p>b</p>");
});

test("a picture that is cut while it is being sent has its address when it is pasted", async () => {
  // Holds the resolve function of the upload, so the test itself decides when the picture has
  // arrived. It is set once uploadDocuments is called.
  let arrive!: (sent: object[]) => void;
  const uploadDocuments = () => new Promise<object[]>((resolve) => (arrive = resolve));
  provide(UploadDocumentService, { uploadDocuments } as unknown as UploadDocumentService);
  URL.revokeObjectURL = () => {};
  open("<p>a</p>");
  select();
  text.insertBlock('<figure class="image"><img src="blob:cut"></figure>');
  const owner = { embeddedType: "embedded-type-channel", channelId: "c1" } as const;
  const sending = sendPicture(text, new File([], "a.png"), "blob:cut", owner);
  // The paragraph with its one letter takes positions 0 to 3, so the figure begins at 3.
  text.editor.commands.setNodeSelection(3);
  const cut = copied();
  text.editor.commands.deleteSelection();
  paste(cut);
  expect(text.editor.view.dom.querySelector("img")!.src).toBe("blob:cut");
  // When the upload ends, the picture is nowhere in the text. Its final address has to be
  // remembered for the temporary one, as the cut HTML still names blob:cut.
  text.editor.commands.clearContent();
  arrive([{ document: { galleryId: "g1" } }]);
  await sending;
  paste(cut);
  expect(text.html).toMatch(/<figure class="image"><img src="http[^"]*c1[^"]*g1"><\/figure>/);
});

// The line below a closing picture can be written in, but is stored only when it has words.
// Loading the stored text again must offer that line anew.
test("a text ends with its picture, and goes on behind it when somebody writes there", () => {
  const figure = '<figure class="image"><img src="https://example.org/a.png"></figure>';
  open("<p>a</p>");
  select();
  text.insertBlock(figure);
  expect(text.html).toBe(`<p>a</p>${figure}`);
  text.load(text.html);
  select();
  type("b");
  expect(text.html).toBe(`<p>a</p>${figure}<p>b</p>`);
});

// The copy replaces the selected block with itself and the cursor goes behind it, so "b" comes
// before "a". Typing on a selected block doesn't replace it either: "c" and then "d" each land at
// the start of the line below.
test.each([
  '<figure class="image"><img src="https://example.org/a.png"></figure>',
  '<iframe src="https://www.youtube.com/embed/a"></iframe>',
])("copied and pasted, %s is what it was, and writing goes on behind it", (block) => {
  open(`${block}<p>a</p>`);
  text.editor.commands.setNodeSelection(0);
  paste(copied());
  type("b");
  expect(text.html).toBe(`${block}<p>ba</p>`);
  // Backspace leads back to it.
  text.editor.commands.setNodeSelection(0);
  type("c");
  text.editor.commands.setNodeSelection(0);
  text.insertText("d");
  expect(text.html).toBe(`${block}<p>dcba</p>`);
});

// Behind a whole table the cursor stands in a new line below it. Words pasted into a cell stay in
// the cell, and what is typed next takes on their italics.
test("whoever has pasted a table writes on below it, and in its cells where they paste words", () => {
  open("<p>a</p>");
  select();
  paste("<table><tr><td>1</td><td>2</td></tr></table>");
  type("b");
  select("2");
  paste("<i>3</i>");
  type("c");
  expect(text.html).toBe(
    '<p>a</p><figure class="table"><table><tbody><tr><td>1</td><td><em>3c</em></td></tr></tbody></table></figure><p>b</p>',
  );
});

// The line for "b" has to be made between the two tables; the cursor must not slip into the first
// cell of the lower one.
test("whoever has pasted a table above another one writes on between them", () => {
  open("<p>Gates</p><table><tr><td>1</td></tr></table><p>a</p>");
  select("Gates");
  text.editor.commands.setTextSelection(text.editor.state.selection.to);
  paste("<table><tr><td>2</td><td>3</td></tr></table>");
  type("b");
  expect(text.html).toMatch(/^<p>Gates<\/p>.*<td>3<\/td>.*<p>b<\/p>.*<td>1<\/td>.*<p>a<\/p>$/);
});

test("words behind a pasted table don't go on in its last cell, in which the copy ended", () => {
  open("<p>Gates</p><table><tr><td>1</td></tr></table><p>one two</p>");
  // The range ends at 12, inside the cell behind "1", so the copy is open at that end. Pasted
  // before "two", that open end must not take in the words that follow: they get a paragraph below
  // the table.
  text.editor.commands.setTextSelection({ from: 1, to: 12 });
  const gates = copied();
  select("two");
  text.editor.commands.setTextSelection(text.editor.state.selection.from);
  paste(gates);
  type("X");
  expect(text.html).toMatch(/<p>one Gates<\/p>.*<td><p>1<\/p><\/td>.*<p>Xtwo<\/p>$/);
});

// The words of the first item, with their break, continue the line. The item itself is gone then,
// so its inner list moves up a level and forms one list with "tea".
test("a list that is pasted behind words goes on in their line, also below a title", () => {
  open(withTitle("Party", "<p>Bring</p>"), { hasTitle: true });
  select();
  paste("<ul><li>: cake,<br>sweet<ul><li>plates</li></ul></li><li>tea</li></ul>");
  expect(text.parts.body).toBe("<p>Bring: cake,<br>sweet</p><ul><li>plates</li><li>tea</li></ul>");
});

// The tick, the nesting and the kind of list all have to survive both the way through the
// clipboard and a text that was emptied in between.
test("a to-do list is the same where it is pasted", () => {
  const item = (words: string, mark = "", inner = "") =>
    `<li><label><input type="checkbox"${mark}><span>${words}</span></label>${inner}</li>`;
  const inner = `<ul class="to-do">${item("b")}</ul>`;
  const list = `<ul class="to-do">${item("a", ' checked="checked"', inner)}${item("c")}</ul>`;
  open(`${list}<p>d</p>`);
  text.editor.commands.selectAll();
  const all = copied();
  text.load("<p></p>");
  text.editor.commands.selectAll();
  paste(all);
  expect(text.html).toBe(`${list}<p>d</p>`);
});

// Width and its class move along with the picture, but the side style is lost in the line and the
// caption becomes words. The way back doesn't restore the caption: its words stay in the paragraph
// above the new figure.
test("a picture goes into a line, and into a figure of its own", () => {
  const stored =
    '<p>a</p><figure class="image image_resized image-style-side" style="width:50%;"><img src="x.png"><figcaption>Hall</figcaption></figure>';
  open(stored);
  text.editor.commands.setNodeSelection(3);
  placeInLine(text, pictureAt(text)!);
  const inLine = '<p>a</p><p><img class="image_resized" style="width:50%;" src="x.png"> Hall</p>';
  expect(text.html).toBe(inLine);
  // Looks for the picture afresh, since the change before has moved it; this works because that
  // change leaves it selected.
  placeInFigure(text, pictureAt(text)!);
  expect(text.html).toBe(
    '<p>a</p><p>&nbsp;Hall</p><figure class="image image_resized" style="width:50%;"><img src="x.png"></figure>',
  );
});

// The test compares the col elements as text, so the percentages may not be turned into pixels,
// neither after a change in a cell nor in the clipboard.
test("columns keep their widths, in whatever way they are written, also when they are copied", () => {
  const columns = '<colgroup><col width="30%"><col width="70%"></colgroup>';
  open(`<table>${columns}<tbody><tr><td>a</td><td>b</td></tr></tbody></table>`);
  select("a");
  text.insertText("c");
  expect(text.html).toContain(columns);
  text.editor.commands.selectAll();
  expect(copied()).toContain(columns);
});

test("a first row of headings is the head of its table", () => {
  open("<table><tbody><tr><td>a</td></tr><tr><td>b</td></tr></tbody></table>");
  select("a");
  text.editor.commands.toggleHeaderRow();
  expect(text.html).toContain(
    "<thead><tr><th>a</th></tr></thead><tbody><tr><td>b</td></tr></tbody>",
  );
});

// An empty line parts paragraphs and a single line end is a break. Four line ends are two partings
// with an empty paragraph between them, and those at the end leave one more. A text of one line
// gets no paragraph, and entities in it are escaped so that they read as typed.
test.each([
  ["a  b", "a &nbsp;b"],
  ["one\n\ntwo\nthree", "<p>one</p><p>two<br>three</p>"],
  ["one\n\n\n\n  two\n\n", "<p>one</p><p>&nbsp;</p><p>&nbsp;&nbsp;two</p><p></p>"],
  ["&lt;b> & {{1+1}}", "&amp;lt;b&gt; &amp; {{1+1}}"],
])("plain text %j is pasted as it reads", (plain, html) => {
  expect(plainTextToHtml(plain)).toBe(html);
});

// Only the film's frame is shown; the other is left out when it is loaded and when it is put in as
// a block.
test("a foreign page shows neither in a stored text nor in one that claims to come from an editor", () => {
  const frame = '<iframe style="position:fixed;inset:0" src="https://a.example/"></iframe>';
  const film = '<iframe src="https://www.youtube.com/embed/a"></iframe>';
  open(`<p>a</p>${frame}${film}`);
  const shown = () => [...text.editor.view.dom.querySelectorAll("iframe")].map(({ src }) => src);
  expect(shown()).toEqual(["https://www.youtube.com/embed/a"]);
  text.insertBlock(frame);
  expect(shown()).toHaveLength(1);
  // The mark of an editor's copy otherwise lets HTML through unchanged, but it doesn't spare this
  // frame.
  expect(cleanForeignText(`<p data-pm-slice="1 1 []">a</p>${frame}`)).not.toContain("iframe");
});
