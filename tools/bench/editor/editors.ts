import { Quasar } from "quasar";
import { createApp, h, shallowRef } from "vue";
import "../../../styles/app.css";
import { VlLanguageService } from "@/base/language/vl-language.service";
import RichTextEditor from "@/common/rich-text-editor/rich-text-editor.vue";
import { inject } from "@/registry";
import { configure } from "@/start/configure";

/** A page with nothing on it, which opens editors and notes how long a letter takes. */
configure();
await inject(VlLanguageService).setLanguage();
const letters: number[] = [];
/** Their texts, the newest first. */
const contents = shallowRef<string[]>([]);
const editorOf = (content: string) =>
  h(RichTextEditor, { content, showToolbar: true, setFocusOnStart: true });
createApp(() =>
  contents.value.map((content, index, { length }) =>
    h("main", { key: length - index }, editorOf(content)),
  ),
)
  .use(Quasar)
  .mount(document.body);
Object.assign(window, { openEditor, letters });

async function openEditor(content: string): Promise<number> {
  const start = performance.now();
  contents.value = [content, ...contents.value];
  while (document.querySelectorAll(".tiptap").length < contents.value.length) {
    await new Promise(requestAnimationFrame);
  }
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
