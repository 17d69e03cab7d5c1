import { watch } from "vue";
import { EditedRecord } from "@/base/records/edited-record";
import { plain } from "@/base/storage/stored-entry";
import { deriveColors, type Look } from "@/base/tenant/derived-colors";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { askBeforeLeaving } from "@/ui/navigation/ask-before-leaving";
import { isColor } from "./color-text";
import { generateColors } from "./generate-colors";
import { showExamplePost } from "./show-example-post";

/** What a company may leave to the theme, which then makes it of the two main colours. */
const OPTIONAL_COLORS = [
  "primaryColorLight",
  "secondaryColorLight",
  "topBarBackgroundColor",
  "topBarButtonPrimaryColor",
  "topBarButtonSecondaryColor",
  "noticeColor",
  "warningColor",
  "externalLinkColor",
] as const;

type ColorField = "primaryColor" | "secondaryColor" | (typeof OPTIONAL_COLORS)[number];
type BackgroundField = "backgroundColorScheme" | "backgroundColorSchemeLight";

/** How the app of the company looks. The running app shows every choice at once, until somebody takes it back. */
export class AppDesignController extends Controller {
  private readonly tenant = inject(TenantConfigurationService);
  readonly edited = new EditedRecord(this.tenant.getTenantProperties());
  /** The other colours follow the main one. */
  isGenerateColorsViaPrimaryColorActivated = false;
}
