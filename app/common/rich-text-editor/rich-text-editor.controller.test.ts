import { expect, test, vi } from "vitest";
import { RichTextEditorController } from "./rich-text-editor.controller";

test("whoever comes back to a text below a title goes on where he was", () => {
  const listeners = {
    onContentDirty: vi.fn(),
    onContentChanged: vi.fn(),
    onEnterPressed: vi.fn(),
    onFileDropAndClipboardInput: vi.fn(),
    onUploading: vi.fn(),
    onFocus: vi.fn(),
  };
  const content = "<h1>Boat</h1><p>Blue</p>";
  const vm = new RichTextEditorController({ showTitleInEditor: true, content }, listeners);
  vm.open(document.body.appendChild(document.createElement("div")));
  const { editor, titleEnd } = vm.text!;
  vm.focus();
  expect(editor.state.selection.from).toBe(titleEnd);
  editor.commands.setTextSelection(titleEnd + 4);
  editor.view.dom.blur();
  vm.focus();
  expect(editor.state.selection.from).toBe(titleEnd + 4);
  vm.end();
});
