/*
 * Checks when a title and description count as changed, when they may be saved and what is then
 * handed over. Each test opens a controller on fresh data, edits its draft or languages and calls
 * save. The mocks show the outcome: save gets the content, close tells that the dialog ended, and
 * alert that saving was refused.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EditTitleAndDescriptionController } from "./edit-title-and-description.controller";

const close = vi.fn();
/** With what stands there then. */
const save = vi.fn();
const alert = vi.fn(async () => true);

beforeEach(() => {
  vi.clearAllMocks();
  provide(NotificationFactory, { showWithSpinner: () => undefined, success: () => undefined });
  provide(VlPopupService, { alert: alert as never, confirm: (async () => true) as never });
});

const open = (type: "campaign" | "survey") =>
  new EditTitleAndDescriptionController(
    {
      id: "s1",
      type,
      title: { en: "Lunch" },
      description: { en: "" },
      reminder: {
        responseDateTimeLimit: "2026-12-30T12:00:00.000+0000",
        responseReminders: [{ hours: 24, message: { en: "Today!" } }],
      },
      deleteButtonTranslationKey: "form-view-questions.label.delete_preview",
      save: async (edited) => save(edited.takeCopy()),
    },
    close,
  );

test("the same moment is no change, and a deadline can go", async () => {
  const vm = open("campaign");
  const { draft } = vm.edited;
  // Both spellings mean noon UTC on the same day, so comparing them as text would wrongly find a
  // change.
  draft.reminder!.responseDateTimeLimit = "2026-12-30T12:00:00.000Z";
  expect(vm.hasUnsavedChanges()).toBe(false);
  draft.reminder = undefined;
  expect(vm.hasUnsavedChanges()).toBe(true);
  await vm.save();
  expect(save).toHaveBeenCalledWith({ title: { en: "Lunch" }, description: { en: "" } });
});

test("only surveys need a title in each language, and what was typed last is there", async () => {
  const campaign = open("campaign");
  campaign.languages.add("de");
  await campaign.save();
  expect(close).toHaveBeenCalledOnce();

  // Forgets the campaign's calls, so that close and save below count for the survey alone.
  vi.clearAllMocks();
  const survey = open("survey");
  survey.languages.add("de");
  survey.takeTexts = () => survey.writeText("en", "<p>Soup</p>");
  await survey.save();
  // German was added without a title, which stops a survey but did not stop the campaign above.
  expect(alert).toHaveBeenCalledOnce();
  expect(close).not.toHaveBeenCalled();
  survey.languages.remove("de");
  // Text that comes after its language was removed must not bring the language back.
  survey.writeText("de", "<p>Too late</p>");
  await survey.save();
  expect(save.mock.calls[0]![0]).toMatchObject({ description: { en: "<p>Soup</p>" } });
  // Needs its own check, as toMatchObject lets further languages pass.
  expect(save.mock.calls[0]![0].description).not.toHaveProperty("de");
});
