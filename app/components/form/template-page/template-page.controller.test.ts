/*
 * Drives the page's controller without a view, on small fakes handed in through `provide`. The
 * fakes come before the controller is made, because it injects services while its fields are set
 * up. A test then sets `isVisited` by hand, calls `load` or changes reactive state, and looks at
 * the lists, the spies or the emitted events. `end` closes each test.
 */
import { expect, test, vi } from "vitest";
import { nextTick, reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import { wait } from "@/base/utils/wait";
import { BadgeCacheService } from "@/common/badges/badge-cache.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { FormInstance } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { FormsService } from "@/common/forms/forms.service";
import { provide } from "@/registry";
import { TemplatePageController } from "./template-page.controller";

const formOf = (id: string, flowState: string) =>
  ({ id, flowState, assignedToMe: true, histories: [] }) as unknown as FormInstance;

function provideTemplate(reset = async () => undefined): void {
  provide(BadgeResetService, {
    resetBadgeFormConfirm: reset,
    resetBadgeFormCancel: reset,
    resetBadgeFormAssignmentAndReminders: reset,
  });
  // The empty config has no `multiple`, so `load` asks for single forms and not for sendings.
  provide(FormTemplatesService, {
    getCachedFormTemplateWrapper: () => ({ formTemplate: { type: "form", config: {} } }) as never,
  });
}

test("what waits for somebody never stands among what is done, also where only some of it shows", async () => {
  const waiting = ["a", "b", "c", "d", "e"].map((id) => formOf(id, "L1"));
  provideTemplate();
  provide(FormsService, {
    loadAllForms: async () => [...waiting, formOf("done", "CONFIRM")],
    // Keeps to the count asked for, so the first request brings a, b and c, while d and e come
    // only with all forms.
    loadFormAssignments: async (count) => waiting.slice(0, count),
  });
  const page = new TemplatePageController("t");
  await page.load();
  expect(page.assignments.shown.map(({ id }) => id)).toEqual(["a", "b", "c"]);
  // d and e show nowhere yet, but must be missing here: each form is judged by its own state, not
  // by the assignments shown.
  expect(page.sentForms.map(({ id }) => id)).toEqual(["done"]);
  page.end();
});

test("what is new counts as seen only when the page knows of it, and the person looks at it", async () => {
  let answer = () => {};
  const reset = vi.fn(async () => undefined);
  // Every call puts its own resolver into `answer`, so each `load` has to be released separately.
  provide(BadgeCacheService, {
    untilKnown: () => new Promise<void>((resolve) => (answer = resolve)),
  });
  provideTemplate(reset);
  provide(FormsService, { loadAllForms: async () => [], loadFormAssignments: async () => [] });
  const page = new TemplatePageController("t");
  // The page itself waits for nothing.
  await page.load();
  answer();
  // Lets the first load run out while nobody visits the page. Were `isVisited` set earlier, that
  // load would already reset the badges.
  await wait(0);
  page.isVisited = true;
  await page.load();
  await wait(0);
  expect(reset).not.toHaveBeenCalled();
  answer();
  // One spy stands behind all three resets, so one visit makes three calls.
  await vi.waitFor(() => expect(reset).toHaveBeenCalledTimes(3));
  page.end();
});

test("whoever looks at one whose kind was switched off, or that was deleted, is led home", async () => {
  const goHome = vi.fn();
  appEvents.on("navigate-request:home", goHome);
  const known = reactive({ isThere: true, isLoaded: true });
  provide(FormTemplatesService, {
    getCachedFormTemplateWrapper: () => (known.isThere ? { formTemplate: {} } : undefined) as never,
    // A getter reads the reactive state anew each time, which lets the controller's watcher notice
    // the change.
    get formTemplatesLoadingState() {
      return known.isLoaded ? ("form_templates_loaded" as const) : "form_templates_refreshing";
    },
  });
  const page = new TemplatePageController("t");
  page.isVisited = true;
  Object.assign(known, { isThere: false, isLoaded: false });
  await nextTick();
  // While templates are refreshing, a missing one does not count as gone.
  expect(goHome).not.toHaveBeenCalled();
  known.isLoaded = true;
  await nextTick();
  expect(goHome).toHaveBeenCalledOnce();
  page.end();
});

test("a template that comes late, when the line is back, brings its forms", async () => {
  const known = reactive({ isThere: false });
  provide(FormTemplatesService, {
    getCachedFormTemplateWrapper: () =>
      (known.isThere ? { formTemplate: { type: "form", config: {} } } : undefined) as never,
    findFormTemplate: () => Promise.reject(new Error("no answer")),
    formTemplatesLoadingState: "form_templates_loading_error",
  });
  // Never settles, so `load` stops at its first two requests: one for all forms, one for the
  // assignments.
  const load = vi.fn(() => new Promise<never>(() => {}));
  provide(FormsService, { loadAllForms: load, loadFormAssignments: load });
  const page = new TemplatePageController("t");
  page.isVisited = true;
  page.beforeEnter();
  await nextTick();
  expect(load).not.toHaveBeenCalled();
  known.isThere = true;
  await nextTick();
  expect(load).toHaveBeenCalledTimes(2);
  page.end();
});
