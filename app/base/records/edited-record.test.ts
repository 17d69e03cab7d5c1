import { expect, test } from "vitest";
import { computed } from "vue";
import { plain } from "@/base/storage/stored-entry";
import { EditedRecord } from "./edited-record";

interface Board {
  title: string;
  color?: string;
  people: { id?: string; tempId?: number }[];
}

const board: Board = { title: "Yard", color: "red", people: [{ id: "a" }, { id: "b" }] };

test("what is typed while it is saved is still a change, also where it takes back one", async () => {
  const edited = new EditedRecord(board);
  const hasChanges = computed(() => edited.hasChanges);
  edited.draft.title = "Gate";
  edited.draft.people = edited.draft.people.filter(({ id }) => id === "b");
  expect(hasChanges.value).toBe(true);
  await edited.save(async (sent) => {
    expect(sent).toEqual({ ...board, title: "Gate", people: [{ id: "b" }] });
    edited.draft.title = "Yard";
  });
  expect(edited.layOver(board)).toEqual({ ...board, title: "Yard" });
  expect(hasChanges.value).toBe(true);
  await edited.save(async () => undefined);
  expect(hasChanges.value).toBe(false);
  await expect(edited.save(() => Promise.reject(new Error("refused")))).rejects.toThrow("refused");
});

test("what others change shows, and what was changed here stays until it is saved or dropped", async () => {
  const edited = new EditedRecord(board);
  const { draft } = edited;
  draft.title = "Gate";
  edited.follow({ ...board, title: "Hall", color: "blue" });
  expect(draft).toEqual({ ...board, title: "Gate", color: "blue" });
  expect(board.color).toBe("red");
  draft.people = [{ tempId: 0 }];
  await edited.save(async (sent) => edited.follow({ ...sent, people: [{ id: "new" }] }));
  expect(draft).toEqual({ title: "Gate", color: "blue", people: [{ id: "new" }] });
  expect(edited.hasChanges).toBe(false);
  draft.color = undefined;
  expect(edited.hasChanges).toBe(true);
  edited.reset();
  expect(draft).toEqual({ title: "Gate", color: "blue", people: [{ id: "new" }] });
});

test("entries that change places stay the same ones, for whoever shows or holds them", () => {
  const { draft } = new EditedRecord(board);
  const [first] = draft.people;
  const place = plain(first);
  for (let i = 0; i < 2; i++) draft.people = draft.people.toReversed();
  expect(draft.people[0]).toBe(first);
  expect(plain(draft.people[0])).toBe(place);
});
