import { expect, test } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { inject, provide } from "@/registry";
import type { DocumentDispatchMapping } from "./dispatch";
import { DispatchMappingsService } from "./dispatch-mappings.service";
import { DocumentDispatchDataService } from "./document-dispatch-data.service";

test("nobody sees the dispatches of whoever was signed in before, also not from a late answer", async () => {
  const user = { signInNumber: 1 };
  const mapping = { id: "m1" } as DocumentDispatchMapping;
  const answers: ((mappings: DocumentDispatchMapping[]) => void)[] = [];
  provide(UserService, user);
  provide(DocumentDispatchDataService, {
    loadDocumentDispatchMappings: () => new Promise((resolve) => answers.push(resolve)),
  });
  const service = inject(DispatchMappingsService);
  const first = service.getOrLoadCachedDispatchMapping("s1", "m1");
  answers[0]!([mapping]);
  expect((await first)?.id).toBe("m1");

  const late = service.loadDocumentDispatchMappings("s1").catch(() => "dropped");
  user.signInNumber = 2;
  appEvents.emit("user:signout");
  expect(service.of("s1")).toBeUndefined();
  answers[1]!([mapping]);
  expect(await late).toBe("dropped");
  expect(service.of("s1")).toBeUndefined();
});
