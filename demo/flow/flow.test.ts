/*
 * Plays the form flow through HTTP requests injected into a single demo back end, and checks the
 * answers. The tests share one world, so what one of them sends is still there for the next;
 * numbers are therefore compared with a count taken just before. A form begins as a template, is
 * posted as a draft and then moves on by requests to form/action.
 */
import { expect, test } from "vitest";
import type {
  FormAssignmentCount,
  FormExportData,
  FormInstance,
  FormSending,
  FormTemplate,
} from "../../app/common/forms/form";
import { createDemoBackEnd } from "../server";
import { makeToken } from "../token";
import { World } from "../world";

const world = new World();
const backEnd = createDemoBackEnd(world);
const [ada, samir, anna, tom] = ["u1", "u2", "u3", "u4"] as const;

/**
 * With a payload the method defaults to PUT, without one to GET, so POST and DELETE have to be
 * named. Without a userId the token header is left out, as for a visitor. The status is returned
 * beside the body so that refusals can be checked too.
 */
async function ask<T = FormInstance>(
  userId: string | undefined,
  path: string,
  payload?: object,
  method: "GET" | "POST" | "PUT" | "DELETE" = payload ? "PUT" : "GET",
): Promise<{ status: number; body: T }> {
  const answer = await backEnd.inject({
    method,
    url: `/service/flow/v1/${path}`,
    headers: {
      "x-tenant-key": "corvane",
      ...(userId && { "x-auth-token": makeToken(world.user(userId)!, world) }),
    },
    payload,
  });
  return { status: answer.statusCode, body: answer.json() as T };
}

const templatesOf = async (userId?: string) =>
  (await ask<FormTemplate[]>(userId, userId ? "template" : "template/public")).body;
/**
 * The result can be undefined in spite of the assertion; the first test counts on that for a
 * template tom does not see.
 */
const named = async (name: string, userId: string = ada) =>
  (await templatesOf(userId)).find(({ title }) => title.en === name)!;

/**
 * Moves the template's id and version to templateId and templateVersion, so that they are not
 * taken for the form's own. Answers go by the index of the item: { 0: { value: 3 } } sets a value
 * on the first item and leaves the others alone.
 */
function formFrom({ id, version, ...content }: FormTemplate, answers: Record<number, object> = {}) {
  const items = content.items.map((item, index) => ({ ...item, ...answers[index] }));
  return { ...content, items, templateId: id, templateVersion: version, flowState: "INIT" };
}

test("everybody sees the forms that are meant for them, visitors the public ones", async () => {
  expect(await named("Saturday shift", samir)).toMatchObject({
    currentUserHasPermissionToStartProcess: true,
  });
  expect(await named("Saturday shift", tom)).toBeUndefined();
  expect(await named("What shall we cook?", anna)).toMatchObject({
    currentUserHasPermissionToStartProcess: false,
  });
  expect((await templatesOf()).map(({ title }) => title.en)).toEqual(["Enquiry", "Book a visit"]);
});

test("a form goes from its sender over two who work on it to its end, and only once", async () => {
  const template = await named("New equipment", tom);
  const draft = (await ask(tom, "form", formFrom(template), "POST")).body;
  expect(draft.histories).toHaveLength(1);
  const [computers] = template.recipients!.L1!;
  const forward = { formId: draft.id, actionType: "FORWARD", recipientIds: [computers!.id] };
  expect((await ask(tom, "form/action", forward)).body.flowState).toBe("L1");
  // The form has left INIT, so it now has to be assigned to whoever acts on it. It is no longer
  // with tom, and the same request ends in 409.
  expect((await ask(tom, "form/action", forward)).status).toBe(409);

  const [harpreet] = computers!.restriction.userIds!;
  const count = async () =>
    (await ask<FormAssignmentCount>(harpreet!, "form/assignment/count")).body.formCount;
  const before = await count();
  const [buyers] = template.recipients!.L2!;
  // From L1 the same action leads to L2. The buyers replace the former assignees, which is why the
  // count for harpreet falls by one.
  await ask(harpreet!, "form/action", { ...forward, recipientIds: [buyers!.id] });
  expect(await count()).toBe(before - 1);
  const [henrik] = buyers!.restriction.userIds!;
  const last = await ask(henrik!, "form/action", { formId: draft.id, actionType: "ACCEPT" });
  // The first entry comes from the draft itself, the other three from one action each.
  expect(last.body.histories.map(({ to }) => to)).toEqual(["INIT", "L1", "L2", "CONFIRM"]);
});

test("everybody answers a survey in a form of their own, until it is closed", async () => {
  const template = await named("How is work?", ada);
  const draft = (await ask(ada, "form", formFrom(template), "POST")).body;
  const restriction = { userIds: [anna, tom] };
  // No recipient list is named, so the restriction in the action decides who gets the survey.
  await ask(ada, "form/action", { formId: draft.id, actionType: "FORWARD", restriction });
  const sendings = () => ask<FormSending[]>(ada, `form/template/${template.id}/multiple`);
  const sending = (await sendings()).body.find(({ formId }) => formId === draft.id)!;
  const formOf = async (userId: string) =>
    (await ask<FormInstance[]>(userId, "form/assignment?fetchSize=50&type=survey")).body.find(
      ({ multipleRefId }) => multipleRefId!.id === sending.refId.id,
    )!;

  const own = await formOf(anna);
  await ask(anna, `form/${own.id}`, {
    ...own,
    items: own.items.map((item, index) => (index === 0 ? { ...item, value: 0 } : item)),
  });
  await ask(anna, "form/action", { formId: own.id, actionType: "ACCEPT" });
  // Has to be fetched before the survey is closed, because forms of a closed sending drop out of
  // the assignments.
  const late = await formOf(tom);
  await ask(ada, `form/${sending.refId.id}/closed`, { closed: true });
  const answer = { formId: late.id, actionType: "ACCEPT" };
  expect((await ask(tom, "form/action", answer)).status).toBe(409);

  const { statistic } = (await sendings()).body.find(({ formId }) => formId === draft.id)!;
  expect(statistic).toMatchObject({ confirm: [anna], unread: [tom] });
  const path = `form/template/${template.id}/multiple/${sending.refId.id}/export`;
  const { definitions, records } = (await ask<FormExportData>(ada, path)).body;
  expect(definitions.map(({ type }) => type)).toEqual(["SCALE", "DROP_DOWN", "TEXT"]);
  // One record for each person asked: the 0 from anna comes out as the text "0" and is not taken
  // for an empty answer, while the record for tom holds no values.
  expect(records.map(({ data }) => data.map(({ value }) => value))).toEqual([["0"], []]);
});

test("a preview that its sender deletes leaves nothing among what was sent", async () => {
  const template = await named("How is work?", ada);
  const draft = (await ask(ada, "form", formFrom(template), "POST")).body;
  const countSent = async () =>
    (await ask<FormSending[]>(ada, `form/template/${template.id}/multiple`)).body.length;
  const before = await countSent();
  const restriction = { userIds: [ada] };
  const toMyself = { formId: draft.id, actionType: "FORWARD", restriction, preview: true };
  await ask(ada, "form/action", toMyself);
  expect(await countSent()).toBe(before + 1);

  const assigned = await ask<FormInstance[]>(ada, "form/assignment?fetchSize=50&type=survey");
  const { id } = assigned.body.find(({ preview }) => preview)!;
  // This is the id of the preview form, not of the sending, yet the whole sending goes with it.
  // The undefined payload is there to reach the method parameter.
  await ask(ada, `form/${id}`, undefined, "DELETE");
  expect(await countSent()).toBe(before);
});
