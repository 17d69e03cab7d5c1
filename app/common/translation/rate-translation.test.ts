/*
 * Taps the stars twice, first with a request that fails and then with one that succeeds, and
 * checks that only the second closes the popup.
 */
import { expect, test, vi } from "vitest";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { rateTranslation } from "./rate-translation";

test("the question how good a translation is stays until the answer has arrived", async () => {
  const unexpectedError = vi.fn();
  const tell = () => undefined;
  provide(NotificationFactory, {
    showWithSpinner: tell,
    success: tell,
    hide: tell,
    unexpectedError,
  });
  const rate = vi.fn().mockRejectedValueOnce(new Error("no answer")).mockResolvedValue({});
  rateTranslation("de", rate);
  // Taken once and used for both taps, which shows that the same stars still work after a failure.
  const { stars } = inject(VlPopupService).popups[0]!.content;
  stars!.onTap(4);
  // A tap returns nothing to wait for, so the test polls until the effect is there.
  await vi.waitFor(() => expect(unexpectedError).toHaveBeenCalledOnce());
  expect(inject(VlPopupService).popups).toHaveLength(1);
  stars!.onTap(5);
  await vi.waitFor(() => expect(inject(VlPopupService).popups).toHaveLength(0));
  expect(rate).toHaveBeenLastCalledWith("de", 5);
});
