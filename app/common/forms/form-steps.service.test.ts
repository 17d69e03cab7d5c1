/*
 * Runs FormStepsService against fakes that are provided anew before each test. The data fake notes
 * saves, sent actions and deletions in the shared `calls`, in the order they happen, so one
 * comparison shows what was sent and that the form was saved first. A test that needs other
 * answers replaces a fake before it injects the service, which takes its FormDataService into a
 * field when it is constructed.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { FlowState, FlowType, FormActionRequest, FormInstance, FormRecipients } from "./form";
import { FormDataService } from "./form-data.service";
import { FormStepsService } from "./form-steps.service";
import { FormTemplatesService } from "./form-templates.service";

/**
 * The service tells failures apart by kind: 404 means no draft, 409 a conflict, and 500 stands
 * here for the rest.
 */
const FAILURE = (status: number) =>
  new RequestFailure(status, undefined, {}, { method: "GET", url: "" });

const unexpectedError = vi.fn(async () => undefined);
let calls: unknown[];
/**
 * Called only when the service loads, so a rejected promise is not made before somebody handles
 * it.
 */
let drafts: () => Promise<FormInstance[]>;

beforeEach(() => {
  calls = [];
  unexpectedError.mockClear();
  provide(UserService, { signedIn: () => true, getUserId: () => "me", signInNumber: 1 });
  provide(FormTemplatesService, { refreshFormTemplates: async () => undefined });
  provide(NotificationFactory, {
    showWithSpinner: () => undefined,
    hide: () => undefined,
    unexpectedError,
  });
  provide(VlModalService, {
    // Differs from the "r1" of the single lists: "r2" in a sent action proves that the dialog was
    // asked, "r1" that the only list was taken without it.
    showChooseElement: async () => "r2",
    showAddUsersAndUserGroupsFromRight: async ({ use } = {}) => {
      // Whoever chooses presses again until it is sent.
      while (!(await use!(chosen)));
      // The service doesn't read this: it answers with what the last call of `use` came to.
      return chosen;
    },
  });
  provide(FormDataService, {
    loadMyInitForms: () => drafts(),
    deleteForm: async (id) => calls.push(`delete ${id}`),
    updateForm: async (form) => {
      calls.push(`save ${form.id}`);
      return form;
    },
    // Leaves out the form's id, so that the rows below name only what differs between the steps.
    async processForm({ formId: _, ...action }: FormActionRequest) {
      calls.push(action);
      return { items: [] as FormInstance["items"] } as FormInstance;
    },
  });
});

const lists = (...ids: string[]) => ids.map((id) => ({ id, restriction: {} }));
const chosen = { userIds: ["u1"], userGroupIds: ["g1"] };

// Each row gives the lists under the key that its step looks up: L1 of LEVEL_TWO reads "L2", finds
// two lists and asks. With null, a FORWARD step asks for people instead. A row that ends without
// an action expects that nothing is saved or sent.
test.each<[FlowType, FlowState, FormRecipients | null, ...sent: object[]]>([
  ["LEVEL_ONE", "INIT", { L1: lists("r1") }, { actionType: "FORWARD", recipientIds: ["r1"] }],
  ["LEVEL_ONE", "INIT", null, { actionType: "FORWARD", restriction: chosen }],
  ["LEVEL_TWO", "L1", { L2: lists("r1", "r2") }, { actionType: "FORWARD", recipientIds: ["r2"] }],
  ["LEVEL_TWO", "L2", null, { actionType: "ACCEPT" }],
  ["LEVEL_ZERO", "INIT", { CONFIRM: lists("r1") }, { actionType: "ACCEPT", recipientIds: ["r1"] }],
  // A mail without an address: nobody is asked for people, and nothing is sent.
  ["LEVEL_ZERO", "INIT", null],
])("a form of %s in %s goes on to %o", async (flowType, flowState, recipients, ...sent) => {
  const form = { id: "f1", flowType, flowState, recipients, items: [] } as unknown as FormInstance;
  await inject(FormStepsService).doNextStepForForm(form, {});
  const [action] = sent;
  // Of these rows, only L2 has a step without a recipients key. The service adds `preview` just
  // where there is one, so that action goes out without it.
  const isHandedOn = action && flowState !== "L2";
  expect(calls).toEqual(
    action ? ["save f1", { ...action, ...(isHandedOn && { preview: false }) }] : [],
  );
  expect(unexpectedError).toHaveBeenCalledTimes(action ? 0 : 1);
});

