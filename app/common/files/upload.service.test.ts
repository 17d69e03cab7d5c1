/*
 * Runs uploadImage once for each status against a fake HttpClient, which answers 200 and throws a
 * RequestFailure for the others. It checks the answer, the request that went out and the title of
 * the error shown. Both fakes have to be provided before UploadService is injected, because its
 * fields fetch them while it is being built.
 */
import { expect, test, vi } from "vitest";
import { HttpClient, RequestFailure, type RequestOptions } from "@/base/requests/http-client";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { UploadService } from "./upload.service";

test.each([
  { status: 200, title: undefined },
  { status: 400, title: "invalid_file" },
  { status: 409, title: "user_storage_exceeded" },
  { status: 413, title: "file_too_large" },
  { status: 500, title: "unknown_error" },
])("an upload answered with $status says $title", async ({ status, title }) => {
  const send = vi.fn(async (request: RequestOptions) => {
    if (status !== 200) throw new RequestFailure(status, {}, {}, request);
    return { status, data: {}, headers: { location: "/image/1" }, config: request };
  });
  provide(HttpClient, { send: send as HttpClient["send"] });
  const error = vi.fn(async (_body: unknown, _title: unknown) => undefined);
  const notifications = { error, success: vi.fn(), showWithSpinner: vi.fn(), hide: vi.fn() };
  provide(NotificationFactory, notifications);

  const picture = new Blob(["picture"]);
  expect(await inject(UploadService).uploadImage("/image", picture)).toBe(status === 200);
  const { url, data } = send.mock.calls[0]![0];
  expect([url, (data as FormData).has("file")]).toEqual(["/image", true]);
  // Keeps what follows the last dot of the title: "common.notification.title.error.file_too_large"
  // counts as "file_too_large".
  const titles = error.mock.calls.map(([, text]) => String(text).split(".").at(-1));
  expect(titles).toEqual(title ? [title] : []);
});
