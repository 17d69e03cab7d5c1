/*
 * Mounts a real row with Quasar inside a detached list element and swaps its notification while
 * the row stays mounted. The services it reads from the registry are replaced before the mount, so
 * the first render already finds them. The app's render function reads the shallow ref, and
 * assigning a new notification there hands it to the same row.
 */
import { Quasar } from "quasar";
import { expect, test, vi } from "vitest";
import { createApp, h, shallowRef } from "vue";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { FormInstance } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { FormsService } from "@/common/forms/forms.service";
import { provide } from "@/registry";
import type { Notification } from "./notification";
import NotificationRow from "./notification-row.vue";

test("a reminder keeps its words when it takes the row of another notification of its form", async () => {
  const createdAt = "2026-12-01T10:00:00Z";
  const reminder = {
    responseDateTimeLimit: "2026-12-01T12:00:00Z",
    responseReminders: [{ hours: 3, message: { en: "Today, please" } }],
  };
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ formEnabled: true }) as never,
  });
  provide(FormTemplatesService, {
    getCachedFormTemplateWrapper: () => ({ formTemplate: { type: "survey" } }) as never,
    nameOf: () => "Canteen",
  });
  provide(FormsService, {
    loadFormAssignment: async () => ({ type: "survey", reminder }) as unknown as FormInstance,
  });
  // Both notifications share these ids, so only the type and the time tell the row that it now
  // holds something else.
  const ofForm = { topType: "form", topId: "t1", id: "f1", seen: false } as const;
  const notification = shallowRef<Notification>({ ...ofForm, type: "templateFormAssignment" });
  const row = document.createElement("ul");
  const articleNames = { infos: {}, otherwise: "" };
  const app = createApp(() =>
    h(NotificationRow, { notification: notification.value, articleNames }),
  );
  app.use(Quasar).mount(row);
  // The whole object is replaced because a shallow ref reacts to a new value, not to a change
  // inside it.
  notification.value = { ...ofForm, type: "templateFormReminderSurvey", createdAt };
  // The form arrives through a promise, so the check is repeated until the words are there.
  await vi.waitFor(() => expect(row.textContent).toContain("Today, please"));
});
