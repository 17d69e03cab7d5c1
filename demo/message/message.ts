import { groupsOf } from "../group/groups";
import { ofWorld } from "../of-world";
import { signedIn } from "../rights";
import type { Service } from "../server";
import { firstMessages } from "./first-messages";

const latestOf = ofWorld((world) => firstMessages(world, groupsOf(world)));

export const message: Service = (app, world) => {
  app.addHook("preHandler", signedIn);

  app.get("/group/latest", async ({ user }) => {
    const latest = latestOf(world);
    const ids = groupsOf(world)
      .of(user!)
      .map(({ id }) => id);
    return {
      latest: Object.fromEntries(ids.flatMap((id) => (latest[id] ? [[id, latest[id]]] : []))),
    };
  });
};
