/*
 * Runs the list controller against a fake list in which `stored` plays the server: `load` hands
 * out a copy of it and `reorder` replaces it. Tests change `stored` directly to act as other
 * people, and set `vm.entries` to act as the person who drags. What a save makes of both is then
 * read from the reloaded entries or from `stored`. The last table leaves the controller aside and
 * checks the descriptions of readers and areas.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { describeAreas, describeReaders, type AdminList } from "./admin-list";
import { AdminListController } from "./admin-list.controller";

interface Thing {
  id: string;
  isReadable?: boolean;
}

const error = vi.fn(async () => {});
const success = vi.fn();
const broadcastAppAdminConsoleOpenedOrClosed = vi.fn();
const open = vi.fn();
const refresh = vi.fn(async () => {});
let stored: Thing[];

/**
 * `load` copies the array but not the entries in it, so a changed `below` would also be seen
 * through `stored`.
 */
const things = {
  load: vi.fn(async () => [...stored]),
  idOf: ({ id }: Thing) => id,
  describe: ({ id }: Thing) => ({ name: id }),
  reorder: vi.fn(async (entries: Thing[]) => void (stored = [...entries])),
  view: { isReadable: ({ isReadable }: Thing) => Boolean(isReadable), refresh, open },
} as unknown as AdminList<Thing>;

// The services have to be provided before a test makes its controller, which injects the
// notifications while it is constructed.
beforeEach(() => {
  vi.clearAllMocks();
  stored = [{ id: "b" }, { id: "Ä" }, { id: "c" }];
  provide(NotificationFactory, { error, success, showWithSpinner: () => {} });
  provide(NavigationService, { broadcastAppAdminConsoleOpenedOrClosed });
});

const order = (vm: AdminListController<Thing>) => vm.entries!.map(({ id }) => id).join("");

test("only a new order is saved, and one that could not be saved can be tried again", async () => {
  const vm = new AdminListController(things);
  await vm.load();
  await vm.saveOrder();
  expect(things.reorder).not.toHaveBeenCalled();
  vm.entries = vm.entries!.toReversed();
  // The refused save returns before it reloads, so the moved entries and the old stored places
  // both remain. They still differ, and the second save therefore goes out.
  vi.mocked(things.reorder!).mockRejectedValueOnce(new Error("refused"));
  await vm.saveOrder();
  expect([order(vm), success.mock.calls.length]).toEqual(["cÄb", 0]);
  await vm.saveOrder();
  expect([order(vm), success.mock.calls.length]).toEqual(["cÄb", 1]);
});

test("an answer from before a move does not put the entries back", async () => {
  const vm = new AdminListController(things);
  await vm.load();
  let answer = (_: Thing[]) => {};
  // Holds back one answer, so that it can arrive in the midst of the save.
  vi.mocked(things.load).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const before = [...stored];
  const late = vm.load();
  vm.entries = vm.entries!.toReversed();
  // Not awaited: `saveOrder` drops the pending question before its first await, so the answer
  // given next finds nobody who wants it.
  const saving = vm.saveOrder();
  answer(before);
  await late;
  expect(order(vm)).toBe("cÄb");
  await saving;
});

test("what is put below another entry is saved there, and comes back as it was stored", async () => {
  const vm = new AdminListController(things);
  await vm.load();
  const [first, second] = vm.entries!;
  // The first argument is the entry above: "b" leaves the top level and goes below "Ä".
  await vm.putBelow(second!, first!);
  expect(things.reorder).toHaveBeenCalledExactlyOnceWith([
    { id: "Ä", below: [{ id: "b" }] },
    { id: "c" },
  ]);
});

