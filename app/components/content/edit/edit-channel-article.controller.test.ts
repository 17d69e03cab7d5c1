/*
 * Runs the dialog for writing a post through saving, publishing, merging and closing, with the
 * services around it mocked. The mocked back end answers a creation or an update with a record
 * made from what was sent, while loading returns a copy of known, so a test plays a second author
 * by changing that variable. A test mostly puts text into the editor with type, calls a method of
 * the controller and then checks what reached the mocks. All services are provided anew before
 * each test, and have to be there before a controller is created.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import type { Article, ArticleToSave } from "@/common/channels/article";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { ContentDataService } from "@/common/channels/content-data.service";
import { NewestChannelEntriesService } from "@/common/channels/newest-channel-entries.service";
import * as pictures from "@/common/files/pick-picture";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject, provide } from "@/registry";
import { toDate } from "@/ui/date/server-date";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EditChannelArticleController } from "./edit-channel-article.controller";

/**
 * The changes are spread last, so they win over the defaults, the id included.
 */
const record = (changes: ArticleToSave) =>
  ({ id: "a1", channelId: "c1", channelNames: {}, userReactionTypes: [], ...changes }) as Article;

const create = vi.fn(async (_channelId: string, article: ArticleToSave) => record(article));
const update = vi.fn(async (_channelId: string, _id: string, article: ArticleToSave) =>
  record(article),
);
/**
 * Each call hands out a fresh copy, so nothing done to the answer alters known. The variable is
 * read at the time of the call, which lets a test set it late.
 */
const load = vi.fn(async (): Promise<Article> => structuredClone(known));
const publish = vi.fn(async (): Promise<Article> => record({ published: true }));
const order = vi.fn(async () => ({}));
const ask = vi.fn();
const alert = vi.fn();
const closed = vi.fn();
let wrapper: ChannelWrapper;
/**
 * Unpublishing takes a post out of this list, and the list of published posts is answered from it.
 */
let published: Article[];
/** As the back end has it. */
let known: Article;

beforeEach(() => {
  // Forgets the recorded calls but keeps the implementations given to vi.fn above, so the back end
  // still answers.
  vi.clearAllMocks();
  // Yes is the usual answer; a test that needs a no queues it for one call.
  ask.mockResolvedValue(true);
  published = [];
  const colors = { channelColor: "#ffffff", channelColorBackground: "#ffffff" };
  const channel = { id: "c1", articleNotificationTypes: ["PUSH"], articleCommentAllowed: true };
  wrapper = { channel, channelType: "news_channel", ...colors } as unknown as ChannelWrapper;
  const user = { signInNumber: 1, signedIn: () => true, getUserId: () => "me" };
  provide(UserService, user);
  provide(UserCacheService, { getUser: () => Promise.reject(new Error("offline")) });
  provide(ChannelCacheService, { getChannelWrapper: () => wrapper });
  provide(NewestChannelEntriesService, { loadLatestEntriesForChannels: async () => undefined });
  provide(VlPopupService, { confirm: ask, alert });
  const tell = () => undefined;
  const error = async () => undefined;
  provide(NotificationFactory, {
    showWithSpinner: tell,
    success: tell,
    hide: tell,
    error,
    unexpectedError: error,
    // Calls the question at once and hands back its answer, with no notification to take away
    // first.
    interruptedBy: (question) => question(),
  });
  provide(ContentDataService, {
    createArticle: create,
    updateArticle: update,
    loadArticle: load,
    publishArticle: publish,
    unpublishArticle: async (_channelId, id) => {
      published = published.filter((one) => one.id !== id);
      return record({ id, published: false });
    },
    reorderArticles: order,
    loadChannelArticlesInStatePublished: async () => structuredClone(published),
  });
});

/** As the view does it, with what is typed last still in the editor. */
function type(vm: EditChannelArticleController, heading: string, text: string): void {
  const { language } = vm.draft;
  // Nothing reaches the draft until the controller calls takeTexts, as saving, cancelling and
  // asking for changes do. The function stays in place, so later calls write the same text again,
  // into the language that was current when type was called.
  vm.takeTexts = () =>
    vm.draft.write(language, {
      optionalTitle: heading,
      content: `<p>${text}</p>`,
      embeddedGalleryIds: [],
    });
}

test("a post goes out with all that was typed, and without the languages that stayed empty", async () => {
  inject(VlLanguageService).getLanguage = () => "de";
  const vm = new EditChannelArticleController({ channelWrapper: wrapper }, closed);
  // This language gets no text, so it has to be missing from what is sent.
  vm.draft.addLanguage("en");
  // The heading is typed as plain text but stored escaped, unlike the content, which is HTML
  // already.
  type(vm, "Q&A <b>", "Eins");

  // A no to the question ends the save before anything is created. The second attempt gets the
  // usual yes.
  ask.mockResolvedValueOnce(false);
  await vm.save(true);
  expect(create).not.toHaveBeenCalled();

  await vm.save(true);
  expect(create).toHaveBeenCalledExactlyOnceWith("c1", expect.anything());
  const [, sent] = create.mock.calls[0]!;
  expect(sent.languages).toEqual({
    de: { heading: "Q&amp;A &lt;b&gt;", contentText: "<p>Eins</p>" },
  });
  // The same list that the channel has in beforeEach: a new post takes it over.
  expect(sent.notificationTypes).toEqual(["PUSH"]);
  expect(publish).toHaveBeenCalledExactlyOnceWith("c1", "a1");
  expect(closed).toHaveBeenCalledExactlyOnceWith("saved");
});

