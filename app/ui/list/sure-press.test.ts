import { expect, test, vi } from "vitest";
import { createApp, h, nextTick, ref, withDirectives } from "vue";
import { awaitChanges, vSurePress } from "./sure-press";

test("an entry that has just taken the place of another one takes no press for half a second", async () => {
  const names = ref(["Anna", "Tom", "Birgit", "Samir"]);
  const pressed = vi.fn();
  const row = (name: string) => h("li", { key: name, onClick: () => pressed(name) }, name);
  const page = document.createElement("div");
  const lists = () => [names.value.slice(0, 2), names.value.slice(2)];
  const filter = h("button", { onClick: () => names.value.reverse() });
  const app = createApp(() =>
    withDirectives(h("div", [filter, ...lists().map((list) => h("ul", list.map(row)))]), [
      [vSurePress],
    ]),
  );
  document.body.append(page);
  app.mount(page);
  /** Whom presses on all rows reach. */
  const press = (later = 0, detail = 1) => {
    pressed.mockClear();
    for (const entry of page.querySelectorAll("li")) {
      const event = new MouseEvent("click", { detail });
      Object.defineProperty(event, "timeStamp", { value: performance.now() + later });
      entry.dispatchEvent(event);
    }
    return pressed.mock.calls.flat();
  };
  expect(press()).toEqual(["Anna", "Tom", "Birgit", "Samir"]);

  // The third one rises; the last stays where it is, and another one comes below it.
  names.value = ["Birgit", "Anna", "Tom", "Samir", "Ada"];
  await nextTick();
  await vi.waitFor(() => expect(press()).toEqual(["Samir", "Ada"]));
  expect(press(0, 0)).toEqual(names.value);
  expect(press(500)).toEqual(names.value);

  // What comes below meanwhile makes nobody see the rest.
  names.value.push("Omar");
  await vi.waitFor(() => expect(press()).toEqual(["Samir", "Ada", "Omar"]));
  await new Promise((resolve) => setTimeout(resolve));
  expect(press()).toEqual(["Samir", "Ada", "Omar"]);

  page.querySelector("button")!.click();
  await new Promise((resolve) => setTimeout(resolve));
  expect(names.value[0]).toBe("Omar");
  expect(press()).toEqual(names.value);

  // Nobody has seen what a page was like before it has come back.
  awaitChanges();
  names.value.reverse();
  await new Promise((resolve) => setTimeout(resolve));
  expect(press()).toEqual(names.value);
  app.unmount();
  page.remove();
});
