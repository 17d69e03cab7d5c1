import axios, { type AxiosProgressEvent, type AxiosResponse } from "axios";
import { isPageGoing } from "@/base/utils/leave-page";
import { wait } from "@/base/utils/wait";

export interface RequestOptions {
  method: "GET" | "POST" | "PUT" | "DELETE";
  url: string;
  data?: unknown;
  /** Values of the query. One without value is left out, a list repeats its name. */
  params?: object;
  headers?: Record<string, string | undefined>;
  responseType?: "json" | "text" | "blob" | "arraybuffer";
  timeout?: number;
  signal?: AbortSignal;
  onUploadProgress?: (event: AxiosProgressEvent) => void;
  /** For JSON with thousands of records: the page stays quick while it arrives. */
  isLarge?: true;
  /** Keeps the answer out of the browser's own store, where it would outlast the sign-in. */
  isPrivate?: true;
  /** A change that the app makes by itself: a 403 to it ends no sign-in, as with all that it loads. */
  isUnasked?: true;
  /** Of what is loaded: whoever may not see this is signed in no more. */
  refusalEndsSignIn?: true;
  /** Keeps the sign-in token off this request. */
  vlRemoveAuthToken?: boolean;
  /** The sign-in under which the request was sent. Set by the token hook. */
  sentUnder?: number;
  /** Its place among all requests. Set by the token hook. */
  number?: number;
}

export interface Answer<T = unknown> {
  status: number;
  data: T;
  headers: Record<string, string>;
  config: RequestOptions;
}

/** Status of a request that timed out or was cancelled, and of one that nobody answered. */
export const TIMED_OUT = -1;
export const NO_ANSWER = 0;

/** A request that failed, as it reaches whoever sent it. */
export class RequestFailure extends Error {
  /** Whoever sent the request has signed out since: nobody needs to hear of the failure. */
  isOutdated = false;
  /** The person is being signed out for it. */
  endsSignIn = false;

  constructor(
    readonly status: number,
    readonly data: unknown,
    readonly headers: Record<string, string>,
    readonly config: RequestOptions,
  ) {
    super(`${config.method} ${status} ${withoutQuery(config.url)}`);
    this.name = "RequestFailure";
  }

  /** What a log may know: nothing that was sent, and of the answer only its code. */
  toJSON() {
    const { method, url } = this.config;
    return { status: this.status, method, url: withoutQuery(url), code: codeOf(this.data) };
  }
}

/** After any other failure, the back end may have done it. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof RequestFailure && error.status >= 400 && error.status < 500;

const withoutQuery = (url: string) => /[^?#]*/.exec(url)![0];

/** In bytes. */
const PART = 2 ** 18;

