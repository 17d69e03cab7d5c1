/*
 * Mounts the dialog host anew for each test and drives the modal engine as a person would, with
 * clicks, Escape and touches, or with app events. Each opening runs through `open`, which returns
 * a spy that is called once the opener's promise settles. An untouched spy therefore means a
 * dialog still open, and the argument it got tells a dismissal (null) from a real result ("done").
 * Most checks poll, since loading a view, rendering and closing are asynchronous.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type App, createApp, defineComponent, h, nextTick } from "vue";
import { appEvents } from "@/base/events/app-events";
import { VlScreenDimensionsService } from "@/base/screen/vl-screen-dimensions.service";
import { Config } from "@/config";
import { inject } from "@/registry";
import { overlayStack } from "@/ui/overlay/overlay-stack";
import { DialogController, useDialog } from "./dialog";
import Dialogs from "./dialogs.vue";
import { ModalEngineService } from "./modal-engine.service";

class Editor extends DialogController<{ isChanged?: boolean }, string> {
  override hasUnsavedChanges(): boolean {
    return Boolean(this.parameters.isChanged);
  }
}

/**
 * The engine awaits this loader and takes `default`, as with a lazily imported module. It also
 * counts requests by this very function, so two openings that overlap compete with each other. The
 * button's id is one that `OpenDialog.focus` looks for.
 */
const view = async () => ({
  default: defineComponent(() => {
    const vm = useDialog(Editor);
    return () => h("button", { id: "cancel", onClick: () => vm.closeModal("done") });
  }),
});

let app: App;

beforeEach(() => {
  app = createApp(Dialogs);
  app.mount(document.body.appendChild(document.createElement("div")));
});
afterEach(() => {
  app.unmount();
  document.body.replaceChildren();
});

/** Opens a dialog, and notes what its opener gets. */
async function open(parameters: { isChanged?: boolean } = {}, options = {}) {
  const result = vi.fn();
  const engine = inject(ModalEngineService);
  // Taken before the request, so that the wait below is for one dialog more than there were,
  // whatever is open already.
  const before = engine.dialogs.length;
  // Not awaited: the promise settles only when the dialog closes, and waiting for it here would
  // hang the test.
  void engine.showFromBottom(view, parameters, options).then(result);
  await vi.waitFor(() => expect(engine.dialogs).toHaveLength(before + 1));
  // The dialog is in the list now, but Vue renders it a tick later, and callers query the DOM at
  // once.
  await nextTick();
  return result;
}

function pressEscape(): void {
  // Dispatched on the window itself, the event reaches listeners there and none on elements inside
  // the page.
  for (const type of ["keydown", "keyup"]) {
    window.dispatchEvent(new KeyboardEvent(type, { key: "Escape" }));
  }
}
const topmost = () => [...document.querySelectorAll<HTMLElement>(".vl-dialog")].at(-1)!;

test("Escape closes the topmost dialog only, and a tap beside gives its opener null", async () => {
  const lower = await open();
  const upper = await open();
  pressEscape();
  await vi.waitFor(() => expect(upper).toHaveBeenCalledWith(null));
  expect(lower).not.toHaveBeenCalled();
  expect(inject(ModalEngineService).isModalDialogOpen()).toBe(true);

  // The first match in the document is the lower dialog, while `topmost` takes the last.
  document.querySelector<HTMLElement>(".vl-dialog")!.click();
  await vi.waitFor(() => expect(lower).toHaveBeenCalledWith(null));
});

test("changes are not lost without a question", async () => {
  const result = await open({ isChanged: true });
  // With unsaved changes both ways lead to the controller's `cancel`, not straight to
  // `closeModal`, so the opener must hear nothing yet.
  topmost().click();
  pressEscape();
  await nextTick();
  expect(result).not.toHaveBeenCalled();
  topmost().querySelector("button")!.click();
  await vi.waitFor(() => expect(result).toHaveBeenCalledWith("done"));
});

