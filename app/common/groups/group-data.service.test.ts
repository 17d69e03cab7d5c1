/*
 * Checks which picture time an update sends, with a frozen clock and a recorded `put`: none when
 * none is given, the given one when the picture stays, and the present one when it changed.
 */
import { expect, test, vi } from "vitest";
import { HttpClient } from "@/base/requests/http-client";
import { inject, provide } from "@/registry";
import { GroupDataService } from "./group-data.service";

test("a new picture has the time of its change, so that nobody shows the former one", async () => {
  vi.useFakeTimers({ now: new Date("2026-12-01T08:00:00Z") });
  const put = vi.fn();
  // Must come before `inject`, since the service fetches its client while it is constructed.
  provide(HttpClient, { put });
  const data = inject(GroupDataService);
  const changes = { name: "Drivers", description: "", options: { color: "1" } };
  const imageUpdatedAt = "2026-01-01T08:00:00.000Z";
  await data.update("g1", changes);
  await data.update("g1", { ...changes, imageUpdatedAt });
  await data.update("g1", { ...changes, imageUpdatedAt }, true);

  const times = put.mock.calls.map(([, body]) => body.imageUpdatedAt);
  expect(times).toEqual([undefined, imageUpdatedAt, "2026-12-01T08:00:00.000Z"]);
});
