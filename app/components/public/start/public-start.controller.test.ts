/*
 * Checks which post leads the start page and how many follow it, with a fake store of posts and a
 * tenant object that the tests change in place. Posts are written as letters, and the page is read
 * back as letters too: the lead first, or a dash without one, then the others.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { nextTick, reactive } from "vue";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { PublicArticlesService } from "@/common/channels/public-articles.service";
import { Config } from "@/config";
import { provide } from "@/registry";
import { PublicStartController } from "./public-start.controller";

const tenant: TenantProperties = { appKey: "", tenantKey: "" };
const news = reactive({ articles: [] as ArticleWrapper[], load: vi.fn(async () => news.articles) });

/** Those in capitals are highlighted. */
const postsOf = (ids: string) =>
  [...ids].map((id) => ({
    article: { id: id.toLowerCase(), accentuateEnabled: id !== id.toLowerCase() },
  })) as ArticleWrapper[];

const shown = ({ lead, posts }: PublicStartController) =>
  [lead, ...posts].map((one) => one?.article.id ?? "-").join("");

beforeEach(() => {
  provide(TenantConfigurationService, { getTenantProperties: () => tenant });
  provide(PublicArticlesService, news);
  tenant.dashboardArticleDesktopCount = undefined;
  Config.ScreenDimensions.width = 1440;
});

test("a highlighted post leads, and the window says how many others there are", () => {
  news.articles = postsOf("aBcDe");
  const page = new PublicStartController();
  // Counted after the constructor, which may load by itself; from here on, a new width must not
  // load again.
  const { length } = news.load.mock.calls;
  // D is highlighted but does not lead, so it is not among the others either; e falls to the limit
  // of two.
  expect(shown(page)).toBe("bac");
  Config.ScreenDimensions.width = 768;
  expect(shown(page)).toBe("ba");
  Config.ScreenDimensions.width = 769;
  expect(shown(page)).toBe("bac");
  expect(news.load).toHaveBeenCalledTimes(length);

  tenant.dashboardArticleDesktopCount = 3;
  expect(shown(page)).toBe("bace");
  // Zero counts like no setting: two others again, not none.
  tenant.dashboardArticleDesktopCount = 0;
  expect(shown(page)).toBe("bac");
});

test("the post on top stays while it is still highlighted", async () => {
  news.articles = postsOf("aBc");
  const page = new PublicStartController();
  // B stays although N is now first, gives way to N once it is no longer highlighted, and at last
  // nothing leads.
  for (const [answer, then] of [
    ["NaBc", "bac"],
    ["Nabc", "nab"],
    ["abc", "-ab"],
  ] as const) {
    // Called while the old list still stands, because load notes the lead before it waits.
    void page.load(true);
    news.articles = postsOf(answer);
    await nextTick();
    expect(shown(page)).toBe(then);
  }
});
