import { beforeEach, expect, test, vi } from "vitest";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { FormSending } from "./form";
import { FormDataService } from "./form-data.service";
import { FormSendingsService } from "./form-sendings.service";

const DEADLINE = { responseDateTimeLimit: "2026-12-18T11:00:00Z" };
const success = vi.fn();
let calls: string[];
let edited: Pick<FormSending, "title" | "description" | "reminder">;
let isFailing: boolean;

beforeEach(() => {
  calls = [];
  isFailing = false;
  success.mockClear();
  edited = { title: { en: "Dinner" }, description: {} };
  const answer = async <T>(call: string, body: T) => {
    calls.push(call);
    if (isFailing) throw new Error(call);
    return body;
  };
  provide(NotificationFactory, {
    showWithSpinner: () => undefined,
    hide: () => undefined,
    unexpectedError: async () => undefined,
    success,
  });
  provide(VlModalService, { showEditTitleAndDescription: async () => edited });
  provide(FormDataService, {
    updateTitleAndDescriptionForSurveyInstance: (id, title, description) =>
      answer(`texts ${id}`, { title, description }),
    updateReminderForCampaignOrSurveyInstance: (id, _, reminder) =>
      answer(`reminder ${id}`, { reminder }),
    deleteReminderForCampaignOrSurveyInstance: (id) => answer(`no reminder ${id}`, undefined),
  });
});

function sendingOf(type: FormSending["type"]): FormSending {
  const sending: Partial<FormSending> = { type, title: { en: "Lunch" }, reminder: DEADLINE };
  return { ...sending, refId: { id: "s1" } } as FormSending;
}

test("what was edited of a sending is saved, and shows where it stands", async () => {
  const survey = sendingOf("survey");
  await inject(FormSendingsService).editCampaignOrSurveyInstance(survey);
  expect(calls).toEqual(["texts s1", "no reminder s1"]);
  expect(survey).toMatchObject({ title: { en: "Dinner" } });
  expect(survey.reminder).toBeUndefined();
  expect(success).toHaveBeenCalledTimes(1);

  calls = [];
  edited.reminder = { responseDateTimeLimit: "2027-01-08T11:00:00Z" };
  const campaign = sendingOf("campaign");
  await inject(FormSendingsService).editCampaignOrSurveyInstance(campaign);
  expect(calls).toEqual(["reminder s1"]);
  expect(campaign).toMatchObject({ title: { en: "Lunch" }, reminder: edited.reminder });
});

test("texts that could not be saved leave the deadline as it was", async () => {
  isFailing = true;
  const survey = sendingOf("survey");
  await inject(FormSendingsService).editCampaignOrSurveyInstance(survey);
  expect(calls).toEqual(["texts s1"]);
  expect(survey).toMatchObject({ title: { en: "Lunch" }, reminder: DEADLINE });
  expect(success).not.toHaveBeenCalled();
});
