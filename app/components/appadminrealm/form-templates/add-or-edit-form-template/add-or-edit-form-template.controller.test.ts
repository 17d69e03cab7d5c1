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
let count: number;
const close = vi.fn();
const alert = vi.fn(async (_title: string) => true);
const create = vi.fn();
const openSettings = vi.fn();

/** As the back end does it: everything gets an id. */
function withIds(template: DesignedTemplate): FormTemplate {
  const named = <T extends object>(list: T[] = []): T[] =>
    list.map((entry) => {
      const { notPersistedClientId: _ours, ...rest } = { notPersistedClientId: 0, ...entry };
      return { id: `i${++count}`, ...rest } as unknown as T;
    });
  const items = named(template.items).map((item) => ({ ...item, choices: named(item.choices) }));
  return { ...template, id: "t1", version: 1, position: 4, items } as FormTemplate;
}

beforeEach(() => {
  vi.useFakeTimers();
  count = 0;
  stored = [];
  for (const mock of [close, alert, create, openSettings]) mock.mockClear();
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
    createFormTemplate: create,
    loadFormTemplatesForAdminRealm: async () => structuredClone(stored),
    updateFormTemplate: async (template) => (stored = [structuredClone(template)])[0]!,
  });
});

function open(formTemplate?: FormTemplate, type: "survey" | "form" = "survey") {
  const controller = new AddOrEditFormTemplateController({ formTemplate, type }, close);
  const choice = { notPersistedClientId: 7, index: 0, title: { en: "Option 1" } };
  if (!formTemplate) controller.chosen!.choices = [choice];
  return controller;
}

function existing(): FormTemplate {
  const template = withIds({ ...newTemplate("form"), title: { en: "Damage" }, published: true });
  stored = [template];
  return structuredClone(template);
}

test("what is typed while a new template is created stays, and so does the open question", async () => {
  const vm = open();
  expect(create).not.toHaveBeenCalled();
  create.mockImplementation(async (template: DesignedTemplate) => {
    vm.edited.draft.title.en = "Summer party";
    vm.chosen!.title.en = "How was it?";
    return withIds(template);
  });
  await vi.advanceTimersByTimeAsync(500);
  expect(create).toHaveBeenCalledOnce();
  const { draft } = vm.edited;
  expect(vm.chosen).toBe(draft.items[0]);
  expect(draft).toMatchObject({ id: "t1", position: 4, title: { en: "Summer party" } });
  expect(draft.items[0]).toMatchObject({ id: "i1", title: { en: "How was it?" } });
  expect(draft.items[0]!.choices).toEqual([{ id: "i2", index: 0, title: { en: "Option 1" } }]);
  expect(draft.items[0]).not.toHaveProperty("notPersistedClientId");

  stored = [withIds(newTemplate("survey"))];
  await vm.save(true);
  expect(stored[0]).toMatchObject({ published: true, title: { en: "Summer party" } });
  expect(close).toHaveBeenCalledOnce();
});