// Both dialogs hear the first event, but the option lets one survive when the reason is an
// automatic sign-out. The second event carries no reason, so the option no longer counts and the
// sign-in dialog closes too.
test("an automatic sign-out closes all dialogs but those that outlive it", async () => {
  const signIn = await open({}, { dontCloseOnAutomaticSignOut: true });
  const profile = await open();
  appEvents.emit("close-all-modals", { automaticSignOut: true });
  await vi.waitFor(() => expect(profile).toHaveBeenCalledWith(null));
  expect(signIn).not.toHaveBeenCalled();
  appEvents.emit("close-all-modals");
  await vi.waitFor(() => expect(signIn).toHaveBeenCalledWith(null));
});

// The two widths lie on either side of the phone limit: at 530 the engine keeps the slide that
// `showFromBottom` asks for, at 531 it takes the fade instead.
test.each([
  { width: 530, animation: "slide-in-up" },
  { width: 531, animation: "fade-in" },
])("at $width px a dialog comes by $animation", async ({ width, animation }) => {
  vi.spyOn(document.documentElement, "clientWidth", "get").mockReturnValue(width);
  inject(VlScreenDimensionsService);
  await open();
  expect(topmost().classList).toContain(animation);
});

test("who clicks again while the view is still loading gets one dialog", async () => {
  const engine = inject(ModalEngineService);
  // This is request 1 for the view. The next line makes it 2 before the loader has answered, so
  // the first finds 1 against 2 and resolves with null without opening anything.
  const first = engine.showFromBottom(view, {});
  const second = open();
  expect(await first).toBeNull();
  await second;
  expect(engine.dialogs).toHaveLength(1);
});

test("the dialog takes the focus back from a message about a button that is gone", async () => {
  await open();
  // The first button stands inside the dialog, the second outside it, in place of the one that
  // closes the message.
  const [gone, close] = [topmost(), document.body].map((place) =>
    place.appendChild(document.createElement("button")),
  );
  gone!.focus();
  const closeMessage = overlayStack.add({ dismiss() {} });
  // With its button gone, the focus cannot return to where it was before the message. The dialog
  // then has to choose a place itself, which is its cancel button.
  gone!.remove();
  close!.focus();
  closeMessage();
  await vi.waitFor(() => expect(document.activeElement?.id).toBe("cancel"));
});

test("on a phone a swipe closes the dialog, but not while it moves something there", async () => {
  Config.isMobileOrTablet = true;
  const result = await open();
  // The flag has to be set only while the dialog opens; the swipes below work although it is reset
  // by then.
  Config.isMobileOrTablet = false;
  const frame = topmost().firstElementChild!.appendChild(document.createElement("div"));
  // An element that turns off the browser's own touch handling moves something itself, so a swipe
  // that starts there must not close the dialog.
  frame.style.touchAction = "none";
  const swipe = (element: Element) => {
    // The finger goes from 100 to 200, which is 100 px to the right at the same height.
    for (const [type, clientX] of Object.entries({ touchstart: 100, touchend: 200 })) {
      const touches = [{ clientX, clientY: 100 }];
      const event = new Event(type, { bubbles: true });
      element.dispatchEvent(Object.assign(event, { touches, changedTouches: touches }));
    }
  };
  swipe(frame);
  expect(inject(ModalEngineService).isModalDialogOpen()).toBe(true);
  swipe(topmost().firstElementChild!);
  await vi.waitFor(() => expect(result).toHaveBeenCalledWith(null));
});

test("twenty dialogs leave nothing behind", async () => {
  // Counted with the host mounted and no dialog open, so that an element left behind by any of the
  // twenty rounds shows in the total.
  const before = document.querySelectorAll("*").length;
  for (let count = 0; count < 20; count++) {
    const result = await open();
    topmost().querySelector("button")!.click();
    await vi.waitFor(() => expect(result).toHaveBeenCalled());
  }
  await vi.waitFor(() => expect(document.querySelectorAll("*")).toHaveLength(before));
  expect(inject(ModalEngineService).isModalDialogOpen()).toBe(false);
});
