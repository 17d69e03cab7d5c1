import { Extension } from "@tiptap/core";
import { Plugin } from "@tiptap/pm/state";
import type { EditorView } from "@tiptap/pm/view";
import { Config } from "@/config";

/** Changes without a key, which browsers would make in their own way. */
export const BrowserEdits = Extension.create({
  name: "browserEdits",
  priority: 2000,
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleDOMEvents: {
          beforeinput(view, event) {
            const isTaken = isUndoneUnseen(view, event) || isPressed(view, event);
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

/**
 * Keyboards of phones delete and begin new lines without a key. The editor knows what to join and what to begin; on
 * iPhones, it hears of new lines by itself.
 */
function isPressed(view: EditorView, { inputType }: InputEvent): boolean {
  const { empty, $from } = view.state.selection;
  const joins = inputType === "deleteContentBackward" && empty && $from.parentOffset === 0;
  const isAndroid = Config.OS.isAndroid || Config.OS.isBrowserAndroid;
  if (!joins && !(inputType === "insertParagraph" && isAndroid)) return false;
  const pressed = joins ? { key: "Backspace", keyCode: 8 } : { key: "Enter", keyCode: 13 };
  const key = new KeyboardEvent("keydown", pressed);
  return view.someProp("handleKeyDown", (handle) => handle(view, key)) ?? false;
}
