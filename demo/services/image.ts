/*
 * Serves portraits of people and the icons of companies. Pictures lie in world.pictures under a
 * path, where an upload replaces the one before it; a person without an upload gets a portrait
 * drawn from user.looks, if there are any. The calls that change something check company or rank
 * first and read the body last, so a refused caller gets the answer before the upload is read.
 */
import type { FastifyRequest } from "fastify";
import { readPicture } from "../pictures/picture";
import { drawPortrait } from "../pictures/portrait";
import { signedIn } from "../rights";
import type { Service } from "../server";

interface OfUser {
  Params: { userId: string };
}

export const image: Service = (app, world) => {
  const preHandler = signedIn;
  // Needs a signed-in caller, since it takes both the id and the user for granted; the open icon
  // route below does without it.
  const me = (request: FastifyRequest) => world.user(request.userId!)!;

  for (const size of ["avatar", "preview"]) {
    app.get<OfUser>(`/user/:userId/${size}`, { preHandler }, (request, reply) => {
      const user = world.user(request.params.userId);
      // An unknown id leaves user undefined, which equals no tenantKey, so it ends in the same 404
      // as somebody from another company.
      if (user?.tenantKey !== me(request).tenantKey) return reply.code(404).send();
      const uploaded = world.pictures.get(`user/${user.id}`);
      if (uploaded) return reply.type(uploaded.type).send(uploaded.data);
      if (!user.looks) return reply.code(404).send();
      return reply.type("image/svg+xml").send(drawPortrait(user.id, user.looks));
    });
  }

  app.post<OfUser>("/user/:userId", { preHandler }, async (request, reply) => {
    const user = world.user(request.params.userId);
    if (user?.tenantKey !== me(request).tenantKey) return reply.code(404).send();
    if (user !== me(request) && !me(request).admin) return reply.code(403).send();
    const picture = await readPicture(request);
    if (!picture) return reply.code(400).send({ message: "Not a picture" });
    world.pictures.set(`user/${user.id}`, picture);
    user.lastModified = new Date().toISOString();
    return {};
  });

  // The start page shows the icon to everybody.
  app.get<{ Params: { tenantKey: string } }>("/app/icon/:tenantKey", (request, reply) => {
    const icon = world.pictures.get(`app/icon/${request.params.tenantKey}`);
    return icon ? reply.type(icon.type).send(icon.data) : reply.code(404).send();
  });

  app.post("/app/icon", { preHandler }, async (request, reply) => {
    const { admin, tenantKey } = me(request);
    if (!admin) return reply.code(403).send();
    const picture = await readPicture(request);
    if (!picture) return reply.code(400).send({ message: "Not a picture" });
    // One string is both the key in the map and the end of the address, which the icon route turns
    // back into that key.
    const path = `app/icon/${tenantKey}`;
    world.pictures.set(path, picture);
    const root = `${request.protocol}://${request.host}/service/image/v1`;
    // The time gives a new icon a new address, so a browser does not go on showing the cached one.
    world.company(tenantKey)!.properties.iconURL = `${root}/${path}?last_modified=${Date.now()}`;
    return {};
  });

  app.delete("/app/icon", { preHandler }, async (request, reply) => {
    const { admin, tenantKey } = me(request);
    if (!admin) return reply.code(403).send();
    delete world.company(tenantKey)!.properties.iconURL;
    return {};
  });
};
