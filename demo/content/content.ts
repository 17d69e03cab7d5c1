/*
 * Serves the channels and their posts: it sets up the hooks, then registers the calls for
 * channels, for posts and for comments on the same app. A request first has to pass the sign-in
 * hook, then the hook that looks up the channel named in the path, so the handlers behind them
 * take user and channel as given. Two wrappers hold the common checks: one for calls that change a
 * channel, one for calls on a single post. Both run a small piece of work and then answer the
 * record as it has become. The state itself lives in the stores for channels and articles that
 * belong to the world.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import { omit } from "../../app/base/utils/omit";
import type { Article, ArticleToSave } from "../../app/common/channels/article";
import type { Channel, NewChannel } from "../../app/common/channels/channel";
import { addOnce } from "../../app/common/users/restriction";
import type { ServerDate } from "../../app/ui/date/server-date";
import { badgesOf } from "../badge/badges";
import { setIn } from "../lists";
import { adminsOnly, forVisitors, signedIn } from "../rights";
import type { Service } from "../server";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { type KeptArticle, articlesOf } from "./articles";
import { channelsOf } from "./channels";
import { comments } from "./comments";

const GONE = { message: "Deleted" };

interface OfChannel {
  Params: { channelId: string; articleId: string; userId: string };
}

export const content: Service = (app, world) => {
  const channels = channelsOf(world);
  // The first posts come with their channels.
  articlesOf(world);
  // Handed over as a function, so rights are worked out from the channels as they stand when it is
  // called.
  world.grants.push((user) => channels.rightsOf(user));
  // Has to come before the next hook: Fastify runs hooks in the order they were added, and the
  // next one reads the user.
  app.addHook("preHandler", signedIn);
  app.addHook("preHandler", async ({ params, user }: FastifyRequest, reply) => {
    // Routes without a channel in their path, such as "/channel/latest" or the visitors'
    // "/channel/article/public", pass straight through, so the user isn't needed there.
    const { channelId } = params as { channelId?: string };
    // Whoever still looks at a channel that is gone is not to be signed out for it.
    if (channelId && !channels.find(user!, channelId)) return reply.code(404).send(GONE);
  });
  channelCalls(app, world);
  articleCalls(app, world);
  comments(app, world);
};

function channelCalls(app: FastifyInstance, world: World): void {
  const channels = channelsOf(world);
  const articles = articlesOf(world);

  /** For owners and administrators. Answers the channel as it is then. */
  const change =
    (work: (request: FastifyRequest<OfChannel>, channel: Channel) => unknown) =>
    async (request: FastifyRequest<OfChannel>, reply: FastifyReply) => {
      const { params, user } = request;
      const channel = channels.find(user!, params.channelId)!;
      if (!user!.admin && !channels.isOwner(user!, channel)) return reply.code(403).send();
      // The result is not awaited, so the work has to be done when it returns; otherwise the next
      // line would answer the old state.
      work(request, channel);
      // Looked up afresh, because the work may have replaced the channel or deleted it. After a
      // deletion nothing is found and the answer is an empty object.
      return channels.find(user!, params.channelId) ?? {};
    };

  app.get("/channel/user", async ({ user }) => channels.of(user!));
  app.get("/channel/admin", { preHandler: adminsOnly }, async ({ user }) => channels.allOf(user!));

  app.get("/channel/latest", async ({ user }) => {
    // Gives one pair of channel id and newest event per channel. The pair is wrapped in a second
    // array because flatMap takes one level away, and a channel without published posts gives an
    // empty array and so drops out.
    const latest = channels.of(user!).flatMap(({ id }) => {
      const published = articles.published([id]);
      // Relies on the store listing published posts with the newest first.
      const newest = published[0];
      // flatMap builds a new list, so sorting it leaves the comments under each post in their own
      // order.
      const said = published
        .flatMap((one) => one.comments)
        .sort((a, b) => b.createdAt.localeCompare(a.createdAt))[0];
      // Dates are compared as text. A comment wins only if it is later than the newest post; at
      // the same moment the post is shown.
      const isComment = said && newest && said.createdAt > newest.article.publishedAt!;
      if (!newest) return [];
      return [[id, isComment ? { comment: said } : { article: newest.article }]];
    });
    return { latest: Object.fromEntries(latest) };
  });

  app.post<{ Body: NewChannel }>("/channel", async ({ body, user }, reply) => {
    if (!user!.admin && !user!.superior) return reply.code(403).send();
    // Puts the creator among the owners before the channel is made. A superior who is no
    // administrator could otherwise not change the channel afterwards.
    addOnce(body.ownerRestriction.userIds, user!.id);
    return channels.add(user!.tenantKey, body);
  });

  app.put<{ Body: { channelOrders: { channelId: string; position: number }[] } }>(
    "/channel/order",
    { preHandler: adminsOnly },
    async ({ body, user }) => {
      for (const { channelId, position } of body.channelOrders) {
        // A channel this user can't find is passed over, and the rest of the order still takes
        // effect.
        if (channels.find(user!, channelId)) channels.change(channelId, { position });
      }
      return {};
    },
  );

  // JSON can't carry undefined, so a parent or picture that was taken away is simply absent from
  // the body. The three fields are therefore set to undefined first and the body is spread over
  // them: a body without parentId clears the parent, one with it sets the new one.
  app.put<OfChannel>(
    "/channel/:channelId",
    change(({ body }, { id }) =>
      channels.change(id, {
        parentId: undefined,
        imageIconUpdatedAt: undefined,
        imageHeroUpdatedAt: undefined,
        ...(body as Channel),
      }),
    ),
  );
  app.delete<OfChannel>(
    "/channel/:channelId",
    change((_, { id }) => channels.delete(id)),
  );
  // Not wrapped in the owners' check, since a favorite concerns just the user who marks it.
  app.put<OfChannel & { Body: { favorite: boolean } }>(
    "/channel/:channelId/favorite",
    async ({ params, body, user }) => {
      channels.markAsFavorite(user!, params.channelId, body.favorite);
      return channels.find(user!, params.channelId);
    },
  );

  // Registers adding and removing for both roles, four routes in all. The constant types let
  // TypeScript see that the built name is "ownerRestriction" or "authorRestriction".
  for (const role of ["owner", "author"] as const) {
    const rights = `${role}Restriction` as const;
    app.put<OfChannel>(
      `/channel/:channelId/${role}`,
      change(({ body }, channel) => {
        addOnce(channel[rights].userIds, (body as { userId: string }).userId);
        channels.change(channel.id, { [rights]: channel[rights] });
      }),
    );
    app.delete<OfChannel>(
      `/channel/:channelId/${role}/:userId`,
      change(({ params }, channel) => {
        // Builds a new list, so an id that isn't in it changes nothing. User groups and whatever
        // else the restriction holds are carried over by the spread.
        const userIds = channel[rights].userIds.filter((id) => id !== params.userId);
        channels.change(channel.id, { [rights]: { ...channel[rights], userIds } });
      }),
    );
  }
}

