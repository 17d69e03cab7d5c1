/*
 * Tests the template dialog against a small back end held in memory. The stored list plays the
 * database: create and update replace its content, and loadPresent hands out clones of it. The
 * tests drive the controller as a person would, and change the list directly where somebody else
 * has saved meanwhile. Time is faked, so the delayed creation happens when a test lets it.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import type { DesignedTemplate, FormTemplate } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { newTemplate } from "@/common/forms/new-template";
import { PermissionService } from "@/common/security/permission.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { AddOrEditFormTemplateController } from "./add-or-edit-form-template.controller";

let stored: FormTemplate[];
/**
 * Source of the ids i1, i2 and so on. It is reset before each test, which lets the tests expect
 * exact ids.
 */
let count: number;
const close = vi.fn();
const alert = vi.fn(async (_title: string) => true);
const create = vi.fn();
const openSettings = vi.fn();

/** As the back end does it: everything gets an id. */
function withIds(template: DesignedTemplate): FormTemplate {
  const named = <T extends object>(list: T[] = []): T[] =>
    list.map((entry) => {
      // The entry is spread after the new id, so an id it already has wins, though the counter
      // still moves on. Setting notPersistedClientId to undefined makes the JSON round trip below
      // drop it.
      const named = { id: `i${++count}`, ...entry, notPersistedClientId: undefined };
      return JSON.parse(JSON.stringify(named));
    });
  // All questions are numbered before any choices. With one question and one choice, the question
  // gets i1 and the choice i2.
  const items = named(template.items).map((item) => ({ ...item, choices: named(item.choices) }));
  return { ...template, id: "t1", version: 1, position: 4, items } as FormTemplate;
}

beforeEach(() => {
  // The controller creates new templates from a timer, which would otherwise fire at moments no
  // test controls.
  vi.useFakeTimers();
  count = 0;
  stored = [];
  for (const mock of [close, alert, create, openSettings]) mock.mockClear();
  // mockClear forgets calls but not behaviour, so an implementation set by an earlier test has to
  // be replaced here.
  create.mockImplementation(async (template: DesignedTemplate) => withIds(template));
  provide(UserService, { getUserId: () => "me", hasRoleAdmin: () => true });
  provide(VlPopupService, { alert: alert as never });
  provide(VlModalService, { showFormTemplateSettings: openSettings });
  const yes = async () => true;
  provide(PermissionService, {
    showReallySaveDialogWithRestrictionWarningFormCampaignSurvey: yes,
    showReallySaveDialogWithFeedbackRestrictionWarningSurveyCampaign: yes,
  });
  provide(FormTemplatesService, {
    // Nothing is stored until the mock resolves, so a rejected creation leaves the list as it was.
    createFormTemplate: async (template) => (stored = [await create(template)])[0]!,
    // Clones keep the controller from sharing objects with the list, where a change to one would
    // quietly appear in the other.
    loadPresent: async (templateId) => structuredClone(stored.find(({ id }) => id === templateId)),
    updateFormTemplate: async (template) => (stored = [structuredClone(template)])[0]!,
  });
});

function open(formTemplate?: FormTemplate) {
  return new AddOrEditFormTemplateController(
    formTemplate ? { formTemplate } : { type: "survey" },
    close,
  );
}

function existing(): FormTemplate {
  const template = withIds({ ...newTemplate("form"), title: { en: "Damage" }, published: true });
  stored = [template];
  // The caller gets a clone, so editing the opened template does not alter the stored one before
  // it is saved.
  return structuredClone(template);
}

test("what is typed while a new template is created stays, and so does the open question", async () => {
  const vm = open();
  expect([vm.hasUnsavedChanges(), create.mock.calls.length]).toEqual([false, 0]);
  // Typing inside the mock places the input exactly between the sending of the template and the
  // answer.
  create.mockImplementation(async (template: DesignedTemplate) => {
    vm.edited.draft.title.en = "Summer party";
    vm.chosen!.title.en = "How was it?";
    return withIds(template);
  });
  // Matches the creation delay of 500 ms, so the timer fires once.
  await vi.advanceTimersByTimeAsync(500);
  expect(create).toHaveBeenCalledOnce();
  const { draft } = vm.edited;
  // Compares identity, not content: the ids must be put into the existing objects, or the open
  // question would lose its link to the draft.
  expect(vm.chosen).toBe(draft.items[0]);
  expect(draft).toMatchObject({ id: "t1", position: 4, title: { en: "Summer party" } });
  expect(draft.items[0]).toMatchObject({ id: "i1", title: { en: "How was it?" } });
  expect(draft.items[0]!.choices).toEqual([
    { id: "i2", index: 0, title: { en: "add-or-edit-form-template.label.option 1" } },
  ]);
  expect(draft.items[0]).not.toHaveProperty("notPersistedClientId");

  // The stored version lacks the typed title, so finding it after the save proves that it came
  // from the draft.
  stored = [withIds(newTemplate("survey"))];
  await vm.save(true);
  expect(stored[0]).toMatchObject({ published: true, title: { en: "Summer party" } });
  expect(close).toHaveBeenCalledOnce();
});

