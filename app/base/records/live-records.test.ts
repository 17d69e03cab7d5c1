/*
 * Runs answers of a back end through `LiveRecords` and checks which of them may change what is
 * stored. Each answer is merged with the number that `ask` gave its question, and passed over for
 * an id that is known from a higher one. `take` and `remove` draw from the same count, so what the
 * person does outranks answers still under way.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { nextTick, watchEffect } from "vue";
import { UserService } from "@/base/session/user.service";
import { cachedMap } from "@/base/storage/stored-entry";
import { inject, provide } from "@/registry";
import { LiveRecords } from "./live-records";
import { SharedLoad } from "./shared-load";

interface Link {
  id: string;
  name: string;
  icon?: string;
}
interface LinkWrapper {
  link: Link;
  unread?: number;
}

const link = (id: string, name = id): Link => ({ id, name });
const derived = vi.fn();
let links: LiveRecords<Link, LinkWrapper>;
const names = () => Object.values(links.all).map((wrapper) => wrapper.link.name);

beforeEach(() => {
  links = new LiveRecords("links", "link", derived);
  // The map belongs to the storage name, not to the instance, so records of the test before would
  // still be in it.
  links.clear();
  links.merge([link("a"), link("b")], links.ask());
  // Filling the map has called `derived` for both records; the tests count from here.
  derived.mockClear();
});

test("whoever shows a record follows it, and keeps what the app has added", async () => {
  const shown = links.all.a!;
  shown.unread = 3;
  const texts: string[] = [];
  watchEffect(() => texts.push(`${shown.link.name} ${shown.unread}`));

  links.merge([link("a"), link("b")], links.ask());
  await nextTick();
  expect(derived).not.toHaveBeenCalled();
  links.merge([link("a", "A"), link("b")], links.ask());
  await nextTick();
  expect(texts).toEqual(["a 3", "A 3"]);
  expect(derived.mock.calls).toEqual([[shown]]);
  expect(links.all.a).toBe(shown);
});

test("an answer removes what it was to hold, and names it", () => {
  // `a` isn't named, so its absence means nothing; `unknown` has no object to hand back.
  expect(links.merge([], links.ask(), ["b", "unknown"]).map((gone) => gone.link.id)).toEqual(["b"]);
  expect(names()).toEqual(["a"]);
  expect(links.merge([link("c")], links.ask()).map((gone) => gone.link.id)).toEqual(["a"]);
  expect(names()).toEqual(["c"]);
});

test.each([
  { change: "created", by: () => links.take(link("c")), after: ["a", "b", "c"] },
  { change: "changed", by: () => links.take(link("a", "A")), after: ["A", "b"] },
  { change: "deleted", by: () => links.remove("b"), after: ["a"] },
])("what is $change while a request runs stays so", ({ by, after }) => {
  // This question is 2, as the one in `beforeEach` was 1. What `by` does becomes 3, so the answer
  // neither brings `b` back nor removes `c`.
  const asked = links.ask();
  expect(links.hasChangedSince(asked)).toBe(false);
  by();
  expect(links.merge([link("a"), link("b")], asked)).toEqual([]);
  expect(names()).toEqual(after);
  expect(links.hasChangedSince(asked)).toBe(true);
});

test("of two answers, that to the later question counts", () => {
  const [earlier, later] = [links.ask(), links.ask()];
  links.merge([link("a", "new"), link("c")], later);
  // `d` was never seen, yet stays out: the later answer was to hold every record, so what it
  // lacked is known to be missing.
  links.merge([link("a", "old"), link("b"), link("d")], earlier);
  expect(names()).toEqual(["new", "c"]);
});

test("of what has changed since the last time, nothing is lost and nothing comes too late", async () => {
  provide(UserService, { signInNumber: 1 });
  let lastUpdate = "monday";
  const ask = vi.fn(async (since: string) => ({
    changed: since === "monday" ? [link("a", "A")] : [link("a", "Z")],
    gone: ["b"],
    lastUpdate: `after ${since}`,
  }));
  const changes = new SharedLoad(async () => {
    const asked = links.ask();
    const answer = await ask(lastUpdate);
    return () => {
      links.merge(answer.changed, asked, answer.gone);
      // It may hold a change of the same record by somebody else.
      if (!links.hasChangedSince(asked)) lastUpdate = answer.lastUpdate;
    };
  });

  const first = changes.run();
  // `c` is taken after the question: `a` and `b` still follow the answer, but `lastUpdate` stays,
  // and the next run asks from monday again.
  links.take(link("c"));
  await first;
  expect([names(), lastUpdate]).toEqual([["A", "c"], "monday"]);
  await changes.run();
  expect([names(), lastUpdate]).toEqual([["A", "c"], "after monday"]);

  const late = changes.run();
  // This answer would name `a` Z; after another sign-in, neither that nor its `lastUpdate` may be
  // applied.
  inject(UserService).signInNumber++;
  await expect(late).rejects.toThrow();
  expect([names(), lastUpdate]).toEqual([["A", "c"], "after monday"]);
});

// These fail before anything is removed, whereas an empty list would count as an answer and remove
// both.
test.each(["", [""], [{}], null])("the answer %j takes nothing away", (answer) => {
  expect(() => links.merge(answer as never, links.ask())).toThrow();
  expect(names()).toEqual(["a", "b"]);
});

test("records without a wrapper are changed in place too, and lose a field without value", () => {
  const plainLinks = new LiveRecords<Link>("plainLinks");
  const shown = plainLinks.take({ ...link("a"), icon: "star" });
  plainLinks.merge([link("a", "A")], plainLinks.ask());
  expect(shown).toEqual(link("a", "A"));
  expect(cachedMap("plainLinks").items.a).toBe(shown);
});

test("a stored record that is spoilt goes, and the others stand", () => {
  const spoilt: unknown[] = [null, "x", {}, { link: null }, { link: link("other") }];
  const stored = cachedMap<unknown>("spoilt");
  // The keys are `s0` to `s4`: the last record is whole, but its id `other` isn't the key it is
  // stored under.
  for (const [id, item] of spoilt.entries()) stored.items[`s${id}`] = item;
  stored.items.a = { link: link("a") };
  expect(Object.keys(new LiveRecords<Link, LinkWrapper>("spoilt", "link").all)).toEqual(["a"]);
});
