/*
 * Follows unsaved changes from an editor that closes to the next one that opens the same record.
 * Each test edits a draft, leaves in some way, and looks at the stored changes, the new draft and
 * whether it is told that changes are back. Other windows are played by a set of names and by
 * promises that a test resolves. The stored changes and that set outlive a test, so most tests end
 * by dropping or saving what they made.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { createApp, h, reactive } from "vue";
import { EditedRecord } from "@/base/records/edited-record";
import { UserService } from "@/base/session/user.service";
import { liveData } from "@/base/storage/stored-entry";
import { provide } from "@/registry";
import { hasKeptChanges, keepChanges } from "./kept-changes";
import { namesOfLeftChanges, wordsOfLeftChanges } from "./left-changes";

/**
 * vi.mock is moved above the imports, so what its factory uses has to be hoisted as well.
 */
const { openWindows, closing } = vi.hoisted(() => ({
  openWindows: new Set(["before"]),
  closing: new Map<string, () => void>(),
}));
vi.mock("@/base/storage/open-windows", () => ({
  nameOfWindow: () => "here",
  otherOpenWindows: async () => openWindows,
  // Stays pending until a test calls the function kept under the name of the window, which plays
  // its closing.
  untilGone: (window: string) => new Promise<void>((resolve) => closing.set(window, resolve)),
}));

interface Post {
  title?: string;
  texts: Record<string, string>;
}

const post: Post = { title: "Quay", texts: { en: "Open", de: "Offen" } };
const user = reactive({ signInNumber: 1 });

beforeEach(() => {
  // One test raises the number, which must not carry over into the next.
  user.signInNumber = 1;
  provide(UserService, user);
});

/** Opens the post, and answers how its editor is closed. */
function open(record = post, name = "post/1") {
  const edited = new EditedRecord(record);
  let kept!: ReturnType<typeof keepChanges>;
  // A bare component stands in for the editor: keepChanges runs in its setup, and unmounting it is
  // how the editor closes.
  const app = createApp({
    setup() {
      kept = keepChanges(name, edited);
      return () => h("p");
    },
  });
  app.mount(document.createElement("div"));
  return { edited, kept, close: () => app.unmount() };
}

test("who was interrupted finds his changes again, over what others have changed since", async () => {
  const { edited, close } = open();
  edited.draft.texts.en = "Closed";
  delete edited.draft.title;
  close();
  expect(hasKeptChanges()).toBe(true);

  // Others have meanwhile changed the German text to "Zu". Only the person's own changes are laid
  // over that: the English text and the removed title.
  const again = open({ ...post, texts: { en: "Open", de: "Zu" } });
  expect(again.edited.draft).toEqual({ texts: { en: "Closed", de: "Zu" } });
  expect(again.kept.areBack).toBe(true);
  await again.edited.save(async () => undefined);
  await vi.waitFor(() => expect(again.kept.areBack).toBe(false));
  expect(hasKeptChanges()).toBe(false);
  again.close();
  expect(open().kept.areBack).toBe(false);
});

test("who drops them has the record as it is, now and later", () => {
  const { edited, close } = open();
  edited.draft.title = "Pier";
  close();
  const again = open();
  again.kept.drop();
  expect([again.edited.draft, again.kept.areBack]).toEqual([post, false]);
  again.close();
  expect(hasKeptChanges()).toBe(false);
});

test("what stands open is stored when the person turns to something else, and gone when it is saved", async () => {
  const { edited, close } = open();
  edited.draft.title = "Pier";
  // A change in the draft alone stores nothing yet; the blur below does.
  expect(liveData.keptChanges).toBeUndefined();
  dispatchEvent(new Event("blur"));
  expect(liveData.keptChanges).toBeDefined();
  // Nobody who opens it once more in this window is told that it was left.
  expect(open().kept.areBack).toBe(false);
  await edited.save(async () => undefined);
  await vi.waitFor(() => expect(hasKeptChanges()).toBe(false));
  close();
});

test("what two windows have left of one record is all there again", async () => {
  const change = (before: object, after: object) => ({ "post/1": { before, after } });
  // Sorted by window, then by record. Neither window is among the open ones, so both count as
  // left.
  liveData.keptChanges = {
    one: change({ title: "Quay" }, { title: "Pier" }),
    other: change({ texts: { en: "Open" } }, { texts: { en: "Closed" } }),
  };
  // On focus the page gathers what closed windows have left, which then stands under "nobody"
  // instead of their names.
  dispatchEvent(new Event("focus"));
  // Whoever signs out at once is shown it, too.
  expect(await wordsOfLeftChanges()).toBe("Pier\n\nClosed");
  expect(Object.keys(liveData.keptChanges as object)).toEqual(["nobody"]);
  const { edited, kept, close } = open();
  expect(edited.draft).toEqual({ title: "Pier", texts: { en: "Closed", de: "Offen" } });
  kept.drop();
  close();
  expect(hasKeptChanges()).toBe(false);
});

