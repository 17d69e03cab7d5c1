/*
 * Runs the real SwitchTenantService against a small fake session: one token, one current company
 * and a sign-in that accepts a single password. Each sign-in and sign-out adds a line to `visited`
 * with the company of that moment, so the tests can check order as well as outcome. The helper
 * `switchTo` starts a change, lets the fake clock pass the service's pause and then answers the
 * popups one by one.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { Answer } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { storedEntry } from "@/base/storage/stored-entry";
import { vlStorage } from "@/base/storage/vl-storage";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { inject, provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { AuthDataService, type SignInData } from "./auth-data.service";
import { SwitchTenantService, type TenantTokenRecord } from "./switch-tenant.service";

const company = (name: string): TenantProperties => ({
  appKey: "corvane",
  tenantKey: name,
  tenantName: name,
});

let current: TenantProperties;
/** Who is signed in where, one after the other. */
let visited: string[];
const signIn = vi.fn<(data: SignInData) => Promise<Answer>>();

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  current = company("mill");
  visited = [];
  let token: string | undefined = "token of mill";
  const store = (next?: string) => {
    token = next;
    // Reads `current` at the time of the call: a sign-out that came after the change of company
    // would be noted as "bakery: nobody" instead of "mill: nobody".
    visited.push(`${current.tenantKey}: ${next ?? "nobody"}`);
  };
  provide(UserService, {
    getToken: () => token,
    signedIn: () => Boolean(token),
    signIn: store,
    signOut: async () => {
      store();
      // The list of tokens goes with the sign-in here, so it survives a change only because the
      // service copies it before and writes it back at the end.
      vlStorage.forgetSignIn();
    },
  });
  signIn.mockImplementation(async ({ username, password }) => {
    // Throws before `store` runs, so `signedIn()` stays false, and by that the service tells a
    // failure.
    if (password !== "right") throw new Error();
    store(`token of ${username}`);
    return {} as Answer;
  });
  provide(AuthDataService, { signIn });
  provide(TenantConfigurationService, {
    getTenantProperties: () => current,
    overwriteTenantPropertiesWithCachedTenantProperties: (next) => void (current = next),
  });
  provide(NavigationService, { navigateToHome: vi.fn() });
});

/** Changes the company, and gives these answers to the questions on the way. */
async function switchTo(name: string, ...answers: string[]): Promise<void> {
  // Not awaited yet, because the change cannot end before the clock and the popups below have
  // moved on.
  const change = inject(SwitchTenantService).switchTo(company(name));
  await vi.advanceTimersByTimeAsync(1000);
  for (const answer of answers) {
    const [popup] = inject(VlPopupService).popups;
    if (popup?.content.input) popup.content.input.value = answer;
    popup?.tap(popup.content.buttons.at(-1)!);
    // Moves no time, but lets pending promises run, so that the next popup is open before the next
    // answer.
    await vi.advanceTimersByTimeAsync(0);
  }
  // A popup left without an answer counts as cancelled; otherwise the change would wait for ever.
  inject(VlPopupService).popups[0]?.dismiss();
  await change;
}

const remembered = () =>
  storedEntry<TenantTokenRecord[]>("switchTenantTokens").value?.map(({ token }) => token);

test("to another company with a password, and back without", async () => {
  await switchTo("bakery", "maja", "right");
  expect(signIn).toHaveBeenCalledWith({ username: "maja", password: "right", rememberMe: true });
  await switchTo("mill");
  // The way back asks nothing: the first change had stored mill's token.
  expect(visited).toEqual([
    "mill: nobody",
    "bakery: token of maja",
    "bakery: nobody",
    "mill: token of mill",
  ]);
  expect(remembered()).toEqual(["token of mill", "token of maja"]);
});

test("a refused password leads back to the former company", async () => {
  await switchTo("bakery", "maja", "wrong", "close the message");
  // The former company is put back before its token is used, hence "mill" in the second entry.
  expect(visited).toEqual(["mill: nobody", "mill: token of mill"]);
  expect(remembered()).toEqual(["token of mill"]);
});

test.each([[], ["maja"], [""]])("after %j and a cancel nobody is signed in", async (...answers) => {
  await switchTo("bakery", ...answers);
  expect(visited).toEqual(["mill: nobody"]);
  expect(current.tenantKey).toBe("bakery");
  // A cancelled change returns before the list is written back.
  expect(remembered()).toBeUndefined();
});
