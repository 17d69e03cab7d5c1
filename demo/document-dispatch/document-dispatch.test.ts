/*
 * Checks documents that are sent to people one by one: first how a file name yields its recipient,
 * then the calls that list, open and delete them. The calls are injected into a back end built
 * over a new World before each test, so a deletion in one test isn't felt in the next. The later
 * tests rely on the dispatches that a new World starts with, and take ids from the answers instead
 * of fixing them.
 */
import { beforeEach, expect, test } from "vitest";
import { createDemoBackEnd } from "../server";
import { makeToken } from "../token";
import { World } from "../world";
import { identifierIn } from "./recipient";

// Rows three and four hold the marker twice. Read from behind, the last one counts, and read from
// the front, the first: 2026_11_56789 gives 56789, and 56789.v2_Pay_roll gives 56789.v2. The dot
// in v2 shows that just the last extension is cut off.
test.each([
  { name: "Payroll_56789.pdf", marker: "_", isBefore: false, expected: "56789" },
  { name: "56789_Payroll.pdf", marker: "_", isBefore: true, expected: "56789" },
  { name: "2026_11_56789.pdf", marker: "_", isBefore: false, expected: "56789" },
  { name: "56789.v2_Pay_roll.pdf", marker: "_", isBefore: true, expected: "56789.v2" },
  { name: "Payroll.pdf", marker: "_", isBefore: false, expected: undefined },
  { name: "Payroll_.pdf", marker: "_", isBefore: false, expected: undefined },
])("$name is for $expected", ({ name, marker, isBefore, expected }) => {
  const settings = { documentMarker: marker, documentMarkerPrefixEnabled: isBefore };
  expect(identifierIn(name, settings)).toBe(expected);
});

let world: World;
let backEnd: ReturnType<typeof createDemoBackEnd>;

beforeEach(() => {
  world = new World();
  backEnd = createDemoBackEnd(world);
});

async function ask(name: string, url: string, method: "GET" | "PUT" | "DELETE" = "GET", body = {}) {
  const headers = { "x-auth-token": makeToken(world.named(name), world) };
  const payload = method === "PUT" ? body : undefined;
  return backEnd.inject({ method, url: `/service/${url}`, headers, payload });
}

test("a document is for its recipient alone, from its delivery until it is deleted", async () => {
  const [{ id: definitionId }] = (await ask("ada", "flow/v1/dispatch/definition")).json();
  const [mapping] = (
    await ask("ada", `flow/v1/dispatch/definition/${definitionId}/mapping`)
  ).json();
  const address = `flow/v1/dispatch/mapping/${mapping.id}`;
  const { entries } = (await ask("ada", address)).json();
  const { documentGalleryId, id } = entries.find(
    ({ lastName }: { lastName: string }) => lastName === "Müller",
  );

  const file = `document/v1/dispatch/document/${documentGalleryId}`;
  // Anna is the recipient, ada the sender, and tom is neither. He gets 404 and not 403, the same
  // answer as everybody gets after the deletion.
  const mayOpen = async () =>
    Promise.all(["anna", "tom", "ada"].map(async (name) => (await ask(name, file)).statusCode));
  // Looks for the id with its quotes, so that a longer id containing it can't match.
  const isListed = async (name: string) =>
    (await ask(name, "content/v1/search/document")).body.includes(`"${documentGalleryId}"`);
  expect(await mayOpen()).toEqual([200, 404, 200]);
  // Ada may open what she has sent, but the search doesn't list it among her documents.
  expect([await isListed("anna"), await isListed("tom"), await isListed("ada")]).toEqual([
    true,
    false,
    false,
  ]);
  expect((await ask("anna", address)).statusCode).toBe(404);

  await ask("ada", `${address}/entry/${id}`, "DELETE");
  expect(await mayOpen()).toEqual([404, 404, 404]);
  expect(await isListed("anna")).toBe(false);
});

test("with a dispatch, and with a whole kind, every document of it is gone", async () => {
  const lists = async () => {
    const people = world.users.slice(0, 4).map(({ username }) => username.split("@")[0]!);
    const answers = await Promise.all(
      people.map((name) => ask(name, "content/v1/search/document")),
    );
    return answers.map(({ body }) => body.match(/payslip_[\d-]+_\d+/g)?.length ?? 0);
  };
  const [{ id }] = (await ask("ada", "flow/v1/dispatch/definition")).json();
  const [mapping] = (await ask("ada", `flow/v1/dispatch/definition/${id}/mapping`)).json();
  // Three monthly payslips for each person. The mapping deleted next is one month, which leaves
  // two, and the definition then takes the remaining mappings with it.
  expect(await lists()).toEqual([3, 3, 3, 3]);
  await ask("ada", `flow/v1/dispatch/mapping/${mapping.id}`, "DELETE");
  expect(await lists()).toEqual([2, 2, 2, 2]);
  await ask("ada", `flow/v1/dispatch/definition/${id}`, "DELETE");
  expect(await lists()).toEqual([0, 0, 0, 0]);
});
