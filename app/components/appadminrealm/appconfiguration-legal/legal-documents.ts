/*
 * Lists the legal documents and the switches that belong to them as data for the page. Each
 * document brings its own functions for loading and saving, so the code that edits them works the
 * same way for all three.
 */
import type { TextKey } from "@/base/language/texts";
import type { StateName } from "@/base/router/app-router";
import { type PossibleTexts, TenantDataService } from "@/base/tenant/tenant-data.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { type SettingsSection, SWITCH } from "@/common/administration/setting";
import { inject } from "@/registry";

export interface LegalDocument {
  label: TextKey;
  help: TextKey;
  /** The page on which people read it. */
  state: StateName;
  load: () => Promise<PossibleTexts>;
  /**
   * Takes the bare texts by language, without the dates that come along with them when they are
   * loaded.
   */
  save: (texts: Record<string, string>) => Promise<unknown>;
}

/**
 * Looked up at each call, so this module can be imported before the service is provided.
 */
const data = () => inject(TenantDataService);

export const LEGAL_DOCUMENTS: LegalDocument[] = [
  {
    label: "appconfiguration.label.legalNotice",
    help: "appconfiguration.helptext.legalNotice",
    state: "show_legal_notice",
    load: () => data().getLegalNotice(),
    save: (texts) => data().updateLegalNotice(texts),
  },
  {
    label: "appconfiguration.label.term",
    help: "appconfiguration.helptext.term",
    state: "show_legal_terms",
    load: () => data().getLegalTerm(),
    save: (texts) => data().updateLegalTerm(texts),
  },
  {
    label: "appconfiguration.label.privacy",
    help: "appconfiguration.helptext.privacy",
    state: "show_legal_privacy",
    // What the maker says for all companies, none of them changes.
    load: async () => (await data().getLegalPrivacy()).extraPrivacy,
    // Gets only what was edited, which is the extra part that load picks out of the answer.
    save: (texts) => data().updateLegalPrivacy(texts),
  },
];

/**
 * The fields are tenant properties themselves, so the switches are saved with the record of the
 * company and need no functions of their own as the documents do.
 */
export const LEGAL_SWITCHES: SettingsSection<TenantProperties>[] = [
  {
    title: "common.label.settings",
    settings: [
      {
        label: "appconfiguration.label.hideDefaultPrivacy",
        help: "appconfiguration.helptext.hideDefaultPrivacy",
        field: "hideDefaultPrivacy",
        ...SWITCH,
      },
      {
        label: "appconfiguration.label.explicitConfirmationOfLegalDocuments",
        help: "appconfiguration.helptext.explicitConfirmationOfLegalDocuments",
        field: "explicitConfirmationOfLegalDocuments",
        ...SWITCH,
      },
    ],
  },
];
