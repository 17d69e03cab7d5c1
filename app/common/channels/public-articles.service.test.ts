/*
 * Covers the life of a load in the public articles service: sharing, failing, being overtaken, a
 * change of company, and the news that the host page fetched beforehand. The server is replaced by
 * promises that the tests settle by hand, so they decide in which order answers arrive.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { BASE_CONFIG } from "@/config";
import { provide } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Article } from "./article";
import { ArticleCacheService } from "./article-cache.service";
import type { ArticleWrapper } from "./article-wrapper";
import { ContentDataService } from "./content-data.service";
import { PublicArticlesService } from "./public-articles.service";

/**
 * One pair for each request, in the order of asking: `answers[1]` settles the second request, even
 * if the first is still open.
 */
const answers: { resolve(articles: Article[]): void; reject(error: Error): void }[] = [];
const loadPublicArticles = vi.fn(
  () => new Promise<Article[]>((resolve, reject) => answers.push({ resolve, reject })),
);
let service: PublicArticlesService;

beforeEach(() => {
  answers.length = 0;
  loadPublicArticles.mockClear();
  provide(ContentDataService, { loadPublicArticles });
  provide(ServerErrorService, { logged: <T>(_text: string, answer: Promise<T>) => answer });
  provide(ArticleCacheService, { wrap: (article: Article) => ({ article }) as ArticleWrapper });
  service = new PublicArticlesService();
});

const shown = () => service.articles?.map(({ article }) => article.id);
/**
 * Waiting for `load` is enough to see the articles: the service began to wait for the same promise
 * earlier, so it has stored them by the time this returns.
 */
const answer = async (load: Promise<unknown>, index: number, ...ids: string[]) => {
  answers[index]!.resolve(ids.map((id) => ({ id }) as Article));
  await load;
};

test("all pages share one load, and what it has brought stays when the next one fails", async () => {
  const load = service.load();
  expect([service.load(), service.state]).toEqual([load, "loading"]);
  await answer(load, 0, "a", "b");
  expect([loadPublicArticles.mock.calls.length, service.state]).toEqual([1, "loaded"]);

  const failing = service.load(true);
  answers[1]!.reject(new Error());
  await expect(failing).rejects.toThrow();
  // The failed load is the latest one, but the articles come from the last load that succeeded.
  expect([shown(), service.state]).toEqual([["a", "b"], "failed"]);

  // No force is needed after a failure. The state goes back to "loading" although "a" and "b" are
  // still there, because this load follows a failed one.
  const nextTry = service.load();
  expect(service.state).toBe("loading");
  await answer(nextTry, 2, "c");
  expect([shown(), service.state]).toEqual([["c"], "loaded"]);
});

test("an answer that a newer one has overtaken changes nothing, nor does that of another company", async () => {
  const older = service.load();
  const newer = service.load(true);
  await answer(newer, 1, "new");
  // The first request is answered last. It is no longer the latest load, so its result is not
  // taken over.
  await answer(older, 0, "old");
  expect(shown()).toEqual(["new"]);

  // Loads keep the tenant key they were started with. With another key in the settings they no
  // longer count, so the articles are gone and an unforced `load` asks again: the third request.
  vi.spyOn(BASE_CONFIG.settings, "serverTenantKey", "get").mockReturnValue("other");
  expect([shown(), service.state]).toEqual([undefined, "loading"]);
  void service.load();
  expect(loadPublicArticles).toHaveBeenCalledTimes(3);
});

test("what the host page has asked for already serves once, if it has come", async () => {
  const { serverTenantKey } = BASE_CONFIG.settings;
  const first = (articles?: object[]) => {
    window.firstNews = { tenantKey: serverTenantKey!, articles: Promise.resolve(articles) };
  };
  first([{ id: "early" }]);
  await service.load();
  expect([shown(), loadPublicArticles.mock.calls.length]).toEqual([["early"], 0]);
  // The early news was used up by the first load, so this one has to ask the server, and its empty
  // answer replaces "early".
  await Promise.all([service.load(true), Promise.resolve().then(() => answers[0]!.resolve([]))]);
  expect(shown()).toEqual([]);

  // The host page has asked but got nothing. The service learns this only after waiting, so the
  // request to the server comes a little later and has to be polled for.
  first();
  void service.load(true);
  await expect.poll(() => loadPublicArticles.mock.calls.length).toBe(2);
});
