/*
 * Checks courseOf against ways of a form written as short strings. Each string is turned into
 * histories, and the result is told back as one line, so that the table reads as input and
 * expected output.
 */
import { expect, test } from "vitest";
import type { FlowState, FormInstance } from "./form";
import { courseOf } from "./form-course";

const noBody = { INIT: false, L1: false, L2: false };

/**
 * Each word is a state with an optional user id after a colon, and the state before it becomes its
 * from. "INIT L1:ann" gives an entry to INIT without a from, then one from INIT to L1 by ann. The
 * last word is also the current flowState, unless others replaces it.
 */
function form(way: string, others: object = {}): FormInstance {
  const states = way.split(" ");
  const histories = states.map((state, index) => {
    const [to, userId] = state.split(":") as [FlowState, string?];
    return { from: states[index - 1]?.split(":")[0], to, userId, createdAt: `${index}` };
  });
  return {
    type: "form",
    flowType: "LEVEL_ONE",
    flowState: histories.at(-1)!.to,
    anonymous: noBody,
    config: { multiple: false },
    histories,
    ...others,
  } as unknown as FormInstance;
}

const many = { config: { multiple: true } };

test.each<[string, FormInstance, string]>([
  [
    "sent without a name and not read yet",
    form("INIT L1", { anonymous: { ...noBody, INIT: true } }),
    "anonymous; form_created -; in_process",
  ],
  [
    "rejected by the first of two",
    form("INIT L1:ann CANCEL:bob", { flowType: "LEVEL_TWO" }),
    "form_created ann; first_receiver bob; completed_by bob; rejected",
  ],
  [
    "sent by mail",
    form("INIT CONFIRM:ann", { flowType: "LEVEL_ZERO" }),
    "form_created ann; completed",
  ],
  [
    "a survey whose answers have no names",
    form("INIT L1:ann", { type: "survey", ...many, anonymous: { ...noBody, L1: true } }),
    "anonymous; survey_created ann",
  ],
  [
    "a campaign of somebody who is not named",
    form("INIT L1 CONFIRM:bob", { type: "campaign", ...many }),
    "confirmed_by bob",
  ],
])("the way of a form: %s", (_, instance, expected) => {
  const { isAnonymous, stations, status } = courseOf(instance);
  const told = [
    ...(isAnonymous ? ["anonymous"] : []),
    ...stations.map(({ label, step }) => `${label.split(".").at(-1)} ${step.userId ?? "-"}`),
    ...(status ? [status.split(".").at(-1)] : []),
  ];
  expect(told.join("; ")).toBe(expected);
  // With the creator hidden, no station may be labelled as created. A form sent by mail is the
  // exception, since its completing step carries that label.
  expect(courseOf(instance, true).stations.some(({ label }) => /_created/.test(label))).toBe(
    instance.flowType === "LEVEL_ZERO",
  );
});
