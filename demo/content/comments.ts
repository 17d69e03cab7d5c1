/*
 * Registers the calls under a post for reading, writing, changing, deleting, translating and
 * liking its comments. The handlers go through the shared lookup, which finds the post and, where
 * an id is given, the comment, and answer 404 when it yields nothing. They work directly on the
 * records kept by the articles of this world, so a change is there for the next request. New
 * comments and likes are also raised as badges. Who may do what differs by call: changing is for
 * the comment's author, deleting also for owners and administrators.
 */
import type { FastifyInstance } from "fastify";
import { badgesOf } from "../badge/badges";
import { languageScoreOf } from "../language-score";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { articlesOf, withOwnReactions } from "./articles";
import { channelsOf } from "./channels";
import { like, newsOf } from "./content";

interface OfComment {
  Params: { channelId: string; articleId: string; commentId: string };
}

interface Written {
  Body: { text: string; documentEmbeddedGalleryIds: string[] };
}

const COMMENTS = "/channel/:channelId/article/:articleId/comment";

export function comments(app: FastifyInstance, world: World): void {
  const articles = articlesOf(world);
  const channels = channelsOf(world);
  // Treats a post that is still a draft as not found, unless the user wrote it or may edit the
  // channel. On routes without a comment id, commentId is undefined and the handlers take just the
  // post.
  const find = ({ channelId, articleId, commentId }: OfComment["Params"], user: DemoUser) => {
    const found = articles.find(channelId, articleId);
    const isOwn = found?.article.authorUserId === user.id;
    const isThere = found?.article.published || isOwn || channels.mayEdit(user, channelId);
    const kept = isThere ? found : undefined;
    return { kept, comment: kept?.comments.find((one) => one.commentId === commentId) };
  };

  app.get<OfComment>(COMMENTS, async ({ params, user }, reply) => {
    const { kept } = find(params, user!);
    if (!kept) return reply.code(404).send();
    return kept.comments.map((comment) => withOwnReactions(user!, comment));
  });

  app.post<OfComment & Written>(COMMENTS, async ({ params, body, user }, reply) => {
    const { kept } = find(params, user!);
    // Comments may be switched off while somebody writes one: nobody is to be signed out for it.
    if (!kept?.article.commentAllowed) return reply.code(kept ? 409 : 404).send();
    const { text, documentEmbeddedGalleryIds } = body;
    const comment = articles.comment(user!, kept, text, documentEmbeddedGalleryIds);
    const news = { ...newsOf(kept), type: "articleCommentNew", id: comment.commentId } as const;
    // The subscribers are a Set, so they are spread into a list; the writer's id goes along as the
    // one who caused the news.
    badgesOf(world).raise(news, user!.id, [...kept.subscribers]);
    return comment;
  });

  app.put<OfComment & Written>(`${COMMENTS}/:commentId`, async ({ params, body, user }, reply) => {
    const { comment } = find(params, user!);
    if (!comment) return reply.code(404).send();
    // Stricter than deleting: not even an administrator may put words into somebody else's
    // comment.
    if (comment.authorUserId !== user!.id) return reply.code(403).send();
    const { text, documentEmbeddedGalleryIds } = body;
    const lastModified = new Date().toISOString();
    const languageScore = languageScoreOf(text);
    // Written into the kept object itself, so the id, author and reactions stay as they were. The
    // language score is worked out again because it depends on the text.
    Object.assign(comment, { text, languageScore, documentEmbeddedGalleryIds, lastModified });
    return withOwnReactions(user!, comment);
  });

  app.delete<OfComment>(`${COMMENTS}/:commentId/user/:userId`, async ({ params, user }, reply) => {
    const { kept, comment } = find(params, user!);
    if (!kept || !comment) return reply.code(404).send();
    // The hook in content.ts has already answered 404 for a channel the user can't find, which is
    // why the result is taken as present.
    const channel = channels.find(user!, params.channelId)!;
    const mayDelete = user!.admin || channels.isOwner(user!, channel);
    if (comment.authorUserId !== user!.id && !mayDelete) return reply.code(403).send();
    kept.comments.splice(kept.comments.indexOf(comment), 1);
    return {};
  });

  // As with posts, the text says into which language it would be put.
  app.put<OfComment & { Body: { isoCode639_1: string } }>(
    `${COMMENTS}/:commentId/translation`,
    async ({ params, body, user }, reply) => {
      const { comment } = find(params, user!);
      if (!comment) return reply.code(404).send();
      // Goes into the answer and is not stored. With "de" and the text "<p>Hi</p>" it becomes
      // "<p>[de]</p><p>Hi</p>".
      const text = `<p>[${body.isoCode639_1}]</p>${comment.text}`;
      return { ...withOwnReactions(user!, comment), text };
    },
  );

  app.put<OfComment & { Body: { enabled: boolean } }>(
    `${COMMENTS}/:commentId/reaction`,
    async ({ params, body, user }, reply) => {
      const { kept, comment } = find(params, user!);
      if (!kept || !comment) return reply.code(404).send();
      like(comment, user!.id, body.enabled);
      // Taking a like back raises no news.
      if (body.enabled) {
        const id = comment.commentId;
        const news = { ...newsOf(kept), type: "articleCommentReactionNew", id } as const;
        badgesOf(world).raise(news, user!.id, [comment.authorUserId]);
      }
      return withOwnReactions(user!, comment);
    },
  );
}
