import { afterEach, expect, test, vi } from "vitest";
import dayjs from "dayjs";
import { toServerDate } from "../../app/ui/date/server-date";
import { badgesOf } from "../badge/badges";
import { World } from "../world";
import { articlesOf } from "./articles";

afterEach(() => vi.useRealTimers());

test("a scheduled post appears at its time: its readers hear of it once, and no more when it is withdrawn", () => {
  vi.useFakeTimers({ now: new Date("2026-12-24T08:00:00") });
  const world = new World();
  const [author, reader] = ["ada", "birgit"].map((name) =>
    world.users.find(({ username }) => username.startsWith(`${name}@`))!,
  );
  const articles = articlesOf(world);
  const post = articles.create(author!, "c1", {
    publishedScheduledStart: toServerDate(dayjs().add(1, "hour")),
  });
  articles.publish(post, author!.id);
  const news = () => {
    const { articleNew } = badgesOf(world).answerFor(reader!.id).channelBadges!.c1!;
    return articleNew?.values.filter(({ id }) => id === post.article.id).length ?? 0;
  };
  expect([post.article.published, news()]).toEqual([false, 0]);

  vi.advanceTimersByTime(3_600_000);
  expect([news(), post.article.published]).toEqual([1, true]);
  articles.withdraw(post);
  expect(news()).toBe(0);
});