/** An answer that says what went wrong begins "message: [VELUND_API_3100] …". */
function codeOf(answer: unknown): string | undefined {
  const { message } = (answer ?? {}) as { message?: unknown };
  return /^[^[]{0,20}\[(\w{1,40})\]/.exec(String(message ?? ""))?.[1];
}

/** A hook sees requests before they are sent and answers before their sender does. */
export interface HttpHook {
  request?(options: RequestOptions): void;
  response?(answer: Answer): void;
  responseError?(failure: RequestFailure): void;
}

type Options = Omit<RequestOptions, "method" | "url" | "data">;

/**
 * The one client through which requests leave the app. Hooks see a request in the order of their
 * installation, and its answer in the opposite order.
 */
export class HttpClient {
  /** Headers of every request. They may change at any time; one without value is not sent. */
  readonly defaultHeaders: Record<string, string | undefined> = {};

  private readonly hooks: HttpHook[] = [];

  install(...hooks: HttpHook[]): void {
    this.hooks.push(...hooks);
  }

  get<T>(url: string, options?: Options): Promise<T> {
    return this.body({ ...options, method: "GET", url });
  }

  post<T = unknown>(url: string, data?: unknown, options?: Options): Promise<T> {
    return this.body({ ...options, method: "POST", url, data });
  }

  put<T = unknown>(url: string, data?: unknown, options?: Options): Promise<T> {
    return this.body({ ...options, method: "PUT", url, data });
  }

  delete<T = unknown>(url: string, options?: Options): Promise<T | undefined> {
    return orGone(this.body<T>({ ...options, method: "DELETE", url }));
  }

  /** Sends a request and answers everything that came back, for the few who need more than the body. */
  async send<T>(request: RequestOptions): Promise<Answer<T>> {
    const options = { ...request, headers: { ...this.defaultHeaders, ...request.headers } };
    for (const hook of this.hooks) hook.request?.(options);
    try {
      const answer = toAnswer<T>(await transfer(options), options);
      if (isPage(answer)) throw new RequestFailure(NO_ANSWER, undefined, {}, options);
      for (const hook of this.hooks.toReversed()) hook.response?.(answer);
      return answer;
    } catch (error) {
      const failure = toFailure(error, options);
      for (const hook of this.hooks.toReversed()) hook.responseError?.(failure);
      throw failure;
    }
  }

  private async body<T>(request: RequestOptions): Promise<T> {
    return (await this.send<T>(request)).data;
  }
}

/** Whoever deletes what somebody else has deleted before has what he wanted: that has no answer. */
export async function orGone<T>(deletion: Promise<T>): Promise<T | undefined> {
  try {
    return await deletion;
  } catch (error) {
    if (error instanceof RequestFailure && error.status === 404) return undefined;
    throw error;
  }
}

async function transfer(options: RequestOptions): Promise<AxiosResponse> {
  if (!options.isLarge) return axios.request(toAxios(options));
  try {
    const response = await axios.request<Blob>({ ...toAxios(options), responseType: "blob" });
    return { ...response, data: await parse(response.data) };
  } catch (error) {
    if (axios.isAxiosError(error) && error.response) {
      error.response.data = await parse(error.response.data as Blob);
    }
    throw error;
  }
}

/**
 * Reading a large answer, understanding it and what its sender does with it each take their time. The page may do
 * something else in between.
 */
async function parse(body: Blob): Promise<unknown> {
  const text = await read(body);
  await wait(0);
  const content = contentOf(text);
  await wait(0);
  return content;
}

/** Browsers read all of one part in one go. */
async function read(body: Blob): Promise<string> {
  const decoder = new TextDecoder();
  let text = "";
  for (let start = 0; start < body.size; start += PART) {
    const part = await body.slice(start, start + PART).arrayBuffer();
    text += decoder.decode(part, { stream: true });
  }
  return text + decoder.decode();
}

/** Text that is no JSON stays text, as in every other answer. */
function contentOf(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

function toAxios(options: RequestOptions) {
  const paramsSerializer = { encode: encodeURIComponent, indexes: null };
  // What is still to be saved arrives without the page.
  const keepalive = isPageGoing() && options.method !== "GET";
  // The older way to send a request knows neither.
  const newer = {
    adapter: "fetch",
    fetchOptions: { keepalive, cache: options.isPrivate ? "no-store" : "default" },
  };
  return { ...options, ...((options.isPrivate || keepalive) && newer), paramsSerializer };
}

function toAnswer<T>(response: AxiosResponse, config: RequestOptions): Answer<T> {
  const headers = { ...response.headers } as Record<string, string>;
  return { status: response.status, data: response.data, headers, config };
}

/** Foreign networks answer with a page of their own until somebody has signed in to them. */
function isPage({ data, config }: Answer): boolean {
  if (typeof data !== "string" || config.responseType === "text") return false;
  return /^\s*<(!doctype html|html)\b/i.test(data);
}

function toFailure(error: unknown, options: RequestOptions): RequestFailure {
  if (error instanceof RequestFailure) return error;
  if (!axios.isAxiosError(error)) throw error;
  if (error.response) {
    const { status, data, headers } = toAnswer(error.response, options);
    return new RequestFailure(status, data, headers, options);
  }
  const gaveUp = ["ECONNABORTED", "ETIMEDOUT", "ERR_CANCELED"].includes(error.code ?? "");
  return new RequestFailure(gaveUp ? TIMED_OUT : NO_ANSWER, undefined, {}, options);
}
