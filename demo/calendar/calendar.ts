import type { Service } from "../server";
import { serve, SharedRecords } from "../shared-records";
import { firstCalendars } from "./first-calendars";

/** The calendars of the content service. */
export const calendar: Service = (app, world) => {
  const codes = { reader: "CAR", author: "CAA", owner: "CAO" };
  serve(app, "/calendar", new SharedRecords(world, firstCalendars(world), codes));
};
