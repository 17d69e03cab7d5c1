/*
 * Builds the starting content of a template and of single questions, before the back end has
 * stored either. `newTemplate` puts the whole together and takes its items from `newQuestion` or,
 * for a campaign, from `confirmation`, which adapts two such questions. What has no id yet gets a
 * client id from one counter that the module shares.
 */
import type { LanguageContainer } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import type { FlowType, FormFieldConfig, FormType, NewFormTemplate } from "./form";

let lastClientId = 0;

/** Names what the back end has not stored yet. No two things of one template have the same. */
export function newClientId(): number {
  // Two calls in the same millisecond, say at 5000, give 5000 and then 5001. The number also keeps
  // rising if the clock is set back.
  lastClientId = Math.max(lastClientId + 1, Date.now());
  return lastClientId;
}

/**
 * A function, so that each state gets its own object and a switch changed for L1 leaves L2 alone.
 */
const none = () => ({ push: false, email: false, badge: false });
const inApp = () => ({ push: true, email: false, badge: true });

/** What a template says and does until its author changes it. */
export function newTemplate(type: FormType): NewFormTemplate {
  const multiple = type !== "form";
  // Used for CONFIRM and CANCEL: push and badge are on for a form, and all is off for what goes to
  // many.
  const toSender = multiple ? none : inApp;
  // Called anew for each restriction, so the two never share a list of ids. Somebody must be
  // signed in.
  const mine = () => ({ userIds: [inject(UserService).getUserId()!], userGroupIds: [] });
  return {
    type,
    title: {},
    description: {},
    languagesDocumentEmbeddedGalleryIds: {},
    config: {
      activeInInternalArea: true,
      activeInPublicArea: false,
      anonymous: false,
      oncePerUser: false,
      levelZeroPseudoSender: false,
      multiple,
    },
    flowType: "LEVEL_ONE",
    flowState: "L1",
    published: false,
    recipients: null,
    items: type === "campaign" ? confirmation() : [newQuestion(type, "LEVEL_ONE")],
    stateMessages: { L1: {}, L2: {}, CONFIRM: {}, CANCEL: {} },
    anonymous: { INIT: false, L1: false, L2: false },
    notifications: { L1: inApp(), L2: inApp(), CONFIRM: toSender(), CANCEL: toSender() },
    selectRestriction: mine(),
    startRestriction: multiple ? mine() : null,
  };
}

/**
 * The index is always 0, so whoever adds the question to others has to number it. Survey questions
 * are answered in L1, all others by the sender in INIT. L2 can read only with "LEVEL_TWO".
 */
export function newQuestion(type: FormType, flowType: FlowType): FormFieldConfig {
  return {
    notPersistedClientId: newClientId(),
    index: 0,
    type: "MULTIPLE_CHOICE",
    required: false,
    title: {},
    helpText: {},
    readable: [
      "INIT",
      "L1",
      ...(flowType === "LEVEL_TWO" ? ["L2" as const] : []),
      "CONFIRM",
      "CANCEL",
    ],
    writable: [type === "survey" ? "L1" : "INIT"],
  };
}

/** A campaign is read, and its readers say so. */
function confirmation(): FormFieldConfig[] {
  // The sender adds the file in INIT, as `newQuestion` has it. The required tick belongs to L1, so
  // its `writable` is replaced. Fields after the spread win over the defaults.
  return [
    { ...newQuestion("campaign", "LEVEL_ONE"), type: "UPLOAD_DOCUMENT", title: { ...ATTACHMENT } },
    {
      ...newQuestion("campaign", "LEVEL_ONE"),
      index: 1,
      type: "CHECKBOXES",
      required: true,
      title: { ...HAVE_READ },
      readable: ["L1", "CONFIRM"],
      writable: ["L1"],
      choices: [{ notPersistedClientId: newClientId(), index: 0, title: { ...YES } }],
    },
  ];
}

/**
 * These texts are copied wherever they are used, so that editing one template's title does not
 * change the next template's.
 */
const ATTACHMENT: LanguageContainer = {
  cs: "Příloha",
  en: "Attachment",
  es: "Adjunto",
  de: "Anhang",
  fr: "Attachement",
  it: "Allegato",
  pl: "Załącznik",
  pt: "Anexo",
  ru: "Вложение",
  uk: "Вкладення",
};

const HAVE_READ: LanguageContainer = {
  cs: "Potvrzuji, že jsem si tuto zprávu přečetl/a",
  en: "I confirm that I have read this message",
  es: "Confirmo que he leído este mensaje",
  de: "Ich bestätige, dass ich diese Nachricht gelesen habe",
  fr: "Je confirme avoir lu cette campagne",
  it: "Confermo di aver letto questo messaggio",
  pl: "Potwierdzam, że przeczytałem tę wiadomość",
  pt: "Confirmo que li esta mensagem",
  ru: "Я подтверждаю, что прочитал это сообщение",
  uk: "Я підтверджую, що прочитав це повідомлення",
};

const YES: LanguageContainer = {
  cs: "Ano",
  en: "Yes",
  es: "Sí",
  de: "Ja",
  fr: "Oui",
  it: "Sì",
  pl: "Tak",
  pt: "Sim",
  ru: "Да",
  uk: "Так",
};
