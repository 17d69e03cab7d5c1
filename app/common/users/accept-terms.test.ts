/*
 * Holds the answer to the popup back, so that a second record can arrive while the question is
 * still open.
 */
import { expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { acceptTerms } from "./accept-terms";
import type { User } from "./user";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";

test("new terms are asked for once, however often the record comes before they are accepted", async () => {
  const acceptTosVersion = vi.fn(async () => {});
  const noteChange = vi.fn();
  const answers: (() => void)[] = [];
  // Each question puts its own resolver into answers, so their number is the number of questions
  // asked.
  const alert = () => new Promise((resolve) => answers.push(() => resolve(true)));
  provide(VlPopupService, { alert: alert as never });
  provide(UserDataService, { acceptTosVersion });
  provide(UserCacheService, { noteChange });
  const user = { id: "u1", tosVersion: 2 } as User;

  const first = acceptTerms(user);
  // A copy, so the same person arrives as another object. This call returns at once, without a
  // question of its own.
  await acceptTerms({ ...user });
  expect(answers).toHaveLength(1);
  answers[0]!();
  await first;
  expect(acceptTosVersion).toHaveBeenCalledWith(2);
  expect(noteChange).toHaveBeenCalledWith("u1", { tosRequired: false });

  // Not awaited, since nobody answers this question. It is asked because the first answer has
  // ended the earlier one.
  void acceptTerms({ ...user, tosVersion: 3 });
  expect(answers).toHaveLength(2);
});