function articleCalls(app: FastifyInstance, world: World): void {
  const channels = channelsOf(world);
  const articles = articlesOf(world);

  // Editors may write, and everybody may where the channel is open to all. The channel must be one
  // the user can find, or reading its setting would throw.
  const mayWrite = (user: DemoUser, channelId: string) =>
    channels.mayEdit(user, channelId) ||
    channels.find(user, channelId)!.articleCreateForEveryoneEnabled;

  // Cuts one page out of a list, beginning after the post the reader saw last. With that post at
  // index 4 and a size of 5, the page is indexes 5 to 9. No id, or one no longer in the list,
  // gives -1 + 1 = 0 and so the first page.
  const page = (request: FastifyRequest, all: KeptArticle[], size: number, fromId?: string) => {
    const start = all.findIndex(({ article }) => article.id === fromId) + 1;
    return all.slice(start, start + size).map((one) => articles.recordFor(request.user!, one));
  };

  app.get<OfChannel & { Querystring: { fetchSize: string; fromArticleId?: string } }>(
    "/channel/:channelId/article/published",
    async (request) => {
      const { params, query, user } = request;
      const isStatic = channels.find(user!, params.channelId)!.staticContentEnabled;
      // Static channels follow the positions set by hand. In others pinned posts come first, and
      // as the sort is stable, posts that are equally pinned keep the order in which the store
      // listed them.
      const published = articles
        .published([params.channelId])
        .sort(({ article: a }, { article: b }) =>
          isStatic ? a.position! - b.position! : Number(b.pinEnabled) - Number(a.pinEnabled),
        );
      // Query values arrive as text, so the size has to become a number before it is added to the
      // start.
      return page(request, published, Number(query.fetchSize), query.fromArticleId);
    },
  );

  app.get("/channel/article/public", forVisitors, async ({ tenantKey }) =>
    articles.publicOf(tenantKey),
  );

  // Authors see their own drafts. Editors see those of others too, except where the author has
  // kept a draft to themselves.
  app.get<OfChannel>("/channel/:channelId/article/draft", async ({ params, user }) => {
    const isEditor = channels.mayEdit(user!, params.channelId);
    return articles
      .drafts(params.channelId)
      .filter(({ article }) => {
        const isForOthers = isEditor && !article.options?.onlyCreatorSeesDraft;
        return isForOthers || article.authorUserId === user!.id;
      })
      .map((one) => articles.recordFor(user!, one));
  });

  app.put<{
    Body: {
      channelIds: string[];
      fetchSize: number;
      fromArticleId?: string;
      accentuateEnabled: boolean;
    };
  }>("/channel/article/search", async (request) => {
    const { channelIds, fetchSize, fromArticleId, accentuateEnabled } = request.body;
    // The channel ids come from the body, which the hook doesn't look at, so they are narrowed
    // here to channels the user can read.
    const readable = channels.of(request.user!).map(({ id }) => id);
    const found = articles
      .published(channelIds.filter((id) => readable.includes(id)))
      .filter(({ article }) => !accentuateEnabled || article.accentuateEnabled);
    // Paging comes after the filter, so a page is filled with matching posts and the last id seen
    // is looked up among them.
    return page(request, found, fetchSize, fromArticleId);
  });

  app.put<{ Body: { articleIds: string[] } }>(
    "/channel/article/info/search",
    async ({ body, user }) => {
      const readable = channels.of(user!).map(({ id }) => id);
      // Ids of posts in channels the user can't read are left out of the answer without an error.
      return articles
        .named(body.articleIds)
        .filter(({ channelId }) => readable.includes(channelId))
        .map(({ id, channelId, languages, showAuthorEnabled }) => {
          return { articleId: id, channelId, languages, showAuthorEnabled };
        });
    },
  );

  app.put<
    OfChannel & { Body: { channelArticleOrders: { articleId: string; position: number }[] } }
  >("/channel/:channelId/article/order", async ({ params, body, user }, reply) => {
    if (!channels.mayEdit(user!, params.channelId)) return reply.code(403).send();
    for (const { articleId, position } of body.channelArticleOrders) {
      // Looked up within the channel of the path, so a post of another channel is not moved by an
      // id in the body.
      const found = articles.find(params.channelId, articleId);
      if (found) articles.change(found, { position });
    }
    return {};
  });

  app.post<OfChannel & { Body: ArticleToSave }>(
    "/channel/:channelId/article",
    async ({ params, body, user }, reply) => {
      if (!mayWrite(user!, params.channelId)) return reply.code(403).send();
      return articles.recordFor(user!, articles.create(user!, params.channelId, body));
    },
  );

  /** What readers may do too, and what only those who look after the post may. */
  const changes: Record<string, (found: KeptArticle, body: never, userId: string) => void> = {
    read: ({ article }, _, userId) => {
      // Reading again adds no second entry, so the number of readers stays right.
      if (article.userReadDetails.some((one) => one.userId === userId)) return;
      article.userReadDetails.push({ userId });
    },
    notice: ({ subscribers }, { enabled }: Switch, userId) => {
      setIn(subscribers, userId, enabled);
    },
    reaction: (found, { enabled }: Switch, userId) => {
      const { article } = found;
      like(article, userId, enabled);
      // The like is already stored or removed here; only a new one is told to the post's author.
      if (!enabled) return;
      const news = { ...newsOf(found), type: "articleReactionNew", id: article.id } as const;
      badgesOf(world).raise(news, userId, [article.authorUserId]);
    },
  };
  // Kept apart from the changes above because the names in this record decide, when the routes are
  // registered, which of them ask for an editor.
  const ownChanges: typeof changes = {
    publish: (found, { enabled }: Switch, userId) =>
      enabled ? articles.publish(found, userId) : articles.withdraw(found),
    pin: (found, { enabled }: Switch) => articles.change(found, { pinEnabled: enabled }),
    important: (found, { enabled }: Switch) =>
      articles.change(found, { importantEnabled: enabled }),
    public: (found, { enabled }: Switch) => articles.change(found, { publicEnabled: enabled }),
    accentuate: (found, { enabled, accentuateScheduledEnd }: Switch) =>
      articles.change(found, { accentuateEnabled: enabled, accentuateScheduledEnd }),
  };

  // Wraps the work on one post. A draft is answered as gone to those who are neither its author
  // nor an editor, so its existence isn't given away; a post that can be seen but not changed
  // gives 403. What the work returns becomes the answer, and if that is undefined or null, the
  // post's record for this user is sent. With isOwn the work is for the author and editors only.
  const withArticle =
    (work: (found: KeptArticle, request: FastifyRequest<OfChannel>) => unknown, isOwn = false) =>
    async (request: FastifyRequest<OfChannel>, reply: FastifyReply) => {
      const { params, user } = request;
      const found = articles.find(params.channelId, params.articleId);
      const isEditor =
        found?.article.authorUserId === user!.id || channels.mayEdit(user!, params.channelId);
      if (!found || (!found.article.published && !isEditor)) return reply.code(404).send(GONE);
      if (isOwn && !isEditor) return reply.code(403).send();
      return (await work(found, request)) ?? articles.recordFor(user!, found);
    };

  const ARTICLE = "/channel/:channelId/article/:articleId";
  app.get<OfChannel>(
    ARTICLE,
    withArticle(() => undefined),
  );
  // Without the empty object, a deletion that returns nothing would be answered with the record of
  // the deleted post.
  app.delete<OfChannel>(
    ARTICLE,
    withArticle((found) => articles.delete(found) ?? {}, true),
  );
  app.put<OfChannel>(
    ARTICLE,
    withArticle((found, { body }) => {
      // The two flags say what happened to the picture and are no part of the post, so they are
      // split off before the rest is written.
      const { imageUpdated, imageDeleted, ...record } = body as ArticleToSave;
      const { lastModifiedImage: before } = found.article;
      // Becomes the picture's time when a new one has come. If both flags are set, the new picture
      // wins; if neither is, the earlier time stays.
      const time = new Date().toISOString();
      articles.change(found, {
        // A date that somebody has taken away is missing.
        publishedScheduledStart: undefined,
        publishedScheduledEnd: undefined,
        accentuateScheduledEnd: undefined,
        ...omit(record, ...NOT_WRITTEN),
        lastModifiedImage: imageUpdated ? time : imageDeleted ? undefined : before,
      });
    }, true),
  );
  // Registers one PUT route for each name in the two records, such as ".../pin". The last argument
  // is true just for names from the second record.
  for (const [name, work] of [...Object.entries(changes), ...Object.entries(ownChanges)]) {
    app.put<OfChannel>(
      `${ARTICLE}/${name}`,
      withArticle(
        (found, { body, user }) => work(found, body as never, user!.id),
        name in ownChanges,
      ),
    );
  }
  // The demo knows no languages: what is not there in one says which one it would be.
  app.put<OfChannel>(
    `${ARTICLE}/translation`,
    withArticle((found, { body, user }) => {
      const { language, isoCode639_1: into } = body as { language: string; isoCode639_1: string };
      const { languages } = found.article;
      const { heading, ...texts } = languages[language] ?? {};
      // A text that exists in the wanted language is kept. Otherwise, from "en" with the heading
      // "Hello" into "de", the heading becomes "[de] Hello" and the other texts are taken over as
      // they are.
      const translated = languages[into] ?? { ...texts, heading: `[${into}] ${heading ?? ""}` };
      // The translation is laid over the answer alone; the kept post does not change.
      return {
        ...articles.recordFor(user!, found),
        languages: { ...languages, [into]: translated },
      };
    }),
  );
  // Answers an empty object whatever is sent, without looking for the post; the channel is still
  // checked by the hook.
  app.put<OfChannel>(`${ARTICLE}/translation/evaluate`, async () => ({}));
  app.post<OfChannel>(
    `${ARTICLE}/copy`,
    withArticle(({ article }, { body, user }) => {
      const { targetChannelIds, publish } = body as {
        targetChannelIds: string[];
        publish: boolean;
      };
      // Channels that are gone or closed to this user are dropped, and the copy goes to the rest.
      // The lookup stands first because mayWrite needs a channel that can be found.
      const targets = targetChannelIds.filter(
        (channelId) => channels.find(user!, channelId) && mayWrite(user!, channelId),
      );
      return targets.map((channelId) => {
        // What the other channel has done with it stays there.
        const copy = articles.create(user!, channelId, {
          ...structuredClone(article),
          scheduledEnabled: false,
          publishedScheduledStart: undefined,
          publishedScheduledEnd: undefined,
          accentuateEnabled: false,
          accentuateScheduledEnd: undefined,
          pinEnabled: false,
          publicEnabled: false,
        });
        // Pictures are kept under channel and post id, so the copy needs an entry of its own; both
        // entries then hold the same picture.
        const picture = world.pictures.get(`channel/${article.channelId}/article/${article.id}`);
        if (picture) {
          world.pictures.set(`channel/${channelId}/article/${copy.article.id}`, picture);
          copy.article.lastModifiedImage = copy.article.createdAt;
        }
        // Comes after the picture is in place; a copy that isn't published here remains as it was
        // created.
        if (publish) articles.publish(copy, user!.id);
        return articles.recordFor(user!, copy);
      });
    }),
  );
}

