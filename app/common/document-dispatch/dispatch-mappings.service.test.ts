/*
 * Checks what happens to dispatches when answers come late or not at all. The data service is
 * replaced, while the service under test does its own loading and keeping. The first test decides
 * by hand when each answer arrives; the second lets the creation fail after the record was stored.
 */
import { expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { DocumentDispatchMapping, NewDispatchMapping } from "./dispatch";
import { DispatchMappingsService } from "./dispatch-mappings.service";
import { DocumentDispatchDataService } from "./document-dispatch-data.service";

test("nobody sees the dispatches of whoever was signed in before, also not from a late answer", async () => {
  const user = { signInNumber: 1 };
  const mapping = { id: "m1" } as DocumentDispatchMapping;
  // The resolve functions in the order of the requests: 0 belongs to the first load, 1 to the one
  // that is overtaken by the sign-out.
  const answers: ((mappings: DocumentDispatchMapping[]) => void)[] = [];
  provide(UserService, user);
  provide(DocumentDispatchDataService, {
    loadDocumentDispatchMappings: () => new Promise((resolve) => answers.push(resolve)),
  });
  const service = inject(DispatchMappingsService);
  const first = service.getOrLoadCachedDispatchMapping("s1", "m1");
  answers[0]!([mapping]);
  expect((await first)?.id).toBe("m1");

  // Sent before the sign-out. The catch is attached at once, because this load is expected to be
  // rejected.
  const late = service.loadDocumentDispatchMappings("s1").catch(() => "dropped");
  user.signInNumber = 2;
  appEvents.emit("user:signout");
  expect(service.of("s1")).toBeUndefined();
  // The old answer arrives only now. It must neither fulfil the load nor fill the emptied list
  // again.
  answers[1]!([mapping]);
  expect(await late).toBe("dropped");
  expect(service.of("s1")).toBeUndefined();
});

test("a dispatch whose answer was lost is there once when it is saved again", async () => {
  // Plays the store of the back end: a creation adds its record and then throws, as if only the
  // answer were lost.
  const there: DocumentDispatchMapping[] = [];
  provide(NotificationFactory, { hide: vi.fn(), unexpectedError: vi.fn() });
  provide(DocumentDispatchDataService, {
    loadDocumentDispatchMappings: async () => there,
    createDocumentDispatchMapping: async (mapping) => {
      there.push({ ...mapping, id: `m${there.length}` });
      throw new Error("No answer");
    },
  });
  const service = inject(DispatchMappingsService);
  const mapping: NewDispatchMapping = {
    dispatchDefinitionId: "s2",
    title: { en: "November" },
    description: {},
    notification: { push: true, email: false, badge: true },
    ownerRestriction: { userIds: ["u1"], userGroupIds: [] },
  };
  // The caller sees a failure although the record is stored. The second call finds it and answers
  // "m0", the number from before the push; a second creation would throw again.
  await expect(service.createDocumentDispatchMapping(mapping)).rejects.toThrow();
  expect((await service.createDocumentDispatchMapping(mapping)).id).toBe("m0");
  expect(there).toHaveLength(1);
});
