/*
 * Sends a record through a full address and back, with characters that have a meaning of their own
 * in addresses.
 */
import { expect, test } from "vitest";
import { appRouter } from "@/base/router/app-router";
import { states } from "@/routes/states";
import { addressOf, recordIn } from "./address";

test("a record comes out of the address as it went in, and nonsense as nothing", () => {
  for (const state of states) appRouter.addRoute(state);
  const quizResult = { title: "100 % „gut“ / a?b#c&d=e+f", questions: [{ answer: null }] };
  const { fullPath } = appRouter.resolve(
    addressOf("public.main.quiz_result", { quizResult, from: "menu", missing: undefined }),
  );

  const { params, query } = appRouter.resolve(fullPath);
  expect(recordIn(params.quizResult)).toEqual(quizResult);
  expect(query).toEqual({ from: "menu" });
  // The first is broken JSON, the second valid JSON but no object, and the third becomes the text
  // "undefined", which does not parse.
  expect([recordIn("{"), recordIn("7"), recordIn(undefined)]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});
