import { ofWorld } from "../of-world";
import type { Service } from "../server";
import { serve, SharedRecords } from "../shared-records";
import { firstCalendars } from "./first-calendars";

export const calendarsOf = ofWorld(
  (world) =>
    new SharedRecords(world, firstCalendars(world), { reader: "CAR", author: "CAA", owner: "CAO" }),
);

/** The calendars of the content service. */
export const calendar: Service = (app, world) => serve(app, "/calendar", calendarsOf(world));
