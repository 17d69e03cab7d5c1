import { expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject, provide } from "@/registry";
import { MessagesCacheService } from "./messages-cache.service";
import { MessagesWebsocketService } from "./messages-websocket.service";

test("whoever has left a group hears no more of what is written there", () => {
  const close = vi.fn();
  provide(GroupCacheService, {});
  provide(MessagesWebsocketService, { groupId: "g1", close });
  inject(MessagesCacheService);
  appEvents.emit("group:clearcache", { groupId: "g2" });
  expect(close).not.toHaveBeenCalled();
  appEvents.emit("group:clearcache", { groupId: "g1" });
  expect(close).toHaveBeenCalledOnce();
});
