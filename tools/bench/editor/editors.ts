import { Quasar } from "quasar";
import { createApp, h } from "vue";
import "../../../styles/app.css";
import { VlLanguageService } from "@/base/language/vl-language.service";
import RichTextEditor from "@/common/rich-text-editor/rich-text-editor.vue";
import { inject } from "@/registry";
import { configure } from "@/start/configure";

/** A page with nothing on it, which opens editors and notes how long a letter takes. */
configure();
await inject(VlLanguageService).setLanguage();
const letters: number[] = [];
Object.assign(window, { openEditor, letters });

async function openEditor(content: string): Promise<number> {
  const start = performance.now();
  const place = document.createElement("main");
  document.body.prepend(place);
  const editor = () => h(RichTextEditor, { content, showToolbar: true, setFocusOnStart: true });
  createApp(editor).use(Quasar).mount(place);
  while (!place.querySelector(".tiptap")) await new Promise(requestAnimationFrame);
  await drawn();
  return performance.now() - start;
}

addEventListener(
  "keydown",
  async ({ timeStamp }) => {
    await drawn();
    letters.push(performance.now() - timeStamp);
  },
  true,
);

/** A message comes as soon as the next frame is drawn. A timer may wait for one more. */
async function drawn(): Promise<void> {
  await new Promise(requestAnimationFrame);
  const { port1, port2 } = new MessageChannel();
  await new Promise((resolve) => {
    port2.onmessage = resolve;
    port1.postMessage(undefined);
  });
}
