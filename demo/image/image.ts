/*
 * Puts the whole image service together: the pictures of people and the company icon are handled
 * here, and those of groups, channels, events, galleries and profile fields are registered in
 * scopes of their own. All of them share world.pictures, where the start of the address keeps the
 * kinds apart. Nearly every route asks for a signed-in person, and the icon is the exception.
 */
import { adminsOnly, signedIn } from "../rights";
import type { Service } from "../server";
import { channelPictures } from "./channel-pictures";
import { eventPictures } from "./event-pictures";
import { fieldPictures } from "./field-pictures";
import { gallery } from "./gallery";
import { groupPictures } from "./group-pictures";
import { readPicture, toSquarePhoto } from "./pictures/picture";
import { drawPortrait } from "./pictures/portrait";

interface OfUser {
  Params: { userId: string };
}

const WIDTHS = { avatar: 128, preview: 640 };

export const image: Service = (app, world) => {
  const preHandler = signedIn;

  for (const [size, width] of Object.entries(WIDTHS)) {
    app.get<OfUser>(`/user/:userId/${size}`, { preHandler }, async (request, reply) => {
      const user = world.user(request.params.userId);
      // An unknown id gives undefined, which equals no company's key, so it ends in the same 404
      // as a person of another company or a deleted one.
      const isThere = user?.tenantKey === request.user!.tenantKey && user.state !== "DELETED";
      if (!isThere) return reply.code(404).send();
      const uploaded = world.pictures.get(`user/${user.id}`)?.data;
      // An uploaded picture wins over the drawn portrait. Somebody with neither gets 404.
      const picture = uploaded ?? (user.looks && drawPortrait(user.id, user.looks));
      if (!picture) return reply.code(404).send();
      return reply.type("image/jpeg").send(await toSquarePhoto(picture, width));
    });
  }

  app.post<OfUser>("/user/:userId", { preHandler }, async (request, reply) => {
    const user = world.user(request.params.userId);
    if (user?.tenantKey !== request.user!.tenantKey) return reply.code(404).send();
    // This compares objects and not ids, so request.user has to be the very object that the world
    // holds. A colleague without admin rights gets 403 here.
    if (user !== request.user && !request.user!.admin) return reply.code(403).send();
    const picture = await readPicture(request);
    if (!picture) return reply.code(400).send({ message: "Not a picture" });
    world.pictures.set(`user/${user.id}`, picture);
    // The record itself has no field for the picture, so the new time is the sign that something
    // has changed.
    user.lastModified = new Date().toISOString();
    return {};
  });

  // In Fastify a hook holds for its own scope only. The hook in gallery refuses requests without a
  // known group, so sharing its scope would block the channels. signedIn is added first because
  // hooks run in the order in which they were added, and the later ones use the user.
  void app.register(async (scope) => {
    scope.addHook("preHandler", signedIn);
    gallery(scope, world);
  });
  void app.register(async (scope) => {
    scope.addHook("preHandler", signedIn);
    channelPictures(scope, world);
  });
  void app.register(async (scope) => {
    scope.addHook("preHandler", signedIn);
    eventPictures(scope, world);
  });
  // These two can share a scope, as neither adds a hook that would touch the routes of the other.
  void app.register(async (scope) => {
    scope.addHook("preHandler", signedIn);
    groupPictures(scope, world);
    fieldPictures(scope, world);
  });

  // The start page shows the icon to everybody.
  app.get<{ Params: { tenantKey: string } }>("/app/icon/:tenantKey", (request, reply) => {
    const icon = world.pictures.get(`app/icon/${request.params.tenantKey}`);
    return icon ? reply.type(icon.type).send(icon.data) : reply.code(404).send();
  });

  const forAdmins = { preHandler: [signedIn, adminsOnly] };
  app.post("/app/icon", forAdmins, async (request, reply) => {
    const { tenantKey } = request.user!;
    const picture = await readPicture(request);
    if (!picture) return reply.code(400).send({ message: "Not a picture" });
    const path = `app/icon/${tenantKey}`;
    world.pictures.set(path, picture);
    const root = `${request.protocol}://${request.host}/service/image/v1`;
    // The path stays the same for each new icon. The changing last_modified makes it a new address
    // for browsers, which would otherwise go on showing the icon they have cached.
    world.company(tenantKey)!.properties.iconURL = `${root}/${path}?last_modified=${Date.now()}`;
    return {};
  });

  app.delete("/app/icon", forAdmins, async ({ user }) => {
    delete world.company(user!.tenantKey)!.properties.iconURL;
    return {};
  });
};
