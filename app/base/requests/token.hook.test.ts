/*
 * Runs the token hook inside the real client, with axios.request replaced by promises that each
 * test settles by hand. A test sends first, then answers by index in onTheWay, then looks at the
 * user service, the events or the failure. In between it can change the sign-in or the order of
 * the answers, which is what the hook's numbers are there for.
 */
import axios, { AxiosError, type AxiosRequestConfig, type AxiosResponse } from "axios";
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { BaseUrl } from "./base-url";
import { HttpClient, type RequestFailure } from "./http-client";
import { tokenAuthInterceptor } from "./token.hook";

const OWN = `${BaseUrl.user}me`;
const LOGIN = `${BaseUrl.authentication}login`;

/** Requests that are on their way, oldest first; the test answers them when it likes. */
let onTheWay: {
  sent: AxiosRequestConfig;
  answer: (status: number, token?: string) => Promise<void>;
}[];

beforeEach(() => {
  onTheWay = [];
  vi.spyOn(axios, "request").mockImplementation(
    (sent: AxiosRequestConfig) =>
      new Promise<never>((resolve, reject) => {
        onTheWay.push({
          sent,
          answer: async (status, token) => {
            const headers = token ? { "x-auth-token": token } : {};
            const response = { status, data: "body", headers } as AxiosResponse;
            // The error has to carry the response: without one the client would make it NO_ANSWER,
            // and the hook would see neither 401 nor 403.
            if (status < 400) resolve(response as never);
            else reject(new AxiosError("failed", undefined, undefined, undefined, response));
            // A timer fires after the waiting promise callbacks, so the client and its hooks have
            // dealt with the answer once this is over.
            await new Promise((done) => setTimeout(done));
          },
        });
      }),
  );
  inject(HttpClient).install(tokenAuthInterceptor);
});

/**
 * The user is JSON within JSON, hence stringified twice before the middle part is encoded.
 */
function token(id: string): string {
  return `head.${btoa(JSON.stringify({ user: JSON.stringify({ id, roles: [] }) }))}.signature`;
}

function signedInAs(id: string): UserService {
  const user = inject(UserService);
  user.signIn(token(id));
  return user;
}

test("the token goes to our own back end only, and only from there one is taken", async () => {
  const user = signedInAs("u1");
  const http = inject(HttpClient);
  const addresses = [OWN, "https://pictures.example/a.png", `${location.origin}/version.json`];
  for (const address of addresses) void http.get(address);
  void http.get(OWN, { vlRemoveAuthToken: true });

  // The second and third address are not our back end, though the third shares the origin of the
  // page; the fourth request opts out by its option.
  const sent = onTheWay.map(({ sent }) => sent.headers?.["X-AUTH-TOKEN"]);
  expect(sent).toEqual([token("u1"), undefined, undefined, undefined]);

  await onTheWay[1]!.answer(200, token("stranger"));
  expect(user.getToken()).toBe(token("u1"));
});

test("the first answer with a token signs in, later ones renew it", async () => {
  const signIn = vi.fn();
  appEvents.on("user:signin", signIn);
  const user = inject(UserService);
  void inject(HttpClient).post(LOGIN);
  await onTheWay[0]!.answer(200, token("u1"));
  void inject(HttpClient).get(OWN);
  // Somebody is signed in by now, so the hook stores this token instead of signing in again, and
  // the event stays at one call.
  await onTheWay[1]!.answer(200, `${token("u1")}2`);

  expect(user.getUserId()).toBe("u1");
  expect(user.getToken()).toBe(`${token("u1")}2`);
  expect(signIn).toHaveBeenCalledTimes(1);
});

test("an answer that comes late brings no older token", async () => {
  const user = signedInAs("u1");
  void inject(HttpClient).get(OWN);
  void inject(HttpClient).get(OWN);
  // If the two requests have the numbers 5 and 6, this answer sets tokenIsFrom to 6, and the token
  // that follows is dropped because 5 is less than 6.
  await onTheWay[1]!.answer(200, `${token("u1")}newer`);
  await onTheWay[0]!.answer(200, `${token("u1")}older`);
  expect(user.getToken()).toBe(`${token("u1")}newer`);
});

