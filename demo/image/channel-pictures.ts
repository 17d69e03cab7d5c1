/*
 * Stores and serves the pictures of channels and their posts, all in world.pictures under
 * addresses built from the ids. One hook first checks that the person can find the channel, then
 * the routes share show for reading and upload for writing. The hook needs request.user, so the
 * sign-in hook has to be added to the same scope before this function runs.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import sharp from "sharp";
import { articlesOf } from "../content/articles";
import { channelsOf } from "../content/channels";
import { forVisitors } from "../rights";
import type { World } from "../world";
import { readPicture, toSquarePhoto } from "./pictures/picture";

interface OfChannel {
  Params: { channelId: string; articleId: string };
}

const WIDTH = 1536;

/** The icons and wide pictures of channels, and the pictures of posts. */
export function channelPictures(app: FastifyInstance, world: World): void {
  const channels = channelsOf(world);
  const articles = articlesOf(world);
  app.addHook<OfChannel>("preHandler", async ({ params, user, routeOptions }, reply) => {
    // Routes marked for visitors have no user to look up, so they must decide for themselves what
    // they show.
    if (routeOptions.config.isForVisitors) return;
    if (!channels.find(user!, params.channelId)) return reply.code(404).send();
  });

  // With iconWidth the answer is a square photo, without it a wide picture of 1536 pixels that
  // keeps its proportions: 3000 by 2000 becomes 1536 by 1024. The density matters for vector
  // pictures, which would otherwise be drawn coarsely and then stretched.
  const show = (address: string, reply: FastifyReply, iconWidth?: number) => {
    const picture = world.pictures.get(address)?.data;
    if (!picture) return reply.code(404).send();
    void reply.type("image/jpeg");
    if (iconWidth) return toSquarePhoto(picture, iconWidth);
    return sharp(picture, { density: 144 }).autoOrient().resize({ width: WIDTH }).jpeg().toBuffer();
  };
  const upload = async (address: string, request: FastifyRequest, reply: FastifyReply) => {
    const picture = await readPicture(request);
    if (!picture) return reply.code(400).send({ message: "Not a picture" });
    world.pictures.set(address, picture);
    return {};
  };

  const icon = ({ channelId }: OfChannel["Params"]) => `channel/${channelId}/icon`;
  app.get<OfChannel>("/channel/:channelId/icon/avatar", async ({ params }, reply) =>
    show(icon(params), reply, 128),
  );
  app.get<OfChannel>("/channel/:channelId/icon/preview", async ({ params }, reply) =>
    show(icon(params), reply, 640),
  );
  app.post<OfChannel>("/channel/:channelId/icon", async (request, reply) =>
    upload(icon(request.params), request, reply),
  );

  const hero = ({ channelId }: OfChannel["Params"]) => `channel/${channelId}/hero`;
  app.get<OfChannel>("/channel/:channelId/hero/preview", async ({ params }, reply) =>
    show(hero(params), reply),
  );
  app.post<OfChannel>("/channel/:channelId/hero", async (request, reply) =>
    upload(hero(request.params), request, reply),
  );

  const ARTICLE = "/channel/:channelId/article/:articleId";
  const ofArticle = ({ channelId, articleId }: OfChannel["Params"]) =>
    `channel/${channelId}/article/${articleId}`;
  app.get<OfChannel>(`${ARTICLE}/preview`, async ({ params }, reply) =>
    show(ofArticle(params), reply),
  );
  app.get<OfChannel>(`${ARTICLE}/public`, forVisitors, async ({ params }, reply) => {
    // The channel was not checked for this route, so publicEnabled alone opens it. An unknown
    // post, one that isn't public and one without a picture all get the same 404.
    const found = articles.find(params.channelId, params.articleId);
    return found?.article.publicEnabled ? show(ofArticle(params), reply) : reply.code(404).send();
  });
  app.post<OfChannel>(`${ARTICLE}/multipart`, async (request, reply) => {
    // The hook knows only the channel. Without this look-up, pictures could be stored for posts
    // that don't exist.
    const found = articles.find(request.params.channelId, request.params.articleId);
    if (!found) return reply.code(404).send();
    return upload(ofArticle(request.params), request, reply);
  });
}
