/*
 * Checks that the search of the side menu works on the text as it is read, with one post whose
 * source holds tags and entities.
 */
import { expect, test } from "vitest";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { PublicArticlesService } from "@/common/channels/public-articles.service";
import { provide } from "@/registry";
import { PublicSidemenuLeftController } from "./public-sidemenu-left.controller";

test("visitors find a post by what they read there, and not by its markup", () => {
  const contentText = "<p>Tea&nbsp;&amp; <b>cake</b> at four</p>";
  const post = { article: { languages: { en: { contentText } } } } as unknown as ArticleWrapper;
  // The empty answer of load means that no file names are asked for once the first search text is
  // set.
  provide(PublicArticlesService, { articles: [post], load: () => Promise.resolve([]) });
  const menu = new PublicSidemenuLeftController();
  const count = (text: string) => {
    menu.searchText = text;
    return menu.found.length;
  };
  // The second text stands only in an entity and the third only in a tag, so both find nothing.
  expect(["tea & cake", "amp", "<b>"].map(count)).toEqual([1, 0, 0]);
  menu.end();
});
