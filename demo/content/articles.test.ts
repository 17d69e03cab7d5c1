import dayjs from "dayjs";
import { afterEach, expect, test, vi } from "vitest";
import { toServerDate } from "../../app/ui/date/server-date";
import { badgesOf } from "../badge/badges";
import { createDemoBackEnd } from "../server";
import { makeToken } from "../token";
import { World } from "../world";
import { articlesOf } from "./articles";

afterEach(() => vi.useRealTimers());

test("a scheduled post appears at its time: its readers hear of it once, and no more when it is withdrawn", () => {
  vi.useFakeTimers({ now: new Date("2026-12-24T08:00:00") });
  const world = new World();
  const [author, reader] = [world.named("ada"), world.named("birgit")];
  const articles = articlesOf(world);
  const post = articles.create(author, "c1", {
    publishedScheduledStart: toServerDate(dayjs().add(1, "hour")),
  });
  articles.publish(post, author.id);
  const news = () => {
    const { articleNew } = badgesOf(world).answerFor(reader.id).channelBadges!.c1!;
    return articleNew?.values.filter(({ id }) => id === post.article.id).length ?? 0;
  };
  expect([post.article.published, news()]).toEqual([false, 0]);

  vi.advanceTimersByTime(3_600_000);
  expect([news(), post.article.published]).toEqual([1, true]);
  articles.withdraw(post);
  expect(news()).toBe(0);
});

test("whoever reads a post that has been withdrawn, or is in no channel any more, is not signed out", async () => {
  const world = new World();
  const backEnd = createDemoBackEnd(world);
  const reader = world.named("birgit");
  const articles = articlesOf(world);
  const post = articles.published(["c1"])[0]!;
  const read = async (channelId = "c1") => {
    const url = `/service/content/v1/channel/${channelId}/article/${post.article.id}`;
    const headers = { "x-auth-token": makeToken(reader, world) };
    return (await backEnd.inject({ url, headers })).statusCode;
  };
  expect(await read()).toBe(200);
  articles.withdraw(post);
  expect([await read(), await read("gone")]).toEqual([404, 404]);
});
