/*
 * Builds a world with thousands of people and checks that nobody in the demo company shares an
 * address, a mobile number or a drawn face with another.
 */
import parsePhoneNumber from "libphonenumber-js/max";
import { expect, test } from "vitest";
import { drawPortrait } from "./image/pictures/portrait";
import { World } from "./world";

test("thousands of people have an address, a number and a face of their own", () => {
  const { users } = new World({ people: 5000 });
  const corvane = users.filter(({ tenantKey }) => tenantKey === "corvane");
  // The 5000 come on top of the 60 whom the company has anyway.
  expect(corvane).toHaveLength(5060);
  expect(corvane.filter(({ admin }) => admin)).toHaveLength(1);

  const ofAll = (read: (user: (typeof users)[number]) => string | undefined) =>
    corvane.map(read).filter((value) => value !== undefined);
  const lists = [
    ofAll(({ username }) => username),
    ofAll(({ mobilePhoneNumber }) => mobilePhoneNumber),
    ofAll(({ id, looks }) => looks && String(drawPortrait(id, looks))),
  ];
  // A set drops duplicates, so two equal values make it shorter than the list. People without a
  // value, such as a mobile number, were left out before.
  for (const list of lists) expect(new Set(list).size).toBe(list.length);
  for (const address of lists[0]!) expect(address).toMatch(/^[a-z][a-z.-]*\d*@corvane\.example$/);
  for (const number of lists[1]!) expect(parsePhoneNumber(number)?.getType()).toBe("MOBILE");
});
