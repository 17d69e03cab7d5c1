/*
 * Checks that ids are escaped into one step below the root, and that dots alone are refused.
 */
import { expect, test } from "vitest";
import { path } from "./path";

const ROOT = "https://app.example/service/user/v1/";

test.each([
  ["u1", "u1"],
  ["../../user/v1/u3/feed/calendar", "..%2F..%2Fuser%2Fv1%2Fu3%2Ffeed%2Fcalendar"],
  ["a?b#c", "a%3Fb%23c"],
])("the id %j stays one step of the path", (id, step) => {
  const address = path`${ROOT}${id}/group/${7}`;
  expect(address).toBe(`${ROOT}${step}/group/7`);
  // Parsing resolves real steps up and cuts at ? and #, so an unescaped id would show here.
  expect(new URL(address).pathname).toBe(`/service/user/v1/${step}/group/7`);
});

test.each([".", ".."])("%j is no id", (id) => {
  expect(() => path`${ROOT}${id}`).toThrow("is no id");
});
