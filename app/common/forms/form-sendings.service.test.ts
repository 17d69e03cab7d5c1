/*
 * Checks that editing a sending saves just what was changed and brings the record up to date. The
 * dialog is replaced by one that applies a change to a draft and saves at once, the data service
 * by one that notes each saving call and answers with its body. A test sets what the back end
 * holds and what is typed, then compares calls and record.
 */
import { beforeEach, expect, test } from "vitest";
import { EditedRecord } from "@/base/records/edited-record";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { FormSending, SentTexts } from "./form";
import { FormDataService } from "./form-data.service";
import { FormSendingsService } from "./form-sendings.service";

const DEADLINE = { responseDateTimeLimit: "2026-12-18T11:00:00Z" };
const LATER = { responseDateTimeLimit: "2027-01-08T11:00:00Z" };
/** As the back end has it. */
let present: FormSending;
/**
 * One entry for each saving call: its name, then the body as JSON. Loading is not noted.
 */
let calls: string[];
/**
 * Lets saving calls reject, but only after they were noted, so a failed attempt still counts.
 */
let isFailing: boolean;
/**
 * What the person does to the draft. It must be set before the dialog opens, which edit() sees to.
 */
let change: (draft: SentTexts) => void;

beforeEach(() => {
  [calls, isFailing] = [[], false];
  const answer = async <T>(call: string, body: T) => {
    calls.push(`${call} ${JSON.stringify(body)}`);
    if (isFailing) throw new Error(call);
    return body;
  };
  provide(NotificationFactory, { hide: () => undefined, unexpectedError: async () => undefined });
  provide(VlModalService, {
    showEditTitleAndDescription: async ({ title, description, reminder, save }) => {
      const edited = new EditedRecord<SentTexts>({ title, description, reminder });
      change(edited.draft);
      // The failure is swallowed so that the test can go on and look at the record.
      await save(edited).catch(() => undefined);
      return null;
    },
  });
  provide(FormDataService, {
    loadFormTemplateMultipleIds: async () => [present],
    updateTitleAndDescriptionForSurveyInstance: (_, title, description) =>
      answer("texts", { title, description }),
    updateReminderForCampaignOrSurveyInstance: (_id, _, reminder) =>
      answer("reminder", { reminder }),
    deleteReminderForCampaignOrSurveyInstance: () => answer("no reminder", {}),
  });
});

const sendingOf = (type: FormSending["type"], title = { en: "Lunch", de: "Essen" }) =>
  ({
    refId: { id: "s1" },
    type,
    title,
    description: {},
    reminder: DEADLINE,
  }) as Partial<FormSending> as FormSending;

async function edit(sending: FormSending, how: typeof change): Promise<void> {
  change = how;
  inject(FormSendingsService).editCampaignOrSurveyInstance(sending);
  // Editing returns nothing to wait for. The timer fires after the pending promise steps have run,
  // and by then saving is over.
  await new Promise((resolve) => setTimeout(resolve));
}

test("only what was changed of a sending is saved, and shows where it stands", async () => {
  const survey = sendingOf("survey");
  // Somebody else has changed the German title meanwhile. The English one typed here must not undo
  // that, so the call is expected to carry both.
  present = sendingOf("survey", { en: "Lunch", de: "Mittagessen" });
  await edit(survey, ({ title }) => (title.en = "Dinner"));
  const title = { en: "Dinner", de: "Mittagessen" };
  expect(calls).toEqual([`texts ${JSON.stringify({ title, description: {} })}`]);
  expect(survey).toMatchObject({ title, reminder: DEADLINE });

  calls = [];
  await edit(survey, (draft) => delete draft.reminder);
  expect([calls, survey.reminder]).toEqual([["no reminder {}"], undefined]);

  const campaign = sendingOf("campaign");
  await edit(campaign, (draft) => (draft.reminder = LATER));
  expect(campaign.reminder).toEqual(LATER);
});

test("texts that could not be saved leave the deadline as it was", async () => {
  const survey = (present = sendingOf("survey"));
  isFailing = true;
  await edit(survey, (draft) => Object.assign(draft, { title: {}, reminder: LATER }));
  // The texts are saved first, and their failure keeps the reminder from being tried, so there is
  // one call and not two.
  expect(calls).toHaveLength(1);
  expect(survey).toEqual(sendingOf("survey"));
});
