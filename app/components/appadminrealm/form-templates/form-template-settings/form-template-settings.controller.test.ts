/*
 * Opens the settings on new templates, changes them without a screen and looks at what done hands
 * to close. The user and the popups are stubs. Both mocks are shared by the tests, and result
 * reads the first call of close, so a test that finishes two dialogs has to clear it in between.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import type { DesignedTemplate, FormRecipient, FormType } from "@/common/forms/form";
import { newTemplate } from "@/common/forms/new-template";
import { provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { FormTemplateSettingsController } from "./form-template-settings.controller";

const alert = vi.fn(async (_title: string) => true);
const close = vi.fn();

beforeEach(() => {
  // mockClear forgets the calls but keeps the implementation, so alert goes on answering true.
  alert.mockClear();
  close.mockClear();
  provide(UserService, { getUserId: () => "me" });
  provide(VlPopupService, { alert: alert as never });
});

function open(type: FormType, changes: Partial<DesignedTemplate> = {}) {
  const formTemplate = { ...newTemplate(type), ...changes };
  return new FormTemplateSettingsController({ formTemplate }, close);
}

/**
 * Each list has an address, so one without users shows whether addresses alone keep it.
 */
const list = (id: string, ...userIds: string[]): FormRecipient => ({
  id,
  title: { en: id },
  restriction: { userIds, emails: ["desk@corvane.example"] },
});
const result = (): DesignedTemplate => close.mock.calls[0]![0];

test("what was only there to be filled in is not stored, and is no change", async () => {
  const vm = open("survey");
  // The lists and texts that complete has added belong to the starting point already.
  expect(vm.hasUnsavedChanges()).toBe(false);
  await vm.done();
  const mine = { userIds: ["me"], userGroupIds: null };
  expect(result()).toMatchObject({
    recipients: null,
    selectRestriction: mine,
    startRestriction: mine,
    stateMessages: { L1: { en: "" }, CANCEL: { en: "" } },
  });
});

test("a form that leaves the app by mail needs addresses, and one that stays keeps none", async () => {
  const vm = open("form", { recipients: { L1: [list("yard", "ann")] } });
  vm.settings.flowType = "LEVEL_ZERO";
  await vm.done();
  // CONFIRM still has its blank address, which is not valid, so done ends before closing.
  expect(close).not.toHaveBeenCalled();
  vm.settings.listsOf("CONFIRM")[0]!.restriction.emails = ["office@corvane.example"];
  vm.settings.draft.anonymous.INIT = true;
  await vm.done();
  // The L1 list with ann is gone, because a form by mail does not use that step.
  expect(Object.keys(result().recipients!)).toEqual(["CONFIRM"]);
  expect(result().anonymous.INIT).toBe(false);

  close.mockClear();
  // L2 is not used in the flow of a new form, and "mail" is empty once its address is gone. What
  // remains is "old", without title and address.
  const recipients = { L2: [list("two", "bob")], CONFIRM: [list("old", "ann"), list("mail")] };
  await open("form", { recipients }).done();
  const restriction = { userIds: ["ann"], userGroupIds: [], emails: [] };
  expect(result().recipients).toEqual({ CONFIRM: [{ id: "old", restriction }] });
});

test("visitors can't choose who gets their form", async () => {
  const vm = open("form");
  // The L1 list of a new form is empty, so the switch goes back to false and the first alert
  // appears.
  await vm.setPublic(true);
  expect(vm.settings.draft.config.activeInPublicArea).toBe(false);
  vm.settings.listsOf("L1")[0]!.restriction.userIds.push("ann");
  await vm.setPublic(true);
  expect(vm.settings.draft.config.activeInPublicArea).toBe(true);
  // A second list is too many even while it is empty, since the number is checked before the
  // content. done repeats the check that setPublic made.
  vm.settings.addList("L1");
  await vm.done();
  expect(close).not.toHaveBeenCalled();
  expect(alert.mock.calls.map(([title]) => title)).toEqual([
    "form-template-settings.popup.title.recipient_has_to_be_configured_in_public_area",
    "form-template-settings.popup.title.only_one_recipient_may_be_configured_in_public_area",
  ]);
});

test("whoever works on a form second sees its questions, also when he no longer does", async () => {
  const vm = open("form");
  vm.settings.flowType = "LEVEL_TWO";
  vm.settings.listsOf("L2")[0]!.restriction.userIds.push("bob");
  // In this flow bob's list is not stored, and L1 is empty, so recipients becomes null. The L2
  // that was added to the readers stays.
  vm.settings.flowType = "LEVEL_ONE";
  vm.settings.days = 2;
  vm.settings.tellSender("push", false);
  await vm.done();
  expect(result()).toMatchObject({
    recipients: null,
    config: { waitSecondsBeforeNextRunPerUser: 172_800 },
  });
  expect(result().items[0]!.readable).toContain("L2");
  // Switching push off takes the badge along, and CANCEL is set together with CONFIRM.
  expect(result().notifications.CANCEL).toEqual({ push: false, email: false, badge: false });
});
