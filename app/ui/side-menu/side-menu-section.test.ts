/*
 * Mounts menus of two sections and presses their heads, to check that opening one closes the other
 * and that the choice is remembered. A second `show` stands for a restart: it builds a new menu,
 * which has only the remembered state to go by.
 */
import { Quasar } from "quasar";
import { expect, test, vi } from "vitest";
import { createApp, h, nextTick } from "vue";
import { vlStorage } from "@/base/storage/vl-storage";
import SideMenuSection from "./side-menu-section.vue";

const NAMES = ["groups", "channels"];

/** Shows two sections, and answers which of them are open. */
function show() {
  // Has to be in the document, as only there an element can take the focus.
  const page = document.body.appendChild(document.createElement("div"));
  createApp(() =>
    NAMES.map((name) => h(SideMenuSection, { section: name, name, icon: "" }, () => `all ${name}`)),
  )
    .use(Quasar)
    .mount(page);
  return {
    // The content of a closed section is not in the page, so its text tells which is open.
    openOnes: () => NAMES.filter((name) => page.textContent.includes(`all ${name}`)),
    async press(name: string) {
      const heads = [...page.querySelectorAll("button")];
      heads.find((head) => head.textContent.includes(name))!.click();
      await nextTick();
    },
  };
}

test("one section is open at a time, also after a restart, but for nobody who signs in later", async () => {
  Element.prototype.scrollIntoView = () => {};
  const menu = show();
  expect(menu.openOnes()).toEqual([]);
  await menu.press("groups");
  expect(menu.openOnes()).toEqual(["groups"]);
  await menu.press("channels");
  expect(menu.openOnes()).toEqual(["channels"]);
  expect(show().openOnes()).toEqual(["channels"]);

  vlStorage.forgetSignIn();
  expect(show().openOnes()).toEqual([]);
  // Signing out has closed the section here too: the first press opens it, the second closes it.
  await menu.press("channels");
  await menu.press("channels");
  expect(menu.openOnes()).toEqual([]);
});

test("the button below a long list closes it, and leaves the focus on its name", async () => {
  Element.prototype.scrollIntoView = () => {};
  const menu = show();
  await menu.press("groups");
  // Menus of earlier tests may still be in the document; the last button belongs to this one.
  const close = [...document.querySelectorAll<HTMLElement>(".close")].at(-1)!;
  close.click();
  // The focus may move only after the click has been handled, so this waits for it.
  await vi.waitFor(() => expect(document.activeElement?.textContent).toContain("groups"));
  expect(menu.openOnes()).toEqual([]);
});