test("a post that was saved and not published is no second one at the next attempt", async () => {
  const vm = new EditChannelArticleController({ channelWrapper: wrapper }, closed);
  type(vm, "Plan", "Eins");
  // Creating works and publishing fails once, so the post exists but the dialog stays open.
  publish.mockRejectedValueOnce(new Error("500"));
  await vm.save(true);
  // From here on the back end has the post as it was created; the next save loads it to merge
  // with.
  known = await create.mock.results[0]!.value;
  expect(closed).not.toHaveBeenCalled();
  // The kept changes were named post/c1/new until the post got its id.
  expect(vm.kept.name).toBe("post/c1/a1");
  // Its author has meant to publish it.
  ask.mockResolvedValueOnce(false);
  // All texts are saved, yet the failed publication makes cancel ask, and the no keeps the dialog
  // open.
  await vm.cancel();
  expect(closed).not.toHaveBeenCalled();

  type(vm, "Plan", "Zwei");
  await vm.save(true);
  // One creation, one update and two attempts to publish: the second save goes on with the post
  // that exists.
  expect([create, update, publish].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 2]);
  expect(update.mock.calls[0]![2].languages).toMatchObject({
    en: { contentText: "<p>Zwei</p>" },
  });
  expect(closed).toHaveBeenCalledExactlyOnceWith("saved");
});

test("nothing is sent of what nobody has changed; a picture alone is a change", async () => {
  const languages = { en: { heading: "Plan", contentText: "<p>Eins</p>" } };
  const article = record({ languages, published: true, notificationTypes: [] });
  const articleWrapper = inject(ArticleCacheService).take(article);
  const vm = new EditChannelArticleController({ channelWrapper: wrapper, articleWrapper }, closed);
  expect(vm.hasUnsavedChanges()).toBe(false);
  // With a stored post and an unchanged draft, the save counts as done without a request.
  await vm.save();
  expect(update).not.toHaveBeenCalled();

  // No picker can open here, so the choice is made up. It touches only the picture and none of the
  // texts.
  vi.spyOn(pictures, "pickPicture").mockResolvedValue(new Blob(["picture"]));
  await vm.draft.picture.choose();
  expect(vm.hasUnsavedChanges()).toBe(true);
});

test("two people can change one post, and nobody replaces the words of the other unasked", async () => {
  const texts = (heading: string, contentText: string) => ({ en: { heading, contentText } });
  const languages = texts("Plan", "<p>Eins</p>");
  known = record({ languages, published: true, notificationTypes: [], countComments: 1 });
  const articleWrapper = inject(ArticleCacheService).take(structuredClone(known));
  const vm = new EditChannelArticleController({ channelWrapper: wrapper, articleWrapper }, closed);
  // Somebody else changes the text and pins the post after it was opened here. Only the heading is
  // changed here, as Eins is the text that was opened. No field has changed on both sides, so they
  // merge without a question.
  known = { ...known, languages: texts("Plan", "<p>Zwei</p>"), pinEnabled: true };
  type(vm, "New plan", "Eins");
  await vm.save();
  expect(ask).not.toHaveBeenCalled();
  expect(update.mock.lastCall![2]).toMatchObject({
    languages: texts("New plan", "<p>Zwei</p>"),
    pinEnabled: true,
  });

  // Now both sides have changed the text since the last save: Zwei became Vier there and Drei
  // here. That needs a question, and a no must send nothing and keep what was typed.
  known = { ...known, languages: texts("New plan", "<p>Vier</p>") };
  type(vm, "New plan", "Drei");
  ask.mockResolvedValueOnce(false);
  await vm.save();
  expect(update).toHaveBeenCalledOnce();
  expect(vm.hasUnsavedChanges()).toBe(true);
  // This time the answer is yes, so Drei replaces Vier.
  await vm.save();
  expect(update.mock.lastCall![2].languages).toEqual(texts("New plan", "<p>Drei</p>"));
});

