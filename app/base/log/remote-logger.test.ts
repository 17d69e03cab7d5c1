/*
 * Sends reports through the logger and the report client, and reads back the bodies handed to a
 * replaced fetch. The logger passes reports on only while `Config.errorReportInitialized` is set;
 * the client has no such condition. The client's count of sent reports lives as long as the
 * module, so the tests here share its limit of 200.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { Config, ENV } from "@/config";
import { errorReports } from "./error-reports";
import { vlRemoteLogger } from "./remote-logger";

let reports: { level: string; message: string; release: string }[];

beforeEach(() => {
  reports = [];
  ENV.errorReportUrl = "https://errors.example/report";
  Config.errorReportInitialized = true;
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(window, "fetch").mockImplementation(async (_, request) => {
    reports.push(JSON.parse(String(request?.body)));
    return new Response();
  });
});

test("nobody's secrets leave with a report", () => {
  const request = {
    method: "PUT",
    url: "https://app.example/image?X-AUTH-TOKEN=secret-token&size=1",
    headers: { "X-AUTH-TOKEN": "secret-token" },
    data: { password: "secret-password" },
  } as const;
  // Only the code in brackets may get into the report, not the name beside it.
  const answer = { message: "message: [API_3100] secret-name is busy", status: { details: {} } };
  vlRemoteLogger.error("Service: Error saving", new RequestFailure(503, answer, {}, request));
  // Here the token stands in a plain message, where the client's replacement has to find it. That
  // stops at "&", so "size=1" stays.
  errorReports.sendException(new Error(`socket ${request.url}`));
  expect(reports).toMatchObject([
    {
      message: expect.stringMatching(
        /^Service: Error saving - Error: .*503.*\/image".*"API_3100"/s,
      ),
    },
    { level: "error", message: expect.stringContaining("X-AUTH-TOKEN=<removed>&size=1") },
  ]);
  expect(JSON.stringify(reports)).not.toContain("secret");
});

test("a report says who has called, also where another service has taken over the work", () => {
  // Has a name of its own so that it can be found in the stack which the logger takes along.
  function saveSettings(): void {
    vlRemoteLogger.error("FormerService: Error saving");
  }
  saveSettings();
  expect(reports).toMatchObject([{ stack: expect.stringContaining("saveSettings") }]);
});

test("what cannot be sent does not count", () => {
  vi.spyOn(navigator, "onLine", "get").mockReturnValue(false);
  // More than the 200 reports of one run: if those made offline counted, the last one would be
  // dropped.
  for (let count = 0; count < 300; count++) errorReports.sendException(new Error("offline"));
  vi.spyOn(navigator, "onLine", "get").mockReturnValue(true);
  errorReports.sendException(new Error("online"));
  expect(reports.map(({ message }) => message)).toEqual(["online"]);
});

test("a build that logs nothing still reports uncaught exceptions", () => {
  Config.errorReportInitialized = false;
  vlRemoteLogger.warn("Service: warning");
  errorReports.sendException(new Error("uncaught"));
  expect(reports.map(({ message }) => message)).toEqual(["uncaught"]);
});
