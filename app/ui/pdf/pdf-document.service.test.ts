/*
 * Runs `PdfDocumentService` with a mocked renderer, window and notifications, and checks where the
 * finished file goes: into the opened window, into a download, or to another app on a phone. What
 * the mocks record is shared by the tests, so it is reset before each one.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { Config } from "@/config";
import { installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { type PdfDocument, PdfDocumentService } from "./pdf-document.service";

/**
 * `vi.mock` is moved above the imports, and its factory needs this mock to exist by then.
 */
const renderPdf = vi.hoisted(() => vi.fn());
vi.mock("./render-pdf", () => ({ renderPdf }));

const DOCUMENT: PdfDocument = { title: "Übersicht A/B 1", content: ["x"] };
/**
 * `\w` covers only ASCII here, so the `Ü`, both blanks and the slash each become `_`, while the
 * dot before `pdf` stays.
 */
const SAFE_NAME = "_bersicht_A_B_1.pdf";
const unexpectedError = vi.fn(async () => undefined);
const page = { location: { href: "" }, close: vi.fn() };
let downloads: string[];

beforeEach(() => {
  renderPdf.mockResolvedValue(new Blob(["%PDF"]));
  unexpectedError.mockClear();
  page.close.mockClear();
  page.location.href = "";
  downloads = [];
  provide(NotificationFactory, { showWithSpinner: vi.fn(), hide: vi.fn(), unexpectedError });
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t" }),
  });
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    downloads.push(this.download);
  });
});
afterEach(() => {
  // `Config` is shared too: the phone setting would otherwise send later documents to the device.
  Config.IsBuildTargetBrowser = true;
  delete window.deviceBridge;
});

const open = (document: PdfDocument | Promise<PdfDocument>) =>
  inject(PdfDocumentService).generateAndOpenPdf(document);

test("a document opens in a window, or is downloaded where the browser opens none", async () => {
  const openWindow = vi.spyOn(window, "open").mockReturnValue(page as unknown as Window);
  await open(DOCUMENT);
  expect(page.location.href).toMatch(/^blob:/);
  expect(downloads).toEqual([]);

  openWindow.mockReturnValue(null);
  await open(DOCUMENT);
  expect(downloads).toEqual([SAFE_NAME]);
});

test("without a document, no empty window stays", async () => {
  vi.spyOn(window, "open").mockReturnValue(page as unknown as Window);
  // The window is opened before the document is awaited, so the failure finds it already there.
  // `generatePdf` reports the error and throws it on, and its caller, left without a file, closes
  // the window.
  await open(Promise.reject(new Error("no logo")));
  expect(page.close).toHaveBeenCalled();
  expect(unexpectedError).toHaveBeenCalledTimes(1);
});

test("on a phone another app opens it", async () => {
  Config.IsBuildTargetBrowser = false;
  const phone = installFakeBridge("ios");
  await open(DOCUMENT);
  expect(phone.told).toEqual([`open document ${SAFE_NAME}`]);
});
