import { expect, test, vi } from "vitest";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { FullTextSearchService } from "@/common/search/full-text-search.service";
import { UserSearchService } from "@/common/users/user-search.service";
import { provide } from "@/registry";
import { FullTextSearchController } from "./full-text-search.controller";

vi.mock("./search-hits", async (original) => {
  const actual = await original<typeof import("./search-hits")>();
  return {
    ...actual,
    findStored: (text: string) => ({
      ...actual.NO_HITS,
      tasks: text.startsWith("ship") ? [{ task: { id: "1" } }] : [],
    }),
    addFound: (stored: object, found: object) => ({ ...stored, ...found }),
  };
});

test("stays with what the person reads, and shows only the latest answer", async () => {
  vi.useFakeTimers();
  const answers = new Map<string, (found: object) => void>();
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "a", taskEnabled: true }),
  });
  provide(AppSystemService, { maySeeUserDirectory: () => false });
  provide(UserSearchService, {});
  provide(FullTextSearchService, {
    fullTextSearch: (text) =>
      new Promise((resolve) => answers.set(text, resolve as (found: object) => void)),
  });
  const search = new FullTextSearchController({}, vi.fn());
  const answer = async (text: string, messages: number) => {
    answers.get(text)!({ messages: Array.from({ length: messages }, () => ({})) });
    await vi.advanceTimersByTimeAsync(0);
  };

  search.type("ship");
  expect(search.kind).toBe("tasks");
  await vi.advanceTimersByTimeAsync(500);
  await answer("ship", 2);
  expect(search.kind).toBe("tasks");
  expect(search.kinds).toEqual(["messages", "tasks"]);

  search.kind = "messages";
  search.type("ships");
  expect([search.kind, search.hits.messages.length]).toEqual(["messages", 0]);
  await vi.advanceTimersByTimeAsync(500);
  search.type("port");
  await vi.advanceTimersByTimeAsync(500);
  await answer("ships", 3);
  expect(search.hits.messages).toHaveLength(0);
  await answer("port", 1);
  expect([search.kind, search.hits.messages.length]).toEqual(["messages", 1]);

  search.type("");
  expect(search.kind).toBeUndefined();
  expect(search.isSearching).toBe(false);
});
