/*
 * Runs the opener with a faked file request, a faked unlock question and a stubbed `window.open`.
 * The sample file is a protected PDF, so opening it passes the unlock question, then a window,
 * then the request. Sign-out is played by emitting its event.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { RequestFailure } from "@/base/requests/http-client";
import { SecurityService } from "@/common/security/security.service";
import { inject, provide } from "@/registry";
import type { DocumentMetadata } from "./document";
import { DocumentCacheService } from "./document-cache.service";
import { DocumentDataService } from "./document-data.service";
import { DocumentOpenerService } from "./document-opener.service";

/**
 * With this type, the lookup that follows an opening ends without a request of its own.
 */
const payslip: DocumentMetadata = {
  galleryId: "d1",
  filename: "payslip.pdf",
  mimeType: "application/pdf",
  contentSize: 1,
  uploadAt: "",
  type: "dispatch_mapping",
  meta: { documentProtected: true },
};

const getDocument = vi.fn(async () => new Blob(["%PDF"]));
/**
 * One object serves all tests, so its address is emptied before each. Its `document` is the test's
 * own, where the opener's progress texts land.
 */
const page = { document, location: { href: "" }, close: vi.fn() };
let isOwner: boolean;

beforeEach(() => {
  vi.clearAllMocks();
  isOwner = true;
  page.location.href = "";
  vi.stubGlobal("open", () => page);
  provide(DocumentDataService, { getDocument });
  // `begin` is never called here, so the opener gets its window only after the action has run.
  provide(SecurityService, {
    secureAppFunction: async (action: () => void) => void (isOwner && action()),
  });
});

test("a protected file is not even loaded for who can't unlock the app", async () => {
  isOwner = false;
  await inject(DocumentOpenerService).open(payslip);
  await inject(DocumentOpenerService).saveFileInBrowser(payslip);
  expect(getDocument).not.toHaveBeenCalled();
});

test("a protected file shows in the window that opened when its password was confirmed", async () => {
  provide(SecurityService, {
    secureAppFunction: async (action, _allowsRecentUnlock, begin) => {
      begin!();
      // From here on a second `open` would yield no window and the address would stay empty, so
      // the test passes only if the first window is used.
      vi.stubGlobal("open", () => null);
      action();
    },
  });
  await inject(DocumentOpenerService).open(payslip);
  expect(page.location.href).toMatch(/^blob:/);
});

test("at the sign-out, the windows that show files close", async () => {
  await inject(DocumentOpenerService).open(payslip);
  expect(page.location.href).toMatch(/^blob:/);
  expect(page.close).not.toHaveBeenCalled();
  appEvents.emit("user:signout");
  expect(page.close).toHaveBeenCalledOnce();
});

test("a window whose file is still on its way closes, too", async () => {
  // This request never settles, which is why `open` isn't awaited below.
  getDocument.mockReturnValueOnce(new Promise(() => undefined));
  void inject(DocumentOpenerService).open(payslip);
  // The unlock question comes first and takes a few turns. Once the file is requested, the window
  // is already registered for closing.
  await vi.waitFor(() => expect(getDocument).toHaveBeenCalled());
  appEvents.emit("user:signout");
  expect(page.close).toHaveBeenCalledOnce();
});

test("a file that somebody else has deleted does not stay in the messages that are open", async () => {
  const cache = inject(DocumentCacheService);
  // Without `meta` no unlock is asked, so the 404 is reached directly and makes the opener drop
  // the id from the cache.
  const file = cache.take({ ...payslip, type: "", groupId: "g1", meta: undefined });
  getDocument.mockRejectedValueOnce(new RequestFailure(404, {}, {}, { method: "GET", url: "" }));
  await inject(DocumentOpenerService).saveFileInBrowser(file);
  expect(cache.getDocument("d1")).toBeUndefined();
});
