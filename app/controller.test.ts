/*
 * Mounts a small app around KeepAlive and checks which visits onVisits reports for a component
 * that is first made inside a page already put away.
 */
import { expect, test } from "vitest";
import { createApp, defineComponent, h, KeepAlive, nextTick, ref } from "vue";
import { onVisits } from "./controller";

test("what is made while its page is out of sight is visited when the page comes back", async () => {
  const heard: string[] = [];
  const isLoaded = ref(false);
  const isShown = ref(true);
  const Name = defineComponent(() => {
    onVisits(
      () => heard.push("enter"),
      () => heard.push("leave"),
    );
    return () => "Company news";
  });
  const Page = defineComponent(() => () => h("main", isLoaded.value ? h(Name) : "Loading"));
  const app = createApp(() => h(KeepAlive, isShown.value ? h(Page) : undefined));
  app.mount(document.createElement("div"));

  isShown.value = false;
  await nextTick();
  // Name is set up only now, while Page is deactivated, so its mounting must not count as a visit;
  // "enter" has to wait for the reactivation.
  isLoaded.value = true;
  await nextTick();
  expect(heard).toEqual([]);
  isShown.value = true;
  await nextTick();
  expect(heard).toEqual(["enter"]);
  isShown.value = false;
  await nextTick();
  expect(heard).toEqual(["enter", "leave"]);
  app.unmount();
});
