import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Article, ArticleComment, ArticleToSave } from "../../app/common/channels/article";
import { instantOf } from "../../app/common/recurrence/zone-clock";
import type { ServerDate } from "../../app/ui/date/server-date";
import { badgesOf } from "../badge/badges";
import { documentsOf } from "../document/documents";
import { languageScoreOf } from "../language-score";
import { ofWorld } from "../of-world";
import { Random } from "../random";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { channelsOf } from "./channels";
import { readFirstChannels } from "./first-channels";
import { type FirstPost, readPosts } from "./read-posts";

const HOUR = 3_600_000;

export interface KeptArticle {
  article: Article;
  comments: ArticleComment[];
  /** Who hears of new comments. */
  subscribers: Set<string>;
}

export const articlesOf = ofWorld((world) => new Articles(world));

/** The posts of all channels, with what people have said to them. */
class Articles {
  private readonly all: KeptArticle[] = [];
  private count = 0;

  constructor(private readonly world: World) {
    const colleagues = world.usersOf("corvane");
    const channels = channelsOf(world);
    const ids = new Map<string, string>();
    for (const first of readFirstChannels(world)) {
      const { posts, icon, hero, parentName = "", ...record } = first;
      const time = new Date().toISOString();
      const { id, names } = channels.add("corvane", {
        ...record,
        parentId: ids.get(parentName),
        imageIconUpdatedAt: icon && time,
        imageHeroUpdatedAt: hero && time,
      });
      ids.set(names.en!, id);
      if (icon) this.draw(`channel/${id}/icon`, icon);
      if (hero) this.draw(`channel/${id}/hero`, hero);
      readPosts(posts).forEach((post, index) => this.addFirst(id, post, index, colleagues));
    }
  }

  /** In the order in which a channel shows them. */
  published(channelIds: readonly string[]): KeptArticle[] {
    this.followClock();
    return this.ofChannels(channelIds, true).sort(({ article: a }, { article: b }) =>
      b.publishedAt!.localeCompare(a.publishedAt!),
    );
  }

  drafts(channelId: string): KeptArticle[] {
    this.followClock();
    return this.ofChannels([channelId], false);
  }

  find(channelId: string, articleId: string): KeptArticle | undefined {
    this.followClock();
    return this.all.find(
      ({ article }) => article.id === articleId && article.channelId === channelId,
    );
  }

  named(articleIds: readonly string[]): Article[] {
    return this.all.flatMap(({ article }) => (articleIds.includes(article.id) ? article : []));
  }

  create(author: DemoUser, channelId: string, wanted: ArticleToSave): KeptArticle {
    const time = new Date().toISOString();
    const { imageUpdated, imageDeleted, ...record } = wanted;
    void imageDeleted;
    const article: Article = {
      languages: {},
      channelNames: {},
      scheduledEnabled: false,
      pinEnabled: false,
      accentuateEnabled: false,
      importantEnabled: false,
      publicEnabled: false,
      notificationTypes: [],
      commentAllowed: true,
      reactionAllowed: true,
      showAuthorEnabled: true,
      simplePost: false,
      manuallySorted: false,
      ...record,
      id: `a${++this.count}`,
      channelId,
      authorUserId: author.id,
      published: false,
      publishedAt: undefined,
      createdAt: time,
      lastModified: time,
      lastModifiedImage: imageUpdated ? time : undefined,
      countComments: 0,
      countUserReads: 0,
      userReadDetails: [],
      notificationActive: false,
      userReactionTypes: [],
      userReactionTypesDetails: {},
    };
    const kept = { article, comments: [], subscribers: new Set([author.id]) };
    this.all.push(kept);
    return kept;
  }

  change({ article }: KeptArticle, changes: Partial<Article>): void {
    Object.assign(article, changes, { lastModified: new Date().toISOString() });
  }

  /** At its time, or now. Whoever may read it hears of it then. */
  publish(kept: KeptArticle, userId: string): void {
    const { publishedScheduledStart: start } = kept.article;
    if (start && !isPast(kept.article, start)) this.change(kept, { scheduledEnabled: true });
    else this.appear([kept], userId);
  }

  withdraw(kept: KeptArticle): void {
    this.change(kept, { published: false, scheduledEnabled: false, publishedAt: undefined });
    badgesOf(this.world).forget(kept.article.id);
  }

