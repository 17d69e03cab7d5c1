/*
 * Mounts a form row and watches its mark while the badges behind it come and go. The templates
 * service is replaced by one that hands out a single reactive wrapper, so changing that wrapper is
 * all it takes to bring news to the row.
 */
import { Quasar } from "quasar";
import { expect, onTestFinished, test } from "vitest";
import { createApp, nextTick, reactive } from "vue";
import { provide } from "@/registry";
import type { FormInstance } from "./form";
import FormRow from "./form-row.vue";
import { FormTemplatesService, type FormTemplateWrapper } from "./form-templates.service";

test("a form is marked as soon as the app knows that it is new, and stays so when that counts as seen", async () => {
  // Has to be reactive, as Vue would not notice badges added to a plain object later.
  const wrapper = reactive({}) as FormTemplateWrapper;
  provide(FormTemplatesService, { getCachedFormTemplateWrapper: () => wrapper });
  const entry = { id: "f1", templateId: "t1", type: "form", anonymous: {}, histories: [] };
  const form = { ...entry, config: {}, items: [], title: {} } as unknown as FormInstance;
  const page = document.body.appendChild(document.createElement("div"));
  const app = createApp(FormRow, { entry: form, onOpen() {} }).use(Quasar);
  app.mount(page);
  // Runs also when an expectation fails, so the row does not outlive the test.
  onTestFinished(() => app.unmount());
  const countMarks = () => page.querySelectorAll(".vl-new").length;
  expect(countMarks()).toBe(0);
  const values = [{ id: "f1" }];
  wrapper.badgesFromServer = { templateFormAssignment: { values } } as never;
  await nextTick();
  expect(countMarks()).toBe(1);
  delete wrapper.badgesFromServer;
  await nextTick();
  expect(countMarks()).toBe(1);
});