/** Where something has happened, for the badges. */
export function newsOf({ article }: KeptArticle) {
  // Callers add the type and the id of what is new. For a comment the id is the comment's, while
  // parentId still names the post.
  return { topType: "channel", topId: article.channelId, parentId: article.id } as const;
}

/** What has its own calls, or belongs to the readers: they go on while somebody writes. */
const NOT_WRITTEN = [
  "published",
  "publishedAt",
  "position",
  "pinEnabled",
  "publicEnabled",
  "userReadDetails",
  "userReactionTypesDetails",
] as const;

/**
 * The body of the calls that turn something on or off. The end date is read only when a post is
 * accentuated.
 */
interface Switch {
  enabled: boolean;
  accentuateScheduledEnd?: ServerDate;
}

/**
 * Sets or takes back one user's like on a post or a comment. The user's earlier entry is removed
 * first, so liking twice leaves one entry and taking back a like that never was does no harm.
 * comments.ts imports this function while this module imports comments.ts; that works because it
 * is called during requests, after both have loaded.
 */
export function like(
  record: Pick<Article, "userReactionTypesDetails">,
  userId: string,
  enabled: boolean,
): void {
  const others = (record.userReactionTypesDetails.LIKE ?? []).filter(
    (one) => one.userId !== userId,
  );
  record.userReactionTypesDetails = { LIKE: enabled ? [...others, { userId }] : others };
}
