import type { Service } from "../server";
import { serve, SharedRecords } from "../shared-records";
import { firstMaps } from "./first-maps";

/** The maps of the content service. */
export const map: Service = (app, world) => {
  const codes = { reader: "MR", author: "MA", owner: "MO" };
  serve(app, "/mapview", new SharedRecords(world, firstMaps(world), codes));
};