test("a group that an older version has kept is there again, and what nobody can read breaks no editor", async () => {
  const looks = { title: "Quay", texts: {} };
  const older = { before: { looks }, after: { looks: { ...looks, title: "Pier" } } };
  // The first entry lacks its after and the second is null; both are passed over. The third has
  // its fields one level deeper, under looks, and its title still reaches the draft.
  liveData.keptChanges = { nobody: { "post/1": [{ before: { title: "Quay" } }, null, older] } };
  const { edited, kept, close } = open();
  expect(edited.draft).toEqual({ ...post, title: "Pier" });
  kept.drop();
  close();
  expect(hasKeptChanges()).toBe(true);
  // Something is still held after the drop, and would be there when the next test begins.
  delete liveData.keptChanges;
});

test.each<[string, string, Post, Post]>([
  [
    "two versions of one text",
    "post/1",
    { title: "Pier", texts: { en: "Closed" } },
    { title: "Gate", texts: {} },
  ],
  ["two new records", "post/new", { title: "Pier", texts: {} }, { texts: { en: "Closed" } }],
])("%s come back one after the other", async (_what, name, ...versions) => {
  // Both editors are opened before either is written in, so neither starts from the changes of the
  // other.
  const editors = versions.map((version) => {
    const editor = open({ texts: {} }, name);
    return () => {
      Object.assign(editor.edited.draft, version);
      editor.close();
    };
  });
  for (const writeAndLeave of editors) writeAndLeave();
  expect(await wordsOfLeftChanges()).toContain("Pier");
  // The first version left is the first to come back. Only when it is dropped does the next
  // opening bring the second.
  for (const version of versions) {
    const { edited, kept, close } = open({ texts: {} }, name);
    expect(edited.draft).toEqual(version);
    kept.drop();
    close();
  }
  expect(await wordsOfLeftChanges()).toBe("");
});

test("whoever types without a pause has lost no more than the last seconds", () => {
  // Comes before the editor is opened, so that the timers it starts are already the fake ones.
  vi.useFakeTimers();
  const { edited, kept, close } = open();
  // A key each second leaves no pause, so a wait that began anew with every key would store
  // nothing in these six seconds.
  for (let second = 0; second < 6; second++) {
    edited.draft.title = `Pier ${second}`;
    dispatchEvent(new Event("input"));
    vi.advanceTimersByTime(1000);
  }
  // "Pier 4" stood in the draft from the fourth second to the fifth, so it was stored then, while
  // "Pier 5" is not yet.
  expect(JSON.stringify(liveData.keptChanges)).toContain("Pier 4");
  kept.drop();
  close();
  vi.useRealTimers();
});

test("whoever signs out is asked about what he has only just written", () => {
  const { edited, close } = open();
  expect(hasKeptChanges()).toBe(false);
  edited.draft.title = "Pier";
  // True without a blur or a close: changes in an open editor count before they are stored.
  expect(hasKeptChanges()).toBe(true);
  // Puts the draft back before closing, so that nothing is left for the next test.
  edited.reset();
  close();
});

test("what a page has left that was gone only after this one began is found, too", async () => {
  const changed = new EditedRecord(post);
  changed.draft.title = "Pier";
  liveData.keptChanges = { before: { "post/1": changed.takeChanges() } };
  dispatchEvent(new Event("focus"));
  await Promise.resolve();
  // The window still counted as open at the focus. What it left is found only after the editor has
  // opened, hence the waiting for areBack.
  openWindows.delete("before");
  const { edited, kept } = open();
  await vi.waitFor(() => expect(kept.areBack).toBe(true));
  expect(edited.draft.title).toBe("Pier");
  kept.drop();
});

test("what stood open when a sign-in ended stays out of the next one", () => {
  const { edited, close } = open();
  edited.draft.title = "Pier";
  // The sign-in changes while the editor is open, so closing it must not store the draft for
  // whoever comes next.
  user.signInNumber++;
  close();
  expect(liveData.keptChanges).toBeUndefined();
});

test("a page that ends late leaves its changes as soon as it is gone", async () => {
  const changed = new EditedRecord(post);
  changed.draft.title = "Pier";
  openWindows.add("slow");
  liveData.keptChanges = { slow: { "post/2": changed.takeChanges() } };
  dispatchEvent(new Event("focus"));
  await vi.waitFor(() => expect(closing.has("slow")).toBe(true));
  // As long as the window is open, its changes are its own and are not named as left.
  expect(namesOfLeftChanges()).toEqual([]);
  // Taken out before the promise resolves, so that whoever then asks for the open windows no
  // longer finds it.
  openWindows.delete("slow");
  closing.get("slow")!();
  await vi.waitFor(() => expect(namesOfLeftChanges()).toEqual(["post/2"]));
});
