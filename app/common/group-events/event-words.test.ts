/*
 * Checks that withZone leaves exactly one Z, whatever zone mark was there.
 */
import { expect, test } from "vitest";
import { withZone } from "./event-words";

test.each(["2030-05-01T10:00:00", "2030-05-01T10:00:00Z", "2030-05-01T10:00:00+0000"])(
  "%s is a time in UTC",
  (limit) => expect(withZone(limit)).toBe("2030-05-01T10:00:00Z"),
);
