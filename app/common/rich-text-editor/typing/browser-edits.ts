import { Extension } from "@tiptap/core";
import { Plugin } from "@tiptap/pm/state";
import type { EditorView } from "@tiptap/pm/view";

/** Changes without a key, which browsers would make in their own way. */
export const BrowserEdits = Extension.create({
  name: "browserEdits",
  priority: 2000,
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleDOMEvents: {
          beforeinput(view, event) {
            const isTaken = isUndoneUnseen(view, event) || isJoined(view, event);
            if (isTaken) event.preventDefault();
            return isTaken;
          },
        },
      },
    }),
  ],
});

/** While a text in another language shows, browsers undo what was written last in this one. */
const isUndoneUnseen = ({ dom }: EditorView, { inputType }: InputEvent) =>
  inputType.startsWith("history") && !dom.offsetParent;

/** Keyboards of phones delete without a key. At the beginning of a block, the editor knows what to join. */
function isJoined(view: EditorView, { inputType }: InputEvent): boolean {
  const { empty, $from } = view.state.selection;
  if (inputType !== "deleteContentBackward" || !empty || $from.parentOffset > 0) return false;
  const key = new KeyboardEvent("keydown", { key: "Backspace", keyCode: 8 });
  return view.someProp("handleKeyDown", (handle) => handle(view, key)) ?? false;
}
