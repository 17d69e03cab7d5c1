import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { isOwnBackEnd } from "./base-url";
import { type HttpHook, RequestFailure, type RequestOptions, TIMED_OUT } from "./http-client";

const TOKEN_HEADER = "X-AUTH-TOKEN";

/** These two answer 401 and 403 to wrong input, and their screens say so. */
const ASKS_FOR_SIGN_IN = /(\/login|\/confirmation\/code)$/;

/** Requests are numbered as they leave: of two tokens, that of the later question is the newer one. */
let sentSoFar = 0;
let tokenIsFrom = 0;

/**
 * Sends the sign-in token to our own back end, takes renewed ones from its answers, and ends the
 * sign-in when the back end refuses it. An answer belongs to the sign-in under which it was asked
 * for: when that has ended, it changes nothing any more.
 */
export const tokenAuthInterceptor: HttpHook = {
  request(options) {
    const user = inject(UserService);
    options.sentUnder = user.signInNumber;
    options.number = ++sentSoFar;
    if (!options.vlRemoveAuthToken && isOwnBackEnd(options.url)) {
      options.headers = { ...options.headers, [TOKEN_HEADER]: user.getToken() };
    }
  },

  response({ config, headers }) {
    const user = inject(UserService);
    if (isOutdated(config)) throw new RequestFailure(TIMED_OUT, undefined, {}, config);
    if (!isOwnBackEnd(config.url) || config.sentUnder !== user.signInNumber) return;
    const token = headers[TOKEN_HEADER.toLowerCase()];
    if (!token || config.number! < tokenIsFrom) return;
    tokenIsFrom = config.number!;
    if (user.signedIn()) user.store(token);
    else user.signIn(token);
  },

  responseError(failure) {
    const { status, config } = failure;
    failure.isOutdated = isOutdated(config);
    const isAskedFor = config.method !== "GET" && !config.isUnasked;
    const endsByRefusal = isAskedFor || config.refusalEndsSignIn;
    if (status === 401 || (status === 403 && endsByRefusal)) endRefusedSignIn(failure);
  },
};

/** Ends the sign-in whose rights no longer hold. */
function endRefusedSignIn(failure: RequestFailure): void {
  const { status, config } = failure;
  // A picture that is not for this person, or not for visitors, is missing, and says nothing of the sign-in.
  const isForNobody = status === 403 || !config.headers?.[TOKEN_HEADER];
  if (isForNobody && config.responseType === "blob") return;
  const user = inject(UserService);
  if (!isOwnBackEnd(config.url) || config.sentUnder !== user.signInNumber) return;
  if (ASKS_FOR_SIGN_IN.test(config.url)) return;
  appEvents.emit("close-all-modals", { automaticSignOut: true });
  failure.endsSignIn = user.signedIn();
  if (failure.endsSignIn) void user.signOut();
  else void user.redirectToStartScreen();
}

/** Whether the request was sent by somebody who has signed out since. */
function isOutdated({ headers, sentUnder }: RequestOptions): boolean {
  return Boolean(headers?.[TOKEN_HEADER]) && sentUnder !== inject(UserService).signInNumber;
}