  delete(kept: KeptArticle): void {
    this.all.splice(this.all.indexOf(kept), 1);
    badgesOf(this.world).forget(kept.article.id);
  }

  comment({ id }: DemoUser, kept: KeptArticle, text: string, galleryIds: string[]): ArticleComment {
    const time = new Date().toISOString();
    const comment: ArticleComment = {
      commentId: `k${++this.count}`,
      text,
      authorUserId: id,
      createdAt: time,
      lastModified: time,
      documentEmbeddedGalleryIds: galleryIds,
      languageScore: languageScoreOf(text),
      userReactionTypes: [],
      userReactionTypesDetails: {},
    };
    kept.comments.push(comment);
    kept.subscribers.add(id);
    return comment;
  }

  recordFor(user: DemoUser, { article, comments, subscribers }: KeptArticle): Article {
    return {
      ...withOwnReactions(user, article),
      channelNames: channelsOf(this.world).find(user, article.channelId)?.names ?? {},
      countComments: comments.length,
      countUserReads: article.userReadDetails.length,
      notificationActive: subscribers.has(user.id),
    };
  }

  /** What everybody may read, without what colleagues did with it. */
  publicOf(company: string): Article[] {
    const channels = channelsOf(this.world);
    return this.published(channels.idsOf(company))
      .filter(({ article }) => article.publicEnabled)
      .map(({ article }) => ({
        ...article,
        channelNames: channels.namesOf(article.channelId),
        userReactionTypesDetails: {},
        userReadDetails: [],
      }));
  }

  /** Players ask for films without saying of which company they are. */
  isPublicFile(galleryId: string): boolean {
    return this.all.some(({ article }) => {
      const { languagesDocumentGalleryIds: files, languagesDocumentEmbeddedGalleryIds: pictures } =
        article;
      const all = [...Object.values(files ?? {}), ...Object.values(pictures ?? {})];
      const isPublic = article.published && article.publicEnabled;
      return isPublic && all.some((galleryIds) => galleryIds?.includes(galleryId));
    });
  }

  /** Scheduled posts come and go by themselves, and stand out no longer than they are to. */
  followClock(): void {
    this.appear(
      this.all.filter(({ article }) => {
        const { published, scheduledEnabled, publishedScheduledStart: start } = article;
        return !published && scheduledEnabled && isPast(article, start);
      }),
    );
    for (const kept of this.all) {
      const { article } = kept;
      if (article.published && isPast(article, article.publishedScheduledEnd)) this.withdraw(kept);
      if (article.accentuateEnabled && isPast(article, article.accentuateScheduledEnd)) {
        this.change(kept, { accentuateEnabled: false, accentuateScheduledEnd: undefined });
      }
    }
  }

  private appear(posts: KeptArticle[], userId?: string): void {
    for (const kept of posts) {
      const position = this.ofChannels([kept.article.channelId], true).length + 1;
      const publishedAt = new Date().toISOString();
      this.change(kept, { published: true, scheduledEnabled: false, publishedAt, position });
    }
    for (const { article } of posts) {
      const news = { type: "articlePublished", id: article.id } as const;
      const place = { topType: "channel", topId: article.channelId } as const;
      const readers = channelsOf(this.world).readersOf(article.channelId);
      badgesOf(this.world).raise({ ...place, ...news }, userId ?? article.authorUserId, readers);
    }
  }

  private ofChannels(channelIds: readonly string[], published: boolean): KeptArticle[] {
    return this.all.filter(
      ({ article }) => channelIds.includes(article.channelId) && article.published === published,
    );
  }

  private draw(address: string, picture: string): void {
    const file = join(import.meta.dirname, "pictures", `${picture}.svg`);
    this.world.pictures.set(address, { type: "image/svg+xml", data: readFileSync(file) });
  }