test("a picture that is not for this person ends no sign-in", async () => {
  const user = signedInAs("u1");
  const outcome = inject(HttpClient)
    .get(OWN, { responseType: "blob" })
    .catch((failure: RequestFailure) => failure.status);
  await onTheWay[0]!.answer(403);
  expect(await outcome).toBe(403);
  expect(user.signedIn()).toBe(true);
});

// A 403 to a GET counts only with refusalEndsSignIn, one to a change counts unless isUnasked is
// set. The rows go through these four cases.
test.each([
  { what: "a load", endsSignIn: false },
  { what: "the own record", options: { refusalEndsSignIn: true }, endsSignIn: true },
  {
    what: "a change that nobody has asked for",
    method: "put",
    options: { isUnasked: true },
    endsSignIn: false,
  },
  { what: "a change", method: "put", endsSignIn: true },
] as const)("a 403 to $what ends the sign-in: $endsSignIn", async (call) => {
  const user = signedInAs("u1");
  const http = inject(HttpClient);
  const options = "options" in call ? call.options : {};
  const sent = "method" in call ? http.put(OWN, {}, options) : http.get(OWN, options);
  // Each row fails by design; a rejection that nobody handles would fail the test run.
  sent.catch(() => undefined);
  await onTheWay[0]!.answer(403);
  expect(user.signedIn()).toBe(!call.endsSignIn);
});

test("a picture that a closing screen still asks for after the sign-out leaves the dialogs that follow", async () => {
  const closed = vi.fn();
  appEvents.on("close-all-modals", closed);
  const outcome = inject(HttpClient)
    .get(OWN, { responseType: "blob" })
    .catch((failure: RequestFailure) => failure.status);
  // Nobody is signed in, so the request left without a token. For a blob, the hook then returns
  // before it emits the event that closes the dialogs.
  await onTheWay[0]!.answer(401);
  expect(await outcome).toBe(401);
  expect(closed).not.toHaveBeenCalled();
});

test.each([
  { status: 200, renewed: token("u1") },
  { status: 401, renewed: undefined },
])("an answer $status to somebody who has signed out changes nothing", async (late) => {
  const user = signedInAs("u1");
  const outcome = inject(HttpClient)
    .get(OWN)
    .catch((failure: RequestFailure) => failure);
  // The request left under the first sign-in. Signing out and in again moves signInNumber on, so
  // sentUnder no longer matches it.
  await user.signOut();
  user.signIn(token("u2"));
  await onTheWay[0]!.answer(late.status, late.renewed);

  // Even the 200 is a failure here: the hook throws from response, the client catches that and
  // passes it to responseError, which sets isOutdated. The token that came with it is not stored.
  expect(await outcome).toMatchObject({ isOutdated: true });
  expect(user.getUserId()).toBe("u2");
  expect(user.getToken()).toBe(token("u2"));
});

test.each([
  { url: OWN, host: "our own back end", endsSignIn: true },
  { url: LOGIN, host: "the sign-in", endsSignIn: false },
  { url: "https://pictures.example/a.png", host: "another host", endsSignIn: false },
])("a refusal by $host ends the sign-in: $endsSignIn", async ({ url, endsSignIn }) => {
  const user = signedInAs("u1");
  const closed = vi.fn();
  appEvents.on("close-all-modals", closed);
  const outcome = inject(HttpClient)
    .get(url)
    .catch(() => undefined);
  await onTheWay[0]!.answer(401);
  await outcome;

  // The refusal by the sign-in stops at ASKS_FOR_SIGN_IN and the one by another host at
  // isOwnBackEnd. Both checks come before the event and the sign-out, so neither happens.
  expect(user.signedIn()).toBe(!endsSignIn);
  // The list holds the arguments of each call, so it also shows that the event came just once.
  expect(closed.mock.calls).toEqual(endsSignIn ? [[{ automaticSignOut: true }]] : []);
});
