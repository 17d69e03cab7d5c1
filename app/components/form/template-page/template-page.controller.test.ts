import { expect, test } from "vitest";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { FormInstance } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { FormsService } from "@/common/forms/forms.service";
import { provide } from "@/registry";
import { TemplatePageController } from "./template-page.controller";

const formOf = (id: string, flowState: string) =>
  ({ id, flowState, assignedToMe: true, histories: [] }) as unknown as FormInstance;

test("what waits for somebody never stands among what is done, also where only some of it shows", async () => {
  const waiting = ["a", "b", "c", "d", "e"].map((id) => formOf(id, "L1"));
  const reset = async () => undefined;
  provide(BadgeResetService, {
    resetBadgeFormConfirm: reset,
    resetBadgeFormCancel: reset,
    resetBadgeFormAssignmentAndReminders: reset,
  });
  provide(FormTemplatesService, {
    getCachedFormTemplateWrapper: () => ({ formTemplate: { type: "form", config: {} } }) as never,
  });
  provide(FormsService, {
    loadAllForms: async () => [...waiting, formOf("done", "CONFIRM")],
    loadFormAssignments: async (count) => waiting.slice(0, count),
  });
  const page = new TemplatePageController("t");
  await page.load();
  expect(page.assignments.shown.map(({ id }) => id)).toEqual(["a", "b", "c"]);
  expect(page.sentForms.map(({ id }) => id)).toEqual(["done"]);
  page.end();
});
