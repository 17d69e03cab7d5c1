/*
 * Starts a page of its own on the app's real services, styles and fonts, with its look taken from
 * the address. Storage, configuration, language, theme and fonts are set up in turn, and the Vue
 * app is mounted after them. The top-level awaits hold back whatever follows, so the order of the
 * lines is the order of the start.
 */
import { Quasar } from "quasar";
import iconSet from "quasar/icon-set/svg-mdi-v7";
import { createApp } from "vue";
import { createMemoryHistory, createRouter } from "vue-router";
import "quasar/dist/quasar.css";
import "../../styles/app.css";
import { FontService } from "@/base/fonts/font.service";
import { followLanguage } from "@/base/language/quasar-language";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { VlScreenDimensionsService } from "@/base/screen/vl-screen-dimensions.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { vlStorage } from "@/base/storage/vl-storage";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";
import { configure } from "@/start/configure";
import KitPage from "./kit-page.vue";

/** The look that the address asks for: "?company=yellow&dark". */
const COMPANIES: Record<string, string> = {
  green: "#1f6f5c",
  yellow: "#ffcc00",
  black: "#1d1d1f",
  red: "#c8102e",
};
const wanted = new URLSearchParams(location.search);
/**
 * A missing or unknown company falls back to green: "?company=red" gives #c8102e, "?company=blue"
 * gives #1f6f5c.
 */
const primaryColor = COMPANIES[wanted.get("company") ?? ""] ?? COMPANIES.green!;

await vlStorage.load();
configure();
inject(VlScreenDimensionsService);
await inject(VlLanguageService).setLanguage();
// Presence alone decides, so "?dark=false" is dark too.
inject(VlLocalSettings).setAppTheme(wanted.has("dark") ? "DARK" : "LIGHT");
inject(TenantConfigurationService).theme.updateTheme({ primaryColor, secondaryColor: "#c2541d" });
inject(FontService).applyDefaultFont();
inject(FontService).applyHeadingFont();

/** The address belongs to the sections of the page. */
const router = createRouter({
  history: createMemoryHistory(),
  routes: [{ path: "/", name: "start", component: KitPage }],
});

// Mounted last, so that the first drawing already has the chosen theme and language.
createApp(KitPage)
  .use(router)
  .use(Quasar, { iconSet, config: { lang: { noHtmlAttrs: true } } })
  .mount("#app");
followLanguage();
