import { Quasar } from "quasar";
import iconSet from "quasar/icon-set/svg-mdi-v7";
import { createApp } from "vue";
import "quasar/dist/quasar.css";
import "../styles/app.css";
import { languageOfLocale } from "@/base/language/languages";
import { followLanguage } from "@/base/language/quasar-language";
import { textsFrom } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { errorReports } from "@/base/log/error-reports";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { appRouter, untilFirstScreen } from "@/base/router/app-router";
import { signInToken } from "@/base/storage/sign-in-entries";
import { takeOldItems } from "@/base/storage/take-old-items";
import { vlStorage } from "@/base/storage/vl-storage";
import { watchInstallOffer } from "@/device/install-offer";
import App from "./app.vue";
import { inject } from "./registry";
import { loadFirstScreen } from "./routes/states";
import { completeStart } from "./start/complete-start";
import { configure } from "./start/configure";
import { replaceFirstPicture } from "./start/replace-first-picture";
import { runStartSteps } from "./start/run";

errorReports.install();
// Browsers say it once, as soon as the page has loaded: the storage may still be opening.
watchInstallOffer();
void start();

/** Not at the top level: the code of other screens would wait for this file, and this file for them. */
async function start(): Promise<void> {
  // On their way while the storage opens: few people have chosen another language than their browser's.
  const likely = languageOfLocale(navigator.language);
  void textsFrom([`${likely}_tenant`, likely]);

  const loading = vlStorage.load();
  // The router asks for it only when the storage is open. If it does not arrive, that says so.
  const firstScreen = signInToken.value && loadFirstScreen().catch(() => undefined);
  configure();
  const app = createApp(App);
  app.config.errorHandler = reportError;
  // The host page has found out whether it is dark.
  const dark = document.documentElement.classList.contains("dark-mode");
  app.use(Quasar, { iconSet, config: { dark, lang: { noHtmlAttrs: true } } });

  await loading;
  await takeOldItems();
  await inject(VlLanguageService)
    .setLanguage()
    .catch((error) => vlRemoteLogger.error("AppConfig, translationConfig: error", error));
  // With a pause after the steps, the browser would draw what they change, and then the screen.
  await firstScreen;
  runStartSteps();

  app.use(appRouter);
  // Until then the picture in the host page stays. A screen that does not arrive is reported by the app.
  await untilFirstScreen();
  completeStart();
  replaceFirstPicture(app);
  followLanguage();
}