// The first send fails with 500, `use` answers falsely and the fake dialog presses again, which
// succeeds. The second send meets 409: `use` answers true to close the dialog, yet the caller
// still gets the rejection. That makes 2 + 1 = 3 calls; a fourth would mean that a conflict was
// tried again.
test("whom a form could not be sent to is still chosen, until nobody can send it any more", async () => {
  const processForm = vi.fn();
  provide(FormDataService, { updateForm: async (form) => form, processForm });
  const form = { id: "f1", flowType: "LEVEL_ONE", flowState: "INIT", items: [] } as never;
  const send = () => inject(FormStepsService).doNextStepForForm(form, {});
  processForm.mockRejectedValueOnce(FAILURE(500)).mockResolvedValueOnce({ id: "f1", items: [] });
  expect(await send()).toMatchObject({ id: "f1" });
  processForm.mockRejectedValueOnce(FAILURE(409));
  await expect(send()).rejects.toMatchObject({ status: 409 });
  expect(processForm).toHaveBeenCalledTimes(3);
});

test("only an answer says that there is no draft: without one, a second would be made", async () => {
  const load = () => inject(FormStepsService).loadMyInitForm("t1");
  drafts = () => Promise.reject(FAILURE(404));
  expect(await load()).toBeUndefined();
  drafts = () => Promise.reject(FAILURE(500));
  await expect(load()).rejects.toMatchObject({ status: 500 });
});

test("of several drafts, only those without a word go, and the last one with words comes first", async () => {
  const title = { en: "Safety" };
  const getCachedFormTemplateWrapper = () => ({ formTemplate: { title } }) as never;
  provide(FormTemplatesService, { getCachedFormTemplateWrapper });
  // A changed title counts as written only with `multiple`; without it, "composed" would be
  // deleted too.
  const config = { multiple: true };
  const draftOf = (id: string, answer: object, composed = {}) =>
    ({ id, title, config, items: [{ type: "GRID", ...answer }], ...composed }) as never;
  const cell = { rowId: "r", columnId: "c" };
  const load = () => inject(FormStepsService).loadMyInitForm("t1");
  drafts = async () => [
    draftOf("empty", { values: [null, null] }),
    draftOf("composed", {}, { title: { en: "Icy yards" } }),
    draftOf("answered", { values: [null, cell] }),
    draftOf("newer", { value: "" }),
  ];
  // "composed" and "answered" are both written, and the later of them wins, though "newer" stands
  // after it in the list.
  expect(await load()).toMatchObject({ id: "answered" });
  // "composed" is neither opened nor deleted, so it can come up later. The service doesn't wait
  // for deletions, but each one reaches the fake before the draft is returned.
  expect(calls).toEqual(["delete empty", "delete newer"]);
  // With nothing written in either, the last of all drafts is taken.
  drafts = async () => [draftOf("old", {}), draftOf("new", {})];
  expect(await load()).toMatchObject({ id: "new" });
});

test("who saves a form that somebody else has completed no longer finds it among what waits", async () => {
  // The conflict comes before anything reads the form, so an empty object will do below. Without a
  // source given, it counts as a member's, and only then is the event emitted.
  provide(FormDataService, { updateForm: () => Promise.reject(FAILURE(409)) });
  const listAnew = vi.fn();
  appEvents.on("form:processed", listAnew);
  await expect(inject(FormStepsService).updateForm({} as FormInstance)).rejects.toThrow();
  expect(listAnew).toHaveBeenCalledOnce();
});
