import { Extension } from "@tiptap/core";

/**
 * Enter over several blocks deletes what is selected first. Without that it fails where the selection leads
 * from the beginning of a heading into a list.
 */
export const EnterOverBlocks = Extension.create({
  name: "enterOverBlocks",
  priority: 2000,
  addKeyboardShortcuts: () => ({
    Enter({ editor }) {
      const { $from, $to } = editor.state.selection;
      if (!$from.sameParent($to) && $from.parent.isTextblock) editor.commands.deleteSelection();
      // The usual handling goes on with what is left.
      return false;
    },
  }),
});
