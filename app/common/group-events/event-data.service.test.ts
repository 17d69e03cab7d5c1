/*
 * Creates a poll with a faked HTTP client and checks the address and body that the service hands
 * over.
 */
import { expect, test, vi } from "vitest";
import { HttpClient } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { inject, provide } from "@/registry";
import { EventDataService } from "./event-data.service";
import type { GroupEvent } from "./group-event";

test("the back end gives a new poll its id", async () => {
  const post = vi.fn(async () => ({}));
  provide(HttpClient, { post: post as never });
  provide(UserService, {});
  const poll = { id: "", lastModified: "", groupId: "g1", state: "VOTE", name: "Barbecue" };
  await inject(EventDataService).create(poll as GroupEvent);
  const [address, body] = post.mock.lastCall as unknown as [string, object];
  expect(address).toMatch(/group\/g1$/);
  // The round trip through JSON drops keys whose value is undefined, so the empty id and
  // lastModified of the poll must be gone here, not sent as "".
  expect(JSON.parse(JSON.stringify(body))).toEqual({
    groupId: "g1",
    state: "VOTE",
    name: "Barbecue",
  });
});