test("a scheduled post stands out for three days; without a day it publishes itself no more", () => {
  const start = { year: 2027, month: 0, day: 10, hour: 8, minute: 0 };
  const article = record({ languages: {}, publishedScheduledStart: start, scheduledEnabled: true });
  const articleWrapper = inject(ArticleCacheService).take(article);
  const { draft } = new EditChannelArticleController(
    { channelWrapper: wrapper, articleWrapper },
    closed,
  );
  draft.highlight(true, false);
  // Months count from 0, so this is January. Three days after the 10th is the 13th, and the end is
  // at 18:00 although the start is at 8:00.
  expect(draft.highlightEnd).toEqual({ year: 2027, month: 0, day: 13, hour: 18, minute: 0 });
  // Without a start, the flag is off in what is sent although the stored post had it on; the
  // highlight stays. A new start brings the flag back.
  draft.start = undefined;
  expect(draft.toSave()).toMatchObject({ scheduledEnabled: false, accentuateEnabled: true });
  draft.start = start;
  expect(draft.toSave().scheduledEnabled).toBe(true);
});

test("authors in two time zones mean the same hours, and who changes one makes all of them his own", async () => {
  const at = (day: number) => ({ year: 2027, month: 0, day, hour: 8, minute: 0 });
  known = record({
    languages: { en: { heading: "Plan" } },
    publishTimezone: "Asia/Tokyo",
    scheduledEnabled: true,
    publishedScheduledStart: at(10),
    publishedScheduledEnd: at(12),
  });
  const articleWrapper = inject(ArticleCacheService).take(structuredClone(known));
  const vm = new EditChannelArticleController({ channelWrapper: wrapper, articleWrapper }, closed);
  // Tokyo is nine hours ahead of UTC, so 8:00 on the 10th is 23:00 UTC on the 9th, wherever the
  // test runs.
  expect(toDate(vm.draft.start!).toISOString()).toBe("2027-01-09T23:00:00.000Z");

  // Only the heading changes, so the hours go back as they came, in the zone of their first
  // author.
  type(vm, "New plan", "Eins");
  await vm.save();
  const sent = () => update.mock.lastCall![2];
  expect(sent()).toMatchObject({
    publishTimezone: "Asia/Tokyo",
    publishedScheduledStart: at(10),
    publishedScheduledEnd: at(12),
  });

  // A changed start moves the post to the zone of this machine. The end was not touched and has to
  // be converted with it: 8:00 on the 12th in Tokyo remains 23:00 UTC on the 11th.
  vm.draft.start = at(11);
  await vm.save();
  expect(sent().publishTimezone).toBe(Intl.DateTimeFormat().resolvedOptions().timeZone);
  expect(sent().publishedScheduledStart).toEqual(at(11));
  expect(toDate(sent().publishedScheduledEnd!).toISOString()).toBe("2027-01-11T23:00:00.000Z");
});

test("a post that would end before anybody could read it does not go out", async () => {
  const vm = new EditChannelArticleController({ channelWrapper: wrapper }, closed);
  type(vm, "Plan", "Eins");
  vm.draft.article.publishedScheduledEnd = { year: 2020, month: 0, day: 10, hour: 8, minute: 0 };
  await vm.save(true);
  // The save stops before the question and before the creation; the author gets an alert instead.
  expect([ask, create].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
  expect(alert).toHaveBeenCalledOnce();
});

test("a new file stays with a post that had none, but not with a language that is gone", () => {
  const article = record({ languages: { en: { heading: "Plan" }, de: { heading: "Plan" } } });
  const articleWrapper = inject(ArticleCacheService).take(article);
  const { draft } = new EditChannelArticleController(
    { channelWrapper: wrapper, articleWrapper },
    closed,
  );
  draft.removeLanguage("de");
  // An upload can arrive after its language was removed. Its id must not bring that language back.
  for (const language of ["en", "de"]) draft.attach(language, "d1");
  expect(draft.toSave().languagesDocumentGalleryIds).toEqual({ en: ["d1"] });
});

test("a new post with a day goes out on that day, whichever button its author takes", async () => {
  const vm = new EditChannelArticleController({ channelWrapper: wrapper }, closed);
  type(vm, "Plan", "Eins");
  vm.draft.start = { year: 2027, month: 0, day: 10, hour: 8, minute: 0 };
  // Without an articleWrapper this publishes even though a start is set. The dialog was not opened
  // as a simple post, so it asks once.
  await vm.saveSimplePost();
  expect(ask).toHaveBeenCalledOnce();
  expect(publish).toHaveBeenCalledOnce();
});

test("an information channel closes the gap that a withdrawn post leaves", async () => {
  wrapper.channelType = "static_content";
  // The positions run from 1 to 3, and the post in the middle is the one that is withdrawn.
  published = ["a1", "a2", "a3"].map((id, index) =>
    record({ id, published: true, languages: {}, position: index + 1 }),
  );
  const articleWrapper = inject(ArticleCacheService).take(structuredClone(published[1]!));
  const vm = new EditChannelArticleController({ channelWrapper: wrapper, articleWrapper }, closed);
  await vm.unpublish();
  // The new order may be sent after unpublish has resolved, so the check is repeated until it
  // holds. The post a1 keeps its position and a3 moves from 3 to 2.
  await vi.waitFor(() =>
    expect(order).toHaveBeenCalledExactlyOnceWith("c1", [
      { articleId: "a1", position: 1 },
      { articleId: "a3", position: 2 },
    ]),
  );
});
