/*
 * Drives `FormsService.loadFormAssignment` with fake timers, a stubbed `loadForm` and a sign-in
 * number that the test raises itself.
 */
import { expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { inject, provide } from "@/registry";
import type { FormInstance } from "./form";
import { FormDataService } from "./form-data.service";
import { FormsService } from "./forms.service";

test("many notifications ask once for a form, again after a failure, and anew after a sign-out", async () => {
  vi.useFakeTimers();
  let signInNumber = 1;
  provide(UserService, {
    get signInNumber() {
      return signInNumber;
    },
  });
  const loadForm = vi.fn(async (id: string) => ({ id, items: [] as unknown }) as FormInstance);
  provide(FormDataService, { loadForm });
  const forms = inject(FormsService);
  const ask = async (seconds: number) => {
    // Both calls come before the delay ends, so they share one promise. `allSettled` takes up the
    // rejection before the clock moves.
    const answers = Promise.allSettled([
      forms.loadFormAssignment("f1"),
      forms.loadFormAssignment("f1"),
    ]);
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return (await answers).map(({ status }) => status);
  };

  loadForm.mockRejectedValueOnce(new Error("offline"));
  expect(await ask(3)).toEqual(["rejected", "rejected"]);
  expect(await ask(3)).toEqual(["fulfilled", "fulfilled"]);
  await ask(3);
  // The first round failed and the second loaded the form. The third was answered from what is
  // kept, so the count stays at 2.
  expect(loadForm).toHaveBeenCalledTimes(2);

  // What the one has asked for is nothing for the next.
  const early = forms.loadFormAssignment("f2");
  // Its rejection comes while the clock is advanced, before the `expect` below takes it up.
  early.catch(() => undefined);
  signInNumber++;
  appEvents.emit("user:signout");
  const late = forms.loadFormAssignment("f2");
  await vi.advanceTimersByTimeAsync(3000);
  await expect(early).rejects.toThrow();
  await expect(late).resolves.toMatchObject({ id: "f2" });
  // The failure of `early` must not remove the entry that `late` has put under the same id.
  expect(forms.loadFormAssignment("f2")).toBe(late);
});
