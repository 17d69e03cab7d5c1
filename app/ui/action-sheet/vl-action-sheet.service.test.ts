/*
 * Follows the promise of a sheet to the ways in which it can end: a tap, a newer sheet, a
 * dismissal or a change of page. The tests act on the sheet that the service holds as its current
 * one, then await what show had returned.
 */
import { expect, test } from "vitest";
import { appRouter } from "@/base/router/app-router";
import { inject } from "@/registry";
import { overlayStack } from "@/ui/overlay/overlay-stack";
import { VlActionSheetService } from "./vl-action-sheet.service";

const buttons = [{ text: "A", onTap: () => "a" }, { text: "B" }];

test("a sheet resolves with what the tapped button gives, and without value when it is left", async () => {
  const sheets = inject(VlActionSheetService);
  const tapped = sheets.show({ buttons });
  sheets.sheet?.tap(buttons[0]!);
  expect(await tapped).toBe("a");

  // The second show dismisses the first sheet before it opens its own.
  const replaced = sheets.show({ buttons });
  const escaped = sheets.show({ buttons });
  expect(await replaced).toBeUndefined();
  overlayStack.dismissTopmost();
  expect(await escaped).toBeUndefined();

  // A tap runs onTap before it closes its sheet, so the new sheet is already there by then. That
  // late close must not clear it.
  const more = { text: "More", onTap: () => void sheets.show({ buttons }) };
  void sheets.show({ buttons: [more] });
  sheets.sheet?.tap(more);
  expect(sheets.sheet?.options.buttons).toEqual(buttons);

  const left = sheets.show({ buttons });
  // The guard refuses this page, so no change takes place and the sheet has to stay.
  appRouter.addRoute({ path: "/closed", component: {}, beforeEnter: () => false });
  appRouter.addRoute({ path: "/elsewhere", component: {} });
  await appRouter.push("/closed");
  expect(sheets.sheet).toBeDefined();
  await appRouter.push("/elsewhere");
  expect(await left).toBeUndefined();
  expect(overlayStack.isCovered()).toBe(false);
});

test("changes are dismissed only by the button that says so", async () => {
  const sheets = inject(VlActionSheetService);
  const dismissed = sheets.showConfirmCancelActionSheet();
  sheets.sheet?.tap(sheets.sheet.options.buttons[0]!);
  expect(await dismissed).toBe(true);

  const kept = sheets.showConfirmCancelActionSheet();
  // Dismissal gives undefined, which the service turns into false.
  sheets.sheet?.dismiss();
  expect(await kept).toBe(false);
});
