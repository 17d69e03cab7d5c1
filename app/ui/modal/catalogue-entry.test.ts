/*
 * Checks that a dialog that cannot open rejects nothing towards its opener: the failure ends in
 * one notification and a null result.
 */
import { expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { fromBottom } from "./catalogue-entry";
import { ModalEngineService } from "./modal-engine.service";

test.each([
  { what: "is not built", view: "nowhere/none.modal" },
  { what: "does not load", view: "ui/modal/iframe.modal" },
])("people hear once of a dialog that $what, and its opener gets null", async ({ view }) => {
  const unexpectedError = vi.fn(async () => {});
  provide(NotificationFactory, { unexpectedError });
  // Reached only by a view that is found in the catalogue; an unknown name throws before the
  // engine is asked.
  provide(ModalEngineService, { showFromBottom: () => Promise.reject(new Error("No network")) });
  expect(await fromBottom(view)()).toBeNull();
  expect(unexpectedError).toHaveBeenCalledOnce();
});
