import { expect, test, vi } from "vitest";
import { RichTextEditorController } from "./rich-text-editor.controller";

function open(content: string) {
  const listeners = {
    onContentDirty: vi.fn(),
    onContentChanged: vi.fn(),
    onEnterPressed: vi.fn(),
    onFileDropAndClipboardInput: vi.fn(),
    onUploading: vi.fn(),
    onFocus: vi.fn(),
  };
  const vm = new RichTextEditorController({ showTitleInEditor: true, content }, listeners);
  vm.open(document.body.appendChild(document.createElement("div")));
  return { vm, listeners };
}

test("whoever comes back to a text below a title goes on where he was", () => {
  const { vm } = open("<h1>Boat</h1><p>Blue</p>");
  const { editor, titleEnd } = vm.text!;
  vm.focus();
  expect(editor.state.selection.from).toBe(titleEnd);
  editor.commands.setTextSelection(titleEnd + 4);
  editor.view.dom.blur();
  vm.focus();
  expect(editor.state.selection.from).toBe(titleEnd + 4);
  vm.end();
});

test("what was written before the editor came is told to whoever has seen the editor without it", () => {
  const { vm, listeners } = open("");
  vm.goOn({ before: "", words: "Boat", cursor: 4 });
  const text = expect.objectContaining({ optionalTitle: "Boat" });
  expect(listeners.onContentChanged).toHaveBeenLastCalledWith(text);
  vm.end();
});
