import { watch } from "vue";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { appRouter } from "@/base/router/app-router";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import {
  type LegalTexts,
  type PossibleTexts,
  TenantDataService,
} from "@/base/tenant/tenant-data.service";
import { BASE_CONFIG } from "@/config";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { type Overlay, overlayStack } from "@/ui/overlay/overlay-stack";

export type LegalDocument = "privacy" | "terms" | "notice";

/** The parts of a document, of which the company's own is the last. */
const LOADERS: Record<LegalDocument, (data: TenantDataService) => Promise<PossibleTexts[]>> = {
  terms: async (data) => [await data.getLegalTerm()],
  notice: async (data) => [await data.getLegalNotice()],
  privacy: async (data) => {
    const { defaultPrivacy, extraPrivacy } = await data.getLegalPrivacy();
    return [defaultPrivacy, extraPrivacy];
  },
};

/**
 * Shows a legal document of the company to anybody. The dialogs and questions that link to it stay open
 * beneath: afterwards, they are as they were left.
 */
export class ShowContentController extends Controller implements Overlay {
  readonly level = "popups";
  private readonly tenant = inject(TenantConfigurationService);
  private readonly language = inject(VlLanguageService);
  private parts?: LegalTexts[];

  /** A document that was opened from outside the app leads nowhere back. */
  readonly isBackButtonVisible = Boolean(history.state?.back);

  constructor(type: () => LegalDocument) {
    super();
    this.untilEnd(
      overlayStack.add(this),
      watch(type, () => void this.load(type), { immediate: true }),
    );
  }

  override entered(): void {
    if (BASE_CONFIG.features.tenantKeyRequired) void this.writeCompanyIntoAddress();
  }

  /** Nothing before the document is there. */
  get content(): string | undefined {
    return this.shownParts?.map((texts) => this.pick(texts, "value") ?? "").join("");
  }

  get lastModified(): string | undefined {
    return this.pick(this.parts?.at(-1), "lastModified");
  }

  back(): void {
    appRouter.back();
  }

  dismiss(): void {
    if (this.isBackButtonVisible) this.back();
  }

  private get shownParts(): LegalTexts[] | undefined {
    return this.tenant.getTenantProperties().hideDefaultPrivacy
      ? this.parts?.slice(-1)
      : this.parts;
  }

  private pick(texts: LegalTexts | undefined, part: "value" | "lastModified") {
    return this.language.getLanguageContentViaContainerAndSubElement(texts, undefined, part);
  }

  private async load(type: () => LegalDocument): Promise<void> {
    const asked = type();
    this.parts = undefined;
    try {
      const parts = await LOADERS[asked](inject(TenantDataService));
      if (type() === asked) this.parts = parts.map(trimmed);
    } catch (error) {
      if (type() === asked)
        inject(ServerErrorService).report(
          error,
          "ShowContentController: Error loading what a link names",
        );
    }
  }

  /** Whoever gets the address sees the documents of the same company. */
  private async writeCompanyIntoAddress(): Promise<void> {
    const { path, query } = appRouter.currentRoute.value;
    const tenantKey = BASE_CONFIG.settings.serverTenantKey;
    if (tenantKey) await appRouter.replace({ path, query: { ...query, tenantKey } });
  }
}

/** A language with nothing but blanks counts as one without text. */
function trimmed(texts?: PossibleTexts): LegalTexts {
  const entries = Object.entries(texts ?? {});
  return Object.fromEntries(
    entries.map(([language, text]) => [language, { ...text, value: text.value.trim() }]),
  );
}
