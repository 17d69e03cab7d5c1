import { signInToken } from "@/base/storage/sign-in-entries";
import { cachedMap } from "@/base/storage/stored-entry";
import { vlStorage } from "@/base/storage/vl-storage";
import { wait } from "@/base/utils/wait";
import { longestTaskWhile } from "../longest-task-while";

const USERS = 5000;
const GROUPS = 300;
const MESSAGES = 20_000;

const range = (count: number) => Array.from({ length: count }, (_, index) => index);
const text = (length: number) => "lorem ipsum ".repeat(length / 12);

/** Answers how long the storage takes to come up. */
export async function open(): Promise<number> {
  const start = performance.now();
  await vlStorage.load();
  return performance.now() - start;
}

/** Fills the storage. Answers how long its writing kept the page busy at one time. */
export async function fill(): Promise<number> {
  signInToken.value = "token";
  const users = cachedMap<object>("userWrapperMap").items;
  for (const id of range(USERS)) {
    const user = { id, firstname: "Ann", lastname: `Lee ${id}`, about: text(240), roles: [] };
    users[id] = { user, smallProfile: { userDisplayName: `Lee ${id}, Ann`, sortName: `lee${id}` } };
  }
  const groups = cachedMap<object>("cachedGroupWrappers").items;
  const messages = cachedMap<object[]>("cachedMessagesMap").items;
  for (const id of range(GROUPS)) {
    groups[id] = { group: { id, name: `Group ${id}`, description: text(120) } };
    const message = { authorId: id, content: text(96), creationDate: "2026-12-22T10:00:00Z" };
    messages[id] = range(MESSAGES / GROUPS).map((number) => ({ ...message, id: number }));
  }

  // Up to here it was the bench that kept the page busy.
  await new Promise((resolve) => setTimeout(resolve));
  // It is written by then.
  return longestTaskWhile(() => wait(3000));
}

/** Answers the mean of many changes to one of the users. */
export async function change(): Promise<number> {
  const users = cachedMap<{ user: { lastname: string } }>("userWrapperMap").items;
  const start = performance.now();
  for (const count of range(100)) users["2500"]!.user.lastname = `Changed ${count}`;
  return (performance.now() - start) / 100;
}
