import { beforeEach, expect, test, vi } from "vitest";
import type { DocumentDispatchMappingEntry } from "@/common/document-dispatch/dispatch";
import { DispatchDefinitionsService } from "@/common/document-dispatch/dispatch-definitions.service";
import { DocumentDispatchDataService } from "@/common/document-dispatch/document-dispatch-data.service";
import { inject, provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { DeliverDispatchMappingController } from "./deliver-dispatch-mapping.controller";

const entry = (id: string, more: Partial<DocumentDispatchMappingEntry> = {}) =>
  ({
    id,
    userId: `of-${id}`,
    state: "NEW",
    documentName: "",
    ...more,
  }) as DocumentDispatchMappingEntry;

let entries: DocumentDispatchMappingEntry[];
const deliver = vi.fn(async () => {
  entries = entries.map((one) => ({ ...one, state: "DELIVERED" as const }));
});

beforeEach(() => {
  deliver.mockClear();
  entries = [entry("e1"), entry("e2")];
  provide(VlPopupService, { popups: [], confirm: async () => true, show: vi.fn() } as never);
  provide(DispatchDefinitionsService, { find: () => ({ id: "s1" }) } as never);
  provide(DocumentDispatchDataService, {
    loadDocumentDispatchMappings: async () => [{ id: "m1", dispatchDefinitionId: "s1" }] as never,
    loadDocumentDispatchMappingEntries: async () => entries,
    deliverDocumentDispatchMappingEntries: deliver,
  });
});

async function open(): Promise<DeliverDispatchMappingController> {
  const vm = new DeliverDispatchMappingController("s1", "m1");
  await vm.refresh();
  return vm;
}

test("documents go out once", async () => {
  const vm = await open();
  await vm.deliverDocuments();
  expect([deliver.mock.calls, vm.mayDeliver]).toEqual([[["m1"]], false]);
  await vm.deliverDocuments();
  expect(deliver).toHaveBeenCalledOnce();
});

test.each([
  { what: "another document", change: () => entries.push(entry("e3")) },
  { what: "another recipient", change: () => (entries[0] = entry("e1", { userId: "u9" })) },
])("nothing goes out where the dispatch has $what that was not to be seen", async ({ change }) => {
  const vm = await open();
  entries = [...entries];
  change();
  await vm.deliverDocuments();
  expect(deliver).not.toHaveBeenCalled();
  expect(inject(VlPopupService).show).toHaveBeenCalledOnce();
  await vm.deliverDocuments();
  expect(deliver).toHaveBeenCalledOnce();
});

test("what has found nobody can't be delivered", async () => {
  entries = [entry("e1", { userId: undefined, state: "ERROR" })];
  expect((await open()).mayDeliver).toBe(false);
});
