import { languageOfLocale } from "@/base/language/languages";
import { addressOfTable } from "@/base/language/table-address";
import type { FirstRecords } from "@/base/storage/first-records";
import {
  DATABASE,
  readLocalItem,
  SIGN_IN_TOKEN,
  WINDOWS_CHANNEL,
} from "@/base/storage/stored-names";
import { type Found, readBeside } from "./read-beside";

/** The build writes it into the page. */
declare const __START__: {
  appVersion: string;
  /** The files of the signed-in frame, its own code first. */
  frame: string[];
  styles: string[];
};

/** What somebody who is signed in needs first is on its way while the code of the app loads. */
export function beginLoading(): void {
  if (!readLocalItem(SIGN_IN_TOKEN)) return;
  const { appVersion, frame, styles } = __START__;
  beginReading(appVersion);
  for (const file of frame) load(file, { rel: "modulepreload" });
  window.stylesOfFrame = Promise.all(styles.map(loadStyles));
  // It runs together with the code of every start. Whoever imports it later waits some turns more.
  if (frame[0]) document.write(`<script type="module" crossorigin src="${frame[0]}"></script>`);
}

/** A worker reads beside the page's own work. The app takes over from it what is there by then. */
function beginReading(appVersion: string): void {
  const language = languageOfLocale(navigator.language);
  const tables = [language, `${language}_tenant`].map((table): [string, string] => [
    table,
    new URL(addressOfTable(table, appVersion), location.href).href,
  ]);
  const script = `(${readBeside})(${JSON.stringify(tables)},${JSON.stringify(DATABASE)})`;
  const reader = new Worker(URL.createObjectURL(new Blob([script])));
  const answerOf = (wanted: string) =>
    new Promise<unknown>((resolve) => {
      reader.addEventListener("message", ({ data }: MessageEvent<Found>) => {
        if (data.name === wanted) resolve(data.answer);
      });
      reader.addEventListener("error", () => resolve(undefined));
    });
  const reading = answerOf("records") as FirstRecords["reading"];
  const texts = tables.map(([table]) => [table, answerOf(table) as Promise<string>] as const);
  window.firstTexts = new Map(texts);
  void Promise.all([reading, ...window.firstTexts.values()]).then(() => reader.terminate());

  const otherWindows = new BroadcastChannel(WINDOWS_CHANNEL);
  window.firstRecords = { reading, otherWindows };
  // What another window has written since is missing.
  otherWindows.onmessage = () => {
    delete window.firstRecords;
    otherWindows.close();
  };
}

const load = (href: string, how: Partial<HTMLLinkElement>) =>
  document.head.append(Object.assign(document.createElement("link"), { href, ...how }));

const loadStyles = (file: string) =>
  new Promise<unknown>((onload, fail) => {
    const onerror = () => fail(new Error(`${file} did not load`));
    load(file, { rel: "stylesheet", crossOrigin: "", onload, onerror });
  });
