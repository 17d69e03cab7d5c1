import {
  mdiAutoFix,
  mdiEmoticonOutline,
  mdiImagePlusOutline,
  mdiLink,
  mdiOmega,
  mdiPlayBoxOutline,
  mdiTable,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { openFileChooser } from "@/common/files/choose-files";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { RichText } from "../rich-text";
import { embedMedia } from "../text/media";
import type { Tool } from "./tool";

/** A link on what is selected; without a selection, the address itself stands there. */
export async function editLink(text: RichText): Promise<void> {
  const { editor } = text;
  const present = (editor.getAttributes("link").href as string | undefined) ?? "";
  const address = await inject(VlModalService).showEditLink({
    title: t("rich-text-editor.tool.link"),
    address: present,
  });
  const chain = editor.chain().focus();
  if (address == null) return void chain.run();
  if (present) chain.extendMarkRange("link");
  if (!address) chain.unsetLink().run();
  else if (editor.state.selection.empty && !present) {
    const marks = [{ type: "link", attrs: { href: address } }];
    chain.insertContent({ type: "text", text: address, marks }).run();
  } else chain.setLink({ href: address }).run();
}

export const link = (): Tool => ({
  label: t("rich-text-editor.tool.link"),
  icon: mdiLink,
  isOn: ({ editor }) => editor.isActive("link"),
  run: editLink,
});

export const image = (upload: (files: File[]) => void): Tool => ({
  label: t("rich-text-editor.tool.image"),
  icon: mdiImagePlusOutline,
  run: async () => upload(await openFileChooser({ onlyImages: true, multipleUpload: true })),
});

export const media = (): Tool => ({
  label: t("rich-text-editor.tool.media"),
  icon: mdiPlayBoxOutline,
  async run(text) {
    const title = t("rich-text-editor.tool.media");
    const address = await inject(VlModalService).showEditLink({ title, address: "" });
    if (address) text.replaceSelection(embedMedia(address));
    text.editor.commands.focus();
  },
});

/** Two rows of two, which then grow. */
const NEW_TABLE = `<figure class="table"><table><tbody>${`<tr>${"<td>&nbsp;</td>".repeat(2)}</tr>`.repeat(2)}</tbody></table></figure>`;

export const table = (): Tool => ({
  label: t("rich-text-editor.tool.table"),
  icon: mdiTable,
  isOff: ({ editor }) => editor.isActive("table"),
  run: (text) => text.replaceSelection(NEW_TABLE),
});

export const emoji = (open: (event: Event) => void): Tool => ({
  label: t("rich-text-editor.tool.emoji"),
  icon: mdiEmoticonOutline,
  run: (_, event) => open(event),
});

export const ai = (open: (event: Event) => void): Tool => ({
  label: t("rich-text-editor.tool.ai"),
  icon: mdiAutoFix,
  run: (_, event) => open(event),
});

export const symbols = (toggle: () => void, isOpen: () => boolean): Tool => ({
  label: t("rich-text-editor.tool.symbols"),
  icon: mdiOmega,
  isOn: isOpen,
  run: toggle,
});
