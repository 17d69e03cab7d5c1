/*
 * Replaces axios.request with prepared answers and checks what the client makes of them: a body, a
 * RequestFailure with its status, or undefined for a deletion. The steps between the client's
 * methods and axios run for real.
 */
import axios from "axios";
import { expect, test, vi } from "vitest";
import { inject } from "@/registry";
import { HttpClient, NO_ANSWER, type RequestOptions } from "./http-client";

test.each<{ data: string; responseType?: RequestOptions["responseType"]; fails: boolean }>([
  { data: "\n<!DOCTYPE html><html><body>Sign in to the hotel</body></html>", fails: true },
  { data: "<html>", responseType: "text", fails: false },
  { data: "<b>done</b>", fails: false },
  { data: "", fails: false },
])("the page of a foreign network is no answer of the back end: %o", async (answer) => {
  vi.spyOn(axios, "request").mockResolvedValue({ status: 200, headers: {}, data: answer.data });
  const { responseType } = answer;
  // Success gives the body and failure gives its status, so one value can hold either: the first
  // row yields 0 although axios answered 200.
  const outcome = await inject(HttpClient)
    .get("https://app.example/service/user/v1/u1", { responseType })
    .catch((failure) => failure.status);
  expect(outcome).toBe(answer.fails ? NO_ANSWER : answer.data);
});

test.each([
  { body: '{"id":"i1"}', data: { id: "i1" } },
  { body: "done", data: "done" },
  { body: "", data: "" },
])("a large answer is read like a small one: $body", async ({ body, data }) => {
  // With isLarge the client asks axios for a blob and parses it by itself, so the stub has to hand
  // one over.
  vi.spyOn(axios, "request").mockResolvedValueOnce({ status: 200, data: new Blob([body]) });
  const url = "https://app.example/service/user/v1/import";
  expect(await inject(HttpClient).get(url, { isLarge: true })).toEqual(data);

  const response = { status: 409, headers: {}, data: new Blob([body]) };
  // It must be a real AxiosError: the client parses the blob of a refusal only when isAxiosError
  // holds, and throws other errors on unchanged.
  const refusal = new axios.AxiosError("", "", undefined, undefined, response as never);
  vi.spyOn(axios, "request").mockRejectedValueOnce(refusal);
  const failure = inject(HttpClient).get(url, { isLarge: true });
  await expect(failure).rejects.toMatchObject({ status: 409, data });
});

test.each([
  { status: 404, outcome: undefined },
  { status: 500, outcome: 500 },
])("what is gone already is deleted; $status", async ({ status, outcome }) => {
  const response = { status, headers: {}, data: "" };
  const refusal = new axios.AxiosError("", "", undefined, undefined, response as never);
  vi.spyOn(axios, "request").mockRejectedValueOnce(refusal);
  // The 404 ends in orGone as undefined; the 500 passes through it and is turned into its status
  // by the catch below.
  const deletion = inject(HttpClient).delete("https://app.example/service/content/v1/link/l1");
  expect(await deletion.catch((failure) => failure.status)).toBe(outcome);
});
