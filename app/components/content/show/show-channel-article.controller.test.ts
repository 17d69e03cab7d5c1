/*
 * Checks that the list of comments stays right when loading, sending and deleting overlap. The
 * stub for loading leaves each request open until a test answers it through `answers`, and
 * `create` decides how sending ends, so each test sets the order of events by hand.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import { ArticleChangesService } from "@/common/channels/article-changes.service";
import {
  ArticleCommentsService,
  type CommentWrapper,
} from "@/common/channels/article-comments.service";
import type { ArticleWrapper } from "@/common/channels/article-wrapper";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { provide } from "@/registry";
import { ShowChannelArticleController } from "./show-channel-article.controller";

const comment = (commentId: string) => ({ comment: { commentId } }) as CommentWrapper;
/**
 * One string shows order, duplicates and gaps at once.
 */
const ids = (vm: ShowChannelArticleController) =>
  vm.commentWrappers.map(({ comment }) => comment.commentId).join(" ");

/** Answer the questions for the comments that are open, the first one first. */
let answers: ((comments: CommentWrapper[]) => void)[];
/**
 * The stub calls it through an arrow function, so a test can still replace it after the services
 * were provided.
 */
let create: () => Promise<CommentWrapper>;

function show(): ShowChannelArticleController {
  const article = { id: "a1", channelId: "c1", commentAllowed: true };
  // A preview asks for nothing by itself.
  const parameters = { articleWrapper: { article } as ArticleWrapper, isPreview: true };
  return new ShowChannelArticleController(parameters, vi.fn());
}

beforeEach(() => {
  answers = [];
  create = async () => comment("mine");
  provide(TenantConfigurationService, {});
  provide(ArticleCacheService, {});
  provide(ArticleChangesService, {});
  // Without a channel wrapper the constructor doesn't touch the theme, which the empty tenant stub
  // lacks.
  provide(ChannelCacheService, { getChannelWrapper: () => undefined });
  provide(ArticleCommentsService, {
    loadArticleComments: () => new Promise((answer) => answers.push(answer)),
    createArticleComment: () => create(),
  });
});

test("a comment that is sent while the others are loading stays, and stands there once", async () => {
  const vm = show();
  const loading = vm.loadComments();
  // The state is still "loading" here, so send starts no load of its own and the queue holds just
  // the one from above.
  expect(await vm.send({ messageContent: "Yes" })).toBe(true);
  // This answer doesn't know "mine" yet. The load began with nothing sent, so slice(0) finds the
  // comment and puts it after "first".
  answers.shift()!([comment("first")]);
  await loading;
  expect(ids(vm)).toBe("first mine");

  const again = vm.loadComments();
  // This load began with one comment sent, so slice(1) is empty. "mine" comes from the answer
  // alone and takes its place between the others.
  answers.shift()!([comment("first"), comment("mine"), comment("last")]);
  await again;
  expect(ids(vm)).toBe("first mine last");
});

test("whoever sends a comment sees what others have written before it", async () => {
  const vm = show();
  const loading = vm.loadComments();
  answers.shift()!([]);
  await loading;
  // The list counts as loaded now, so send starts another load without waiting for it. The next
  // line answers that one, and waitFor bridges the time until it is merged.
  await vm.send({ messageContent: "Yes" });
  answers.shift()!([comment("theirs"), comment("mine")]);
  await vi.waitFor(() => expect(ids(vm)).toBe("theirs mine"));
});

test("of a comment that did not arrive, its author hears, and keeps the words", async () => {
  const vm = show();
  create = async () => {
    throw new Error("No line");
  };
  expect(await vm.send({ messageContent: "Yes" })).toBe(false);
  expect(ids(vm)).toBe("");
});

test("a comment that was deleted does not come back with an older answer", async () => {
  const vm = show();
  const loading = vm.loadComments();
  await vm.send({ messageContent: "Yes" });
  // The load is still open and "mine" is in `sent` since it began, so it would be added again if
  // the deleted ids weren't filtered out last.
  vm.forgetComment("mine");
  answers.shift()!([comment("first")]);
  await loading;
  expect(ids(vm)).toBe("first");
});