  private addFirst(
    channelId: string,
    post: FirstPost,
    index: number,
    colleagues: DemoUser[],
  ): void {
    const { notes, picture, languages } = post;
    const random = new Random(`${channelId}/${index}`);
    const has = (note: string) => notes.includes(note);
    /** "scheduled 5" is in five days. */
    const inDays = (note: string) => {
      const days = notes.find((one) => one.startsWith(`${note} `))?.split(" ")[1];
      return days ? Number(days) : undefined;
    };
    const start = inDays("scheduled");
    const end = inDays("expired");
    const author = this.world.named(post.author);
    const created = Date.now() - post.hoursAgo * HOUR;
    const isPublished = !has("draft") && start === undefined && end === undefined;
    const time = new Date(created).toISOString();
    const kept = this.create(author, channelId, {
      languages,
      imageUpdated: Boolean(picture),
      pinEnabled: has("pinned"),
      accentuateEnabled: has("highlight"),
      accentuateScheduledEnd: has("highlight") ? atSeven(3) : undefined,
      importantEnabled: has("important"),
      publicEnabled: has("public"),
      simplePost: has("simple"),
      options: { onlyCreatorSeesDraft: has("own") },
      scheduledEnabled: start !== undefined,
      publishedScheduledStart: start === undefined ? undefined : atSeven(start),
      publishedScheduledEnd: end === undefined ? undefined : atSeven(-end),
      publishTimezone: zoneHere(),
      position: index + 1,
      notificationTypes: [
        ...(has("push") ? (["PUSH"] as const) : []),
        ...(has("email") ? (["EMAIL"] as const) : []),
      ],
    });
    if (picture) this.draw(`channel/${channelId}/article/${kept.article.id}`, picture);
    const shuffled = colleagues
      .map((one) => [random.next(), one.id] as const)
      .sort(([a], [b]) => a - b)
      .map(([, userId]) => ({ userId }));
    Object.assign(kept.article, {
      published: isPublished,
      publishedAt: isPublished ? time : undefined,
      createdAt: time,
      lastModified: time,
      lastModifiedImage: picture && time,
      userReactionTypesDetails: { LIKE: shuffled.slice(0, post.likes) },
      userReadDetails: isPublished ? shuffled.slice(0, post.likes + random.between(4, 12)) : [],
    });
    post.comments.forEach(({ author: name, text }, place) => {
      const comment = this.comment(this.world.named(name), kept, `<p>${text}</p>`, []);
      const passed = Math.min(Date.now() - created, 8 * HOUR) / (post.comments.length + 1);
      comment.createdAt = new Date(created + (place + 1) * passed).toISOString();
      comment.lastModified = comment.createdAt;
      const likes = shuffled.slice(0, Math.max(0, random.between(-4, 9)));
      comment.userReactionTypesDetails = { LIKE: likes };
    });
    for (const [note, files] of Object.entries(FILES)) {
      if (has(note)) this.attach(author, kept.article, files);
    }
  }

  private attach(author: DemoUser, article: Article, files: Record<string, string>): void {
    const galleryIds = Object.entries(files).map(([filename, file]) => {
      const data = readFileSync(join(import.meta.dirname, "../document/files", file));
      const upload = { filename, data, details: {} };
      const place = `channel/${article.channelId}`;
      return documentsOf(this.world).add(author, place, "article", upload).record.galleryId;
    });
    article.languagesDocumentGalleryIds = { en: galleryIds, de: galleryIds };
  }
}

/** By the notes of the posts that bring them along. */
const FILES: Record<string, Record<string, string>> = {
  "2 files": {
    "Working on icy yards.docx": "working-on-icy-yards.docx",
    "Who grits when.xlsx": "tours-in-december.xlsx",
  },
  film: { "How to strap a mast.mp4": "how-to-strap-a-mast.mp4" },
};

export function withOwnReactions<T extends Article | ArticleComment>(user: DemoUser, record: T): T {
  const { LIKE = [] } = record.userReactionTypesDetails;
  const isLiked = LIKE.some(({ userId }) => userId === user.id);
  return { ...record, userReactionTypes: isLiked ? ["LIKE"] : [] };
}

const zoneHere = () => Intl.DateTimeFormat().resolvedOptions().timeZone;

/** The clocks of its author's zone say so. */
function isPast({ publishTimezone: zone = zoneHere() }: Article, time?: ServerDate): boolean {
  if (!time) return false;
  const { year, month, day, hour, minute } = time;
  return instantOf(Date.UTC(year, month, day, hour, minute), zone) <= Date.now();
}

/** At seven in the morning, so many days from now. */
function atSeven(days: number): ServerDate {
  const date = new Date(Date.now() + days * 24 * HOUR);
  return {
    year: date.getFullYear(),
    month: date.getMonth(),
    day: date.getDate(),
    hour: 7,
    minute: 0,
  };
}