test.each([
  {
    what: "two entries moved by two",
    theirs: ["c", "b", "Ä"],
    mine: ["Ä", "b", "c"],
    saved: "Äcb",
  },
  { what: "one that is new", theirs: ["x", "b", "Ä", "c"], mine: ["c", "b", "Ä"], saved: "xcbÄ" },
  { what: "one that is gone", theirs: ["b", "Ä"], mine: ["c", "Ä", "b"], saved: "Äb" },
])(
  "what others have done with the list meanwhile stays: $what",
  async ({ theirs, mine, saved }) => {
    const vm = new AdminListController(things);
    await vm.load();
    // Changed after the load, so the controller still knows the old places and can tell my moves
    // from those of others.
    stored = theirs.map((id) => ({ id }));
    vm.entries = mine.map((id) => ({ id }));
    await vm.saveOrder();
    expect(order(vm)).toBe(saved);
  },
);

test("there are two levels, whatever two people put below each other", async () => {
  const vm = new AdminListController(things);
  await vm.load();
  const [first, second] = vm.entries!;
  // Meanwhile somebody has put "Ä" below "c". Putting "b" below "Ä" would make a third level, so
  // that move is given up and their order stays.
  stored = [{ id: "b" }, { id: "c", below: [{ id: "Ä" }] }] as Thing[];
  await vm.putBelow(second!, first!);
  expect(stored).toEqual([{ id: "b" }, { id: "c", below: [{ id: "Ä" }] }]);
});

test("only a new entry is shown where it stands", async () => {
  const vm = new AdminListController(things);
  await vm.load();
  await vm.change(async () => true);
  expect(vm.added).toBeUndefined();
  // `push` answers the new length, 4, which counts as a dialog that changed something. The new
  // entry is found by its id, which was not among those known before the dialog.
  await vm.change(async () => stored.push({ id: "new" }));
  expect(vm.added).toEqual({ id: "new" });
});

// By character codes "Ä" would come after "c", so this also shows that the names are sorted by
// language.
test("a list without an order of its own stands by name", async () => {
  const vm = new AdminListController({ ...things, reorder: undefined });
  await vm.load();
  expect(order(vm)).toBe("Äbc");
});

test("what the administrator may not read stays closed, and says so", async () => {
  const vm = new AdminListController(things);
  await vm.view({ id: "a" });
  expect([error.mock.calls.length, open.mock.calls.length]).toEqual([1, 0]);
  await vm.view({ id: "a", isReadable: true });
  expect([error.mock.calls.length, open.mock.calls.length]).toEqual([1, 1]);
  expect(broadcastAppAdminConsoleOpenedOrClosed).toHaveBeenCalledOnce();
});

// `refresh` changes the very object that is being viewed, because `view` asks `isReadable` about
// the same entry a second time.
test("what somebody else has just made opens, too", async () => {
  const vm = new AdminListController(things);
  const made: Thing = { id: "a" };
  refresh.mockImplementationOnce(async () => void (made.isReadable = true));
  await vm.view(made);
  expect([error.mock.calls.length, open.mock.calls.length]).toEqual([0, 1]);
});

const one = { userIds: ["a"], userGroupIds: [] };
// People are counted once however many restrictions name them, while a single group is enough to
// avoid the warning. Visitors need no right, so a public area avoids it too, unless both areas are
// off.
test.each([
  { name: "the same person twice", restrictions: [one, one], isLimited: true },
  { name: "two people", restrictions: [one, { userIds: ["b"] }], isLimited: false },
  { name: "a user group", restrictions: [{ userGroupIds: ["g"] }], isLimited: false },
  { name: "nobody", restrictions: [undefined], isLimited: true },
  { name: "visitors", restrictions: [one], internal: false, isLimited: false },
  { name: "nobody anywhere", restrictions: [one], internal: false, public: false, isLimited: true },
])("warns of what hardly anybody sees: $name", ({ restrictions, isLimited, ...where }) => {
  const areas = {
    activeInInternalArea: where.internal ?? true,
    activeInPublicArea: where.public ?? true,
  };
  expect(Boolean(describeReaders(restrictions, areas).warning)).toBe(isLimited);
  // Only the last row turns the public area off, and there the internal one is off as well.
  expect(Boolean(describeAreas(areas).isOff)).toBe(where.public === false);
});
