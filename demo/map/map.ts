/*
 * Makes one set of shared map records for each world, starting from the first maps, and serves it
 * under /mapview.
 */
import { ofWorld } from "../of-world";
import type { Service } from "../server";
import { serve, SharedRecords } from "../shared-records";
import { firstMaps } from "./first-maps";

export const mapsOf = ofWorld(
  (world) =>
    new SharedRecords(world, firstMaps(world), { reader: "MR", author: "MA", owner: "MO" }),
);

/** The maps of the content service. */
export const map: Service = (app, world) => serve(app, "/mapview", mapsOf(world));
