/*
 * Opens popups through the real services and answers them as a person would: by a button, by a
 * dismissal from outside, or by a link in the body. Questions stay pending while the popups are
 * tapped, and their promises are compared afterwards. The later tests go through the permission
 * service, whose questions land in the same popup list, so an empty list there shows that nothing
 * was asked.
 */
import { expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { PermissionService } from "@/common/security/permission.service";
import { UserDataService } from "@/common/users/user-data.service";
import { deletedUser } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import { overlayStack } from "@/ui/overlay/overlay-stack";
import { VlPopupService } from "./vl-popup.service";
import { offerToCopy } from "./words-to-copy";

/** Taps a button of the popup that is on top, by its place. */
function tap(place: number): void {
  // The list has the lowest popup first, so the last one is on top. In a confirmation, place 0 is
  // Cancel and -1 is OK.
  const popup = inject(VlPopupService).popups.at(-1);
  popup?.tap(popup.content.buttons.at(place)!);
}

test("a question answers yes, no, or nothing when it is closed from outside", async () => {
  const popups = inject(VlPopupService);
  const ask = () => popups.confirm("Title", "Body", "OK");
  // Popups pile up in the order of the calls and are answered from the top: `yes` first, `left`
  // last. A button without `attempt` closes its popup before `tap` returns, so the next line
  // already meets the one below.
  const [left, escaped, no, yes] = [ask(), ask(), ask(), ask()];
  tap(-1);
  tap(0);
  overlayStack.dismissTopmost();
  left.close();
  expect(await Promise.all([yes, no, escaped, left])).toEqual([true, false, undefined, undefined]);
  expect(popups.popups).toEqual([]);
});

test("what must be answered stays until it is, or until the person is signed out", async () => {
  const popups = inject(VlPopupService);
  const ask = () => popups.alert("Terms", "Body", "Accept", { mustBeAnswered: true });
  const [unanswered, accepted] = [ask(), ask()];
  // Escape and the event both end in `dismiss`, which does nothing while `mustBeAnswered` is set.
  // Signing out calls `close` directly, and so the popup that is left resolves without a value.
  overlayStack.dismissTopmost();
  appEvents.emit("close-all-popups");
  expect(popups.popups).toHaveLength(2);
  tap(0);
  appEvents.emit("user:sign-out");
  expect(await Promise.all([accepted, unanswered])).toEqual([true, undefined]);
});

test("what is entered is answered, also when it is empty", async () => {
  const popups = inject(VlPopupService);
  const ask = (value: string) =>
    popups.showWithInputField("Title", "Body", "OK", { type: "text", label: "Name", value });
  // The last one is on top: OK gives "Ann", then OK gives the empty text. Cancel has no `onTap`,
  // so the first resolves with undefined although its field holds "x".
  const [cancelled, empty, filled] = [ask("x"), ask(""), ask("Ann")];
  tap(1);
  tap(1);
  tap(0);
  expect(await Promise.all([filled, empty, cancelled])).toEqual(["Ann", "", undefined]);
});

test("words that would be lost stay until they are copied", async () => {
  vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  const copy = vi.spyOn(navigator.clipboard, "writeText").mockRejectedValueOnce(new Error("No"));
  // Applies from the second call on: the first copy fails, the next succeeds.
  copy.mockResolvedValue();
  const done = offerToCopy("Title", "Body", "Half a message");
  const [popup] = inject(VlPopupService).popups;
  // Copy is the second button. Its `attempt` is asynchronous, so the tap has to be awaited before
  // looking whether the popup is still there.
  await popup!.tap(popup!.content.buttons[1]!);
  expect(inject(VlPopupService).popups).toContain(popup);
  await popup!.tap(popup!.content.buttons[1]!);
  await done;
  expect(inject(VlPopupService).popups).not.toContain(popup);
});

// `again` is what the second call answers without a popup. Where it is undefined nothing was
// remembered: `rememberOnOk` keeps an OK, but not a Cancel.
test.each([
  { name: "OK with a ticked box", isTicked: true, button: 1, again: { answer: true } },
  { name: "Cancel with a ticked box", isTicked: true, button: 0, again: { answer: false } },
  { name: "OK that is remembered", rememberOnOk: true, button: 1, again: { answer: true } },
  { name: "Cancel", rememberOnOk: true, button: 0, again: undefined },
])("after $name, asking again: $again", async ({ isTicked, rememberOnOk, button, again }) => {
  const popups = inject(VlPopupService);
  const ask = () =>
    popups.confirmWithDoNotShowAgainOption("Title", "Body", "OK", "key", { rememberOnOk });
  const first = ask();
  // The service reads this same object once the popup is answered, so the box must be ticked
  // before the tap.
  if (isTicked) popups.popups[0]!.content.checkbox!.isTicked = true;
  tap(button);
  expect(await first).toEqual({ answer: button === 1, wasAsked: true });

  const second = ask();
  // The stored answer is looked up before the first wait, so a popup would be in the list as soon
  // as the call returns.
  expect(popups.popups).toHaveLength(again ? 0 : 1);
  if (again) expect(await second).toEqual({ ...again, wasAsked: false });
});

const one = { userIds: ["u1"], userGroupIds: [] };

// The question comes when at most one person could see the result. The same person in two
// restrictions counts once, and an undefined restriction adds nobody; a group or the public area
// is enough to save without asking.
test.each([
  { who: "one person twice", restrictions: [one, undefined, one], asks: true },
  { who: "nobody", restrictions: [], asks: true },
  { who: "two people", restrictions: [one, { userIds: ["u2"] }], asks: false },
  { who: "a group", restrictions: [one, { userGroupIds: ["g"] }], asks: false },
  { who: "visitors", restrictions: [one], activeInPublicArea: true, asks: false },
])("saving what $who can see asks: $asks", async ({ asks, ...visibility }) => {
  const answer = inject(PermissionService).showReallySaveDialogWithRestrictionWarning(visibility);
  expect(inject(VlPopupService).popups).toHaveLength(asks ? 1 : 0);
  if (asks) tap(0);
  // Place 0 declines, so a question ends in false here; without one the answer is true at once.
  expect(await answer).toBe(!asks);
});

test("whoever goes to the settings does not save", async () => {
  const openSettings = vi.fn();
  const answer = inject(
    PermissionService,
  ).showReallySaveDialogWithFeedbackRestrictionWarningSurveyCampaign({
    restrictions: [one],
    openSettings,
  });
  // Does what a click on the link with this `data-action` in the body does.
  inject(VlPopupService).popups[0]?.content.actions?.openSettings?.();
  expect(await answer).toBe(false);
  expect(openSettings).toHaveBeenCalledOnce();
});

test("more people than the limit are named in the question, and an unknown number saves nothing", async () => {
  const load = vi.spyOn(inject(UserDataService), "loadUserVisibility");
  const ask = () =>
    inject(PermissionService).showReallySaveDialogNotRestrictedEnoughWarning(2, [one]);
  const title = () => inject(VlPopupService).popups.at(-1)?.content.title;
  // The limit is 2: two people get the usual question, a third brings the one about visibility.
  for (const { people, expected } of [
    { people: ["a", "b"], expected: "common.notification.title.really_save_changes" },
    { people: ["a", "b", "c"], expected: "common.label.visibility_not_restricted_enough" },
  ]) {
    load.mockResolvedValueOnce(people.map((id) => deletedUser(id).user));
    const answer = ask();
    // The people are loaded before anything is asked, so the popup is not there yet when `ask`
    // returns.
    await vi.waitFor(() => expect(title()).toBe(expected));
    tap(-1);
    expect(await answer).toBe(true);
  }
  // When loading fails, the error reaches the caller, and no question is left open.
  load.mockRejectedValueOnce(new Error("offline"));
  await expect(ask()).rejects.toThrow("offline");
  expect(inject(VlPopupService).popups).toEqual([]);
});
