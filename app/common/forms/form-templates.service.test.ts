/*
 * Checks two promises of FormTemplatesService: a template that was made is returned whatever comes
 * of the renumbering after it, and news in a template that the person can't load still has a badge
 * owner. The data fakes play the server, and the assignment count fails throughout, which the
 * service swallows in the background.
 */
import { expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { badgeOwners } from "@/common/badges/badge-owners";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { FormTemplate, FormType, NewFormTemplate } from "./form";
import { FormDataService } from "./form-data.service";
import { FormTemplatesService } from "./form-templates.service";

const template = (id: string, type: FormType, position: number) =>
  ({ id, type, position, items: [] as unknown }) as FormTemplate;

test("a template is there once it is made, also where the others could not be numbered after it", async () => {
  // Plays the server's list: creating adds to it, so the renumbering that follows loads the new
  // template as well.
  const all = [template("f", "form", 1), template("s", "survey", 2)];
  const reorderFormTemplates = vi.fn<FormDataService["reorderFormTemplates"]>(async () => ({}));
  provide(UserService, { signedIn: () => true, signInNumber: 1 });
  const unexpectedError = vi.fn(async () => undefined);
  provide(NotificationFactory, { hide: () => undefined, unexpectedError });
  provide(FormDataService, {
    loadFormTemplates: async () => [],
    loadFormAssignmentCount: () => Promise.reject(new Error("offline")),
    // A copy, so that the list loaded before the creation doesn't grow when the new template is
    // pushed.
    loadFormTemplatesForAdminRealm: async () => [...all],
    async createFormTemplate(made) {
      const created = { ...made, id: "c" } as FormTemplate;
      all.push(created);
      return created;
    },
    reorderFormTemplates,
  });
  const service = inject(FormTemplatesService);
  const made = template("", "campaign", 0) as NewFormTemplate;
  // Two are known, so it is made at 2 + 1 = 3 in place of the 0 given. The answer keeps that
  // number, though the renumbering then moves it to 1.
  await expect(service.createFormTemplate(made)).resolves.toMatchObject({ id: "c", position: 3 });
  // Loaded as f, s, c by position, then grouped as campaign, survey, form and counted from 1.
  expect(reorderFormTemplates.mock.calls[0]![0]).toEqual([
    { templateId: "c", position: 1 },
    { templateId: "s", position: 2 },
    { templateId: "f", position: 3 },
  ]);
  // From here the numbering fails. That is logged and not told to the person, hence no
  // `unexpectedError`.
  reorderFormTemplates.mockRejectedValue(new Error("offline"));
  await expect(service.createFormTemplate(made)).resolves.toMatchObject({ id: "c" });
  expect(unexpectedError).not.toHaveBeenCalled();
});

test("what is new in a form counts also for somebody who may not see its template", async () => {
  provide(UserService, { signedIn: () => true, signInNumber: 1 });
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "a", formEnabled: true }),
  });
  provide(FormDataService, {
    loadFormTemplates: async () => [template("f", "form", 1)],
    loadFormAssignmentCount: () => Promise.reject(new Error("offline")),
  });
  // Constructing the service registers its listeners; events emitted earlier would not reach it.
  inject(FormTemplatesService);
  for (const id of ["f", "hidden"]) appEvents.emit("form-template:new", { id });
  // The listener reloads the templates before it notes the id as hidden, so the entry appears only
  // after a while.
  await vi.waitFor(() => expect(badgeOwners.form.find("hidden")).toEqual({}));
  // "f" was loaded and is listed once, as a template; hidden ones follow.
  expect(badgeOwners.form.all().map(([id]) => id)).toEqual(["f", "hidden"]);
  // Hidden ids are kept outside the service and have to go with the person they were meant for.
  appEvents.emit("user:signout");
  expect(badgeOwners.form.find("hidden")).toBeUndefined();
});