test("a template that could not be created keeps its words, and is created when it is saved", async () => {
  const vm = open();
  // Fails just the first call; the retry uses the implementation from beforeEach again.
  create.mockRejectedValueOnce(new Error("offline"));
  await vi.advanceTimersByTimeAsync(500);
  vm.edited.draft.title.en = "Summer party";
  // The failed attempt was forgotten by the controller, so saving creates the template first and
  // then updates it with the new title.
  await vm.save();
  expect(create).toHaveBeenCalledTimes(2);
  // It may have arrived: the second attempt asks for the same.
  expect(create.mock.lastCall![0]).toMatchObject({ title: { en: "" } });
  expect(stored[0]).toMatchObject({ id: "t1", title: { en: "Summer party" }, published: false });
});

test("two people who work on one template both keep their work, and it never becomes open to all", async () => {
  const template = existing();
  template.startRestriction = { userIds: ["ann", "bob"], userGroupIds: [] };
  stored = [structuredClone(template)];
  const vm = open(template);
  vm.edited.draft.title.en = "Transport damage";
  vm.edited.addQuestion(vm.edited.questions[0]).title.en = "When?";
  // Takes out ann here, while the other person takes out bob below. Both removals together would
  // leave nobody, which counts as open to all, so the own list with bob is expected.
  vm.edited.draft.startRestriction!.userIds!.shift();

  // This is the stored object itself, not a clone, so the lines below act as a save by somebody
  // else.
  const [other] = stored as [FormTemplate];
  other.title.de = "Schaden";
  other.items[0]!.title.en = "Number";
  other.startRestriction!.userIds!.pop();
  await vm.save();
  // The first question takes "Number" from the other person because its title was not touched
  // here, and the added question follows at index 1. Saving without an argument leaves the
  // template published.
  expect(stored[0]).toMatchObject({
    title: { en: "Transport damage", de: "Schaden" },
    items: [
      { id: "i1", index: 0, title: { en: "Number" } },
      { index: 1, title: { en: "When?" } },
    ],
    startRestriction: { userIds: ["bob"] },
    published: true,
  });
});

test("a language without a title is named, and a removed one leaves nothing behind", async () => {
  const vm = open(existing());
  const { edited } = vm;
  edited.languages.add("de");
  edited.questions[0]!.title.de = "Wann?";
  await vm.save();
  expect(alert.mock.calls[0]![0]).toContain("form_not_valid_in_this_language");
  expect(close).not.toHaveBeenCalled();
  // The German text of the question has to go along with the language; if it stayed, the draft
  // would still differ from its start.
  edited.languages.remove("de");
  expect(vm.hasUnsavedChanges()).toBe(false);
});

test("a copy has nothing of the source but its content, and what cannot be copied stays open", async () => {
  const vm = open(existing());
  vm.edited.draft.title.en = "Damage at sea";
  create.mockRejectedValueOnce(new Error("refused"));
  await vm.duplicate();
  // The copy takes the place of the open template after a successful creation, so a refusal leaves
  // title and state alone.
  expect([vm.isCopy, vm.edited.draft.title.en]).toEqual([false, "Damage at sea"]);
  let sent = "";
  create.mockImplementation(async (template: DesignedTemplate) => {
    // Turned into text at the moment of sending, since objects looked at later could have received
    // ids by then.
    sent = JSON.stringify(template);
    return withIds(template);
  });
  await vm.duplicate();
  expect(JSON.parse(sent)).toMatchObject({
    title: { en: "[common.label.copy] Damage at sea" },
    published: false,
  });
  // The quotes are part of the pattern, so the temporary notPersistedClientId is not mistaken for
  // an id.
  expect(sent).not.toMatch(/"id"|"version"|"position"/);
  expect(vm.hasUnsavedChanges()).toBe(false);
});

test("the copy of a question shares no choice with it, and settings leave the open one open", async () => {
  const template = existing();
  template.items[0]!.choices = [{ id: "c1", index: 0, title: { en: "Yes" } }];
  const vm = open(template);
  const [question] = vm.edited.questions;
  vm.copyQuestion(question!);
  expect(vm.chosen).toBe(vm.edited.questions[1]);
  expect(vm.chosen!.choices![0]).toMatchObject({ index: 0, title: { en: "Yes" } });
  // With the id c1 still on it, the copied choice could not be told from the one in the source.
  expect(vm.chosen!.choices![0]!.id).toBeUndefined();
  openSettings.mockImplementation(async ({ formTemplate }: { formTemplate: DesignedTemplate }) => ({
    ...formTemplate,
    flowType: "LEVEL_TWO",
  }));
  await vm.openSettings();
  expect(vm.edited.draft.flowType).toBe("LEVEL_TWO");
  // The settings dialog returns its own objects. The draft must take over the settings and keep
  // its questions, or chosen would point to something no longer in the list.
  expect(vm.chosen).toBe(vm.edited.questions[1]);
  vm.removeQuestion(vm.chosen!);
  expect(vm.edited.questions).toEqual([question]);
});
