/*
 * Holds the tools that put something into the text: links, pictures, media, tables, emoji and
 * symbols, and the one that opens the AI. Links and media ask for an address in a dialog and
 * change the text once it is closed. Pictures, emoji, symbols and AI are left to functions that
 * the caller gives.
 */
import {
  mdiAutoFix,
  mdiEmoticonOutline,
  mdiImagePlusOutline,
  mdiLink,
  mdiOmega,
  mdiPlayBoxOutline,
  mdiTable,
} from "@quasar/extras/mdi-v7";
import type { Node } from "@tiptap/pm/model";
import { NodeSelection } from "@tiptap/pm/state";
import { t } from "@/base/language/texts";
import { openFileChooser } from "@/common/files/file-chooser";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { RichText } from "../rich-text";
import { embedMedia, plainLink } from "../text/media";
import type { Tool } from "./tool";

/** A link on what is selected; without a selection, the address itself stands there. */
export async function editLink(text: RichText): Promise<void> {
  const { editor } = text;
  const present = linkAt(text) ?? "";
  const address = await inject(VlModalService).showEditLink({
    title: t("rich-text-editor.tool.link"),
    address: present,
  });
  const chain = editor.chain().focus();
  // Null ends it with nothing but the focus returned. An empty address is an answer too and goes
  // on, because it takes a link away.
  if (address == null) return void chain.run();
  // Read after the dialog has closed: a transaction can only be applied to the state it was made
  // from.
  const { schema, selection, tr } = editor.state;
  if (selectedPicture(text)) {
    // The usual command passes by pictures that stand for themselves.
    const place = selection.from + 1;
    // The selection starts before the figure, so one further is the place before the picture. The
    // mark goes on that node, and the figure itself stays without it.
    if (address) tr.addNodeMark(place, schema.marks.link!.create({ href: address }));
    else tr.removeNodeMark(place, schema.marks.link!);
    editor.view.dispatch(tr);
    return;
  }
  // With the cursor somewhere in a link, the range grows to the whole of it, so that all its words
  // get the new address or lose the old one.
  if (present) chain.extendMarkRange("link");
  if (!address) chain.unsetLink().run();
  else if (selection.empty && !present) {
    // Without a selection there are no words that could carry the mark, so the address is inserted
    // as text that has it already.
    const marks = [{ type: "link", attrs: { href: address } }];
    chain.insertContent({ type: "text", text: address, marks }).run();
  } else chain.setLink({ href: address }).run();
}

function selectedPicture({ editor }: RichText): Node | undefined {
  const { selection } = editor.state;
  const figure = selection instanceof NodeSelection ? selection.node : undefined;
  return figure?.type.name === "figure" ? (figure.firstChild ?? undefined) : undefined;
}

/**
 * The link of a picture in a figure sits on the picture inside, so that is looked at first.
 * Undefined means no link, which is also how the tool knows that it is not on.
 */
function linkAt(text: RichText): string | undefined {
  const ofPicture = selectedPicture(text)?.marks.find(({ type }) => type.name === "link");
  return (ofPicture?.attrs ?? text.editor.getAttributes("link")).href as string | undefined;
}

export const link = (): Tool => ({
  label: t("rich-text-editor.tool.link"),
  icon: mdiLink,
  opens: "dialog",
  isOn: (text) => linkAt(text) !== undefined,
  run: editLink,
});

export const image = (upload: (files: File[]) => void): Tool => ({
  label: t("rich-text-editor.tool.image"),
  icon: mdiImagePlusOutline,
  opens: "dialog",
  run: async () => upload(await openFileChooser({ onlyImages: true, multipleUpload: true })),
});

export const media = (): Tool => ({
  label: t("rich-text-editor.tool.media"),
  icon: mdiPlayBoxOutline,
  opens: "dialog",
  async run(text) {
    const title = t("rich-text-editor.tool.media");
    const address = await inject(VlModalService).showEditLink({ title, address: "" });
    // An address for which there is no player becomes a link in the text. A missing or empty one
    // inserts nothing.
    const player = address && embedMedia(address);
    if (player) text.insertBlock(player);
    else if (address) {
      // The cursor moves to the end of the selection and a blank is inserted, so the link follows
      // the selected words instead of replacing them.
      const { empty, to } = text.editor.state.selection;
      // What is selected stays, as before a film.
      if (!empty && text.editor.commands.setTextSelection(to)) text.insertText(" ");
      text.replaceSelection(plainLink(address));
    }
    text.editor.commands.focus();
  },
});

/** Two rows of two, which then grow. */
const NEW_TABLE = `<figure class="table"><table><tbody>${`<tr>${"<td>&nbsp;</td>".repeat(2)}</tr>`.repeat(2)}</tbody></table></figure>`;

export const table = (): Tool => ({
  label: t("rich-text-editor.tool.table"),
  icon: mdiTable,
  // This keeps a table from being put inside another.
  isOff: ({ editor }) => editor.isActive("table"),
  run: (text) => text.insertBlock(NEW_TABLE),
});

export const emoji = (open: (event: Event) => void): Tool => ({
  label: t("rich-text-editor.tool.emoji"),
  icon: mdiEmoticonOutline,
  opens: "dialog",
  run: (_, event) => open(event),
});

export const ai = (open: (event: Event) => void): Tool => ({
  label: t("rich-text-editor.tool.ai"),
  icon: mdiAutoFix,
  opens: "dialog",
  run: (_, event) => open(event),
});

export const symbols = (toggle: () => void, isOpen: () => boolean): Tool => ({
  label: t("rich-text-editor.tool.symbols"),
  icon: mdiOmega,
  isOn: isOpen,
  run: toggle,
});
