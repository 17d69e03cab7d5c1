/*
 * Gives each type of form an outlined icon and a filled one; a survey has the same icon in both
 * tables.
 */
import {
  mdiClipboardText,
  mdiClipboardTextOutline,
  mdiPoll,
  mdiTextBoxCheck,
  mdiTextBoxCheckOutline,
} from "@quasar/extras/mdi-v7";
import type { FormType } from "./form";

export const FORM_ICONS: Record<FormType, string> = {
  form: mdiClipboardTextOutline,
  campaign: mdiTextBoxCheckOutline,
  survey: mdiPoll,
};

/** While one of them is open. */
export const FILLED_FORM_ICONS: Record<FormType, string> = {
  form: mdiClipboardText,
  campaign: mdiTextBoxCheck,
  survey: mdiPoll,
};
