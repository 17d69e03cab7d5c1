/*
 * Drives the company sign-in from the question to the provider up to the exchanged token, with
 * fakes for the session, the back end and the notices. No page loads: setting `location.href` just
 * notes the address, from which `ask` reads the state that a matching answer must carry. The
 * service and its stored question are the real ones, so a test has to ask, or fill `liveData`,
 * before an answer can be accepted.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { liveData } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { UserDataService } from "@/common/users/user-data.service";
import { Config } from "@/config";
import { installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ActiveDirectoryService } from "./active-directory.service";
import { AuthDataService } from "./auth-data.service";

const PROVIDER = "https://accounts.example/authorize?to={redirect_uri}&state={state}&nonce={nonce}";

const exchange = vi.fn(async (_token: string) => ({ token: "own token", firstLogin: false }));
const signIn = vi.fn();
const error = vi.fn(async () => undefined);
const log = vi.fn();
let opened: string[];

beforeEach(() => {
  // The mocks are shared by the whole file, so calls from earlier tests would spoil the counts.
  // Their implementations stay.
  vi.clearAllMocks();
  opened = [];
  vi.spyOn(location, "href", "set").mockImplementation((address) => void opened.push(address));
  // Keeps what would be logged, so that a test can search it for the token.
  vi.spyOn(vlRemoteLogger, "error").mockImplementation((...logged) => void log(...logged));
  provide(AuthDataService, { signInWithOauthAccessToken: exchange });
  // Nobody ever counts as signed in, so a repeated answer gets past the service's first check and
  // must be stopped by its state.
  provide(UserService, { signIn, signedIn: () => false });
  provide(NavigationService, { navigateToHome: vi.fn() });
  provide(NotificationFactory, { showWithSpinner: vi.fn(), hide: vi.fn(), error });
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({
      appKey: "",
      tenantKey: "",
      outboundAuthenticationUrlAuthorize: PROVIDER,
    }),
  });
});
afterEach(() => {
  Config.IsBuildTargetBrowser = true;
  delete window.deviceBridge;
});

/** Goes to the provider, and answers the state that went along. */
async function ask(): Promise<string> {
  await inject(ActiveDirectoryService).startActiveDirectoryOauthFlow();
  const question = new URL(opened.at(-1)!).searchParams;
  expect(question.get("to")).toBe(location.origin);
  return question.get("state")!;
}

// Providers' answers may follow a bare `#` or a `#/`; the service has to split the address at
// both.
test.each(["/#/", "#"])("an answer after %s signs in, once", async (separator) => {
  const state = await ask();
  const answer = `https://app.example${separator}access_token=secret&token_type=bearer&state=${state}`;
  const service = inject(ActiveDirectoryService);
  await service.handleOauth2Callback(answer);
  // The first answer used up the stored state, so this one is refused before the exchange,
  // although it is identical.
  await service.handleOauth2Callback(answer);
  expect(exchange.mock.calls).toEqual([["secret"]]);
  expect(signIn.mock.calls).toEqual([["own token"]]);
});

test.each([
  { name: "another state", query: "access_token=secret&state=forged" },
  { name: "no state", query: "access_token=secret" },
  { name: "a refusal", query: "error=access_denied&state=" },
])("an answer with $name is refused without a call", async ({ query }) => {
  // A state is stored first, so the refusals below come from the answer and not from a missing
  // question.
  const state = await ask();
  const service = inject(ActiveDirectoryService);
  await service.handleOauth2Callback(`https://app.example/#${query}`);
  expect(exchange).not.toHaveBeenCalled();
  expect(error).toHaveBeenCalledOnce();
  // The error that is logged may name the reason, but must not carry the token from the address.
  expect(String(log.mock.calls)).not.toContain("secret");

  // Whoever is still at the provider can go on.
  await service.handleOauth2Callback(`https://app.example/#access_token=right&state=${state}`);
  // A refusal throws before the stored state is cleared, which is why the right answer still fits.
  expect(signIn).toHaveBeenCalledOnce();
});

test("a state that was never sent is refused", async () => {
  const service = inject(ActiveDirectoryService);
  // With no question stored, the expected state is undefined. The strict comparison keeps that
  // apart from the text `undefined` in the address.
  await service.handleOauth2Callback("https://app.example/#access_token=a&state=undefined");
  expect(exchange).not.toHaveBeenCalled();
});

test.each([
  { answer: "signs in", leads: (state: string) => `#access_token=secret&state=${state}`, calls: 1 },
  { answer: "is closed", leads: () => undefined, calls: 0 },
])("on a phone the provider's page lies over the app and $answer", async ({ leads, calls }) => {
  Config.IsBuildTargetBrowser = false;
  installFakeBridge("ios", {
    browser: {
      openOutside: vi.fn(),
      openOverApp: vi.fn(),
      openForAnswer: async (address, returnAddress) => {
        const query = leads(new URL(address).searchParams.get("state")!);
        // A closed page gives undefined instead of an address, and the service then stops quietly:
        // no exchange and no error notice.
        return query && returnAddress + query;
      },
    },
  });
  await inject(ActiveDirectoryService).startActiveDirectoryOauthFlow();
  expect(signIn).toHaveBeenCalledTimes(calls);
  expect(error).not.toHaveBeenCalled();
});

test.each([true, false])("the first sign-in (%s) keeps the language", async (firstLogin) => {
  // The service waits half a second before it sets the language; fake timers let that pass at
  // once.
  vi.useFakeTimers();
  exchange.mockResolvedValueOnce({ token: "own token", firstLogin });
  const updateUserLanguage = vi.fn(async () => undefined);
  const setLanguageAndNotify = vi.fn(async () => undefined);
  // Loading the record fails on purpose: the service waits for it to settle, not to succeed, and
  // must store the language all the same.
  provide(UserCacheService, { getCurrentUser: () => Promise.reject(new Error()) });
  provide(UserDataService, { updateUserLanguage });
  provide(VlLanguageService, { getLanguage: () => "de", setLanguageAndNotify });
  // Fills the stored question directly, so that the state `s` in the answer fits without a trip to
  // the provider.
  liveData.activeDirectoryData = { lastUsedState: "s", lastUsedNonce: "n" };
  await inject(ActiveDirectoryService).handleOauth2Callback("/#access_token=a&state=s");
  // The callback does not wait for the language to be stored, so this lets the rest of that work
  // finish before the counts are checked.
  await vi.runAllTimersAsync();
  const calls = firstLogin ? 1 : 0;
  expect(updateUserLanguage).toHaveBeenCalledTimes(calls);
  expect(setLanguageAndNotify.mock.calls).toEqual(firstLogin ? [["de"]] : []);
});
