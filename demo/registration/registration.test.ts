/*
 * Plays through registration and password changes by injecting requests into the demo back end, so
 * no port is opened. The world starts with fixed codes such as "ABC123", and the tests read later
 * ones from the first message in the mailbox, which is the newest. Some tests also change users in
 * the world directly, to see how the calls answer then.
 */
import { beforeEach, expect, test } from "vitest";
import { createDemoBackEnd } from "../server";
import { World } from "../world";

let world: World;
let backEnd: ReturnType<typeof createDemoBackEnd>;

// The tests use up codes and change users, so each needs a world of its own.
beforeEach(() => {
  world = new World();
  backEnd = createDemoBackEnd(world);
});

async function ask(
  method: "POST" | "PUT",
  path: string,
  payload: object,
  tenantKey = "corvane",
): Promise<{ status: number; body: Record<string, unknown>; token: unknown }> {
  const headers = { "x-tenant-key": tenantKey };
  // An answer may have no body, and parsing that as JSON would throw.
  const answer = await backEnd.inject({ method, url: `/service/${path}`, headers, payload });
  return {
    status: answer.statusCode,
    body: answer.body ? answer.json() : {},
    token: answer.headers["x-auth-token"],
  };
}

/**
 * The service reads the first entry of the list, which is null where no second factor is given.
 */
const confirm = (code: string, value?: string, tenantKey?: string) =>
  ask(
    "POST",
    "registration/v1/confirmation/code",
    { code, multiFactorAuth: [value ? { customFieldId: "6", value } : null] },
    tenantKey,
  );

test("an invitation on paper becomes a member with a verified address, once", async () => {
  // Small letters work, since the service turns the code into capitals. This code went out as a
  // letter, so it proves no address yet.
  const invited = await confirm("abc123");
  expect(invited.body).toMatchObject({ id: "r1", emailExists: false, lastname: "Lee" });

  const address = { username: "ann@corvane.example", registrationId: "r1", language: "en" };
  await ask("POST", "registration/v1/", address);
  // This second code went to the address, so entering it verifies that address for the same
  // registration, r1.
  const { code } = world.mailbox.messages[0]!;
  expect((await confirm(code)).body).toMatchObject({ id: "r1", emailExists: true });

  const setPassword = (password: string) =>
    ask("POST", "registration/v1/confirmation/r1/password", { password });
  expect((await setPassword("password")).body).toEqual({
    status: { details: { password: "TOO_COMMON" } },
  });
  // A refused password leaves the registration open. The first accepted one confirms the user, and
  // from then on password, code and a new request each answer 409.
  expect((await setPassword("welcome-2026")).token).toBeDefined();
  expect((await setPassword("welcome-2026")).status).toBe(409);
  expect((await confirm(code)).status).toBe(409);
  expect((await ask("POST", "registration/v1/", address)).status).toBe(409);
  const name = { username: "ann@corvane.example", password: "welcome-2026" };
  expect((await ask("POST", "authentication/v1/login", name)).token).toBeDefined();
});

test("an invitation is one mail with one code, which a reminder repeats", () => {
  const { registrations, mailbox, users } = world;
  const francesca = users.find(({ id }) => id === "u60")!;
  const { length } = mailbox.messages;
  // Makes the code without sending anything, so the mailbox keeps its length.
  const code = registrations.codeOf(francesca);
  expect(mailbox.messages).toHaveLength(length);
  const address = { username: "francesca@corvane.example" };
  for (const count of [1, 2]) {
    expect(registrations.remind(francesca, address)).toBe(true);
    expect(mailbox.messages).toHaveLength(length + count);
    expect(mailbox.messages[0]).toMatchObject({ by: "Email", code });
  }
  // Two reminders have sent the code again without adding it to the list twice.
  expect(registrations.of(francesca).codes).toEqual([code]);
});

test("codes belong to their company, which may ask for more and has some values only once", async () => {
  const confirmAtBakery = (value?: string) => confirm("RYE357", value, "lindqvist");
  // The code exists, but at another company, which looks the same as no code at all.
  expect((await confirm("RYE357", "10007")).status).toBe(404);
  expect((await confirmAtBakery()).status).toBe(401);
  const { body } = await confirmAtBakery("10007");
  const save = (custom6: string) =>
    ask("PUT", `registration/v1/confirmation/${body.id}`, { ...body, custom6 });
  // Somebody else at the bakery has 10001 already, while 10008 is free.
  expect((await save("10001")).body).toEqual({ status: { details: { customFieldId: "6" } } });
  expect((await save("10008")).status).toBe(200);
});

test("whoever is deactivated gets no new password, and whoever is deleted comes back with no code", async () => {
  const askForCode = async () =>
    (await ask("POST", "user/v1/newpassword", { username: "tom@corvane.example" })).status;
  const check = async (code: string) =>
    (await ask("PUT", "user/v1/changepassword/check", { code })).status;
  expect(await askForCode()).toBe(200);
  const { code } = world.mailbox.messages[0]!;
  expect(await check(code)).toBe(200);
  world.named("tom").enabled = false;
  // Asking for a new code finds nobody, and the code sent before no longer works either.
  expect([await askForCode(), await check(code)]).toEqual([404, 409]);

  expect((await confirm("NEW456")).status).toBe(200);
  // A deleted user's registration is no longer searched, so the code that has just worked is
  // unknown.
  world.named("tomas").state = "DELETED";
  expect((await confirm("NEW456")).status).toBe(404);
});

test("a new password takes the place of the old one, and its code works once", async () => {
  const check = () => ask("PUT", "user/v1/changepassword/check", { code: "key246" });
  const { confirmationId } = (await check()).body;
  const body = { password: "brand-new-26", confirmationId };
  expect((await ask("POST", "user/v1/changepassword/confirmation", body)).token).toBeDefined();
  expect((await check()).status).toBe(409);
  const signIn = (password: string) =>
    ask("POST", "authentication/v1/login", { username: "tom@corvane.example", password });
  expect((await signIn("welcome-2026")).status).toBe(401);
  expect((await signIn("brand-new-26")).status).toBe(200);
});
