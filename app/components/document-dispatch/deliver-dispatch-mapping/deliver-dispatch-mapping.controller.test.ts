/*
 * Tests when DeliverDispatchMappingController lets documents go out, and what it asks before. The
 * variable `entries` plays the back end: loading answers what it holds at that moment, and
 * delivering marks its documents as delivered. A test therefore changes `entries` after `open()`
 * to make news that the page has not shown yet.
 */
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
/**
 * Builds a new list instead of changing the old one, so the controller learns of the delivery only
 * by loading again.
 */
const deliver = vi.fn(async () => {
  entries = entries.map((one) => ({ ...one, state: "DELIVERED" as const }));
});

/**
 * The two parameters are there for their types: a test reads the second argument out of
 * `mock.calls`.
 */
const confirm = vi.fn(async (_title: unknown, _body: unknown) => true);

beforeEach(() => {
  deliver.mockClear();
  entries = [entry("e1"), entry("e2")];
  confirm.mockClear();
  provide(VlPopupService, { popups: [], confirm, show: vi.fn() } as never);
  provide(DispatchDefinitionsService, { find: () => ({ id: "s1" }) } as never);
  provide(DocumentDispatchDataService, {
    loadDocumentDispatchMappings: async () => [{ id: "m1", dispatchDefinitionId: "s1" }] as never,
    loadDocumentDispatchMappingEntries: async () => entries,
    deliverDocumentDispatchMappingEntries: deliver,
  });
});

async function open(): Promise<DeliverDispatchMappingController> {
  const vm = new DeliverDispatchMappingController("s1", "m1");
  // Calls `refresh` directly, without `beforeEnter`, so that the test can wait for the entries.
  await vm.refresh();
  return vm;
}

test("documents go out once", async () => {
  const vm = await open();
  await vm.deliverDocuments();
  expect([deliver.mock.calls, vm.mayDeliver]).toEqual([[["m1"]], false]);
  // The question is answered with yes again, but `mayDeliver` is false by now.
  await vm.deliverDocuments();
  expect(deliver).toHaveBeenCalledOnce();
});

test.each([
  { what: "another document", change: () => entries.push(entry("e3")) },
  { what: "another recipient", change: () => (entries[0] = entry("e1", { userId: "u9" })) },
])("nothing goes out where the dispatch has $what that was not to be seen", async ({ change }) => {
  const vm = await open();
  // The change is made to a copy, so that a list handed out before stays as it was shown.
  entries = [...entries];
  change();
  await vm.deliverDocuments();
  expect(deliver).not.toHaveBeenCalled();
  expect(inject(VlPopupService).show).toHaveBeenCalledOnce();
  // The first try has loaded the news, so now they count as shown and go out.
  await vm.deliverDocuments();
  expect(deliver).toHaveBeenCalledOnce();
});

test("what has found nobody can't be delivered", async () => {
  entries = [entry("e1", { userId: undefined, state: "ERROR" })];
  expect((await open()).mayDeliver).toBe(false);
});

test("nobody gets a document twice without the sender having read so before", async () => {
  const of = (userId: string | undefined, documentName: string) => ({ userId, documentName });
  // Only u1 matters: a.pdf is there already and e2 would bring it again. u2 gets it once, both
  // documents of u3 are out, and e6 and e7 have no recipient.
  entries = [
    entry("e1", { ...of("u1", "a.pdf"), state: "DELIVERED" }),
    entry("e2", of("u1", "a.pdf")),
    entry("e3", of("u2", "a.pdf")),
    entry("e4", { ...of("u3", "b.pdf"), state: "DELIVERED" }),
    entry("e5", { ...of("u3", "b.pdf"), state: "DELIVERED" }),
    entry("e6", of(undefined, "c.pdf")),
    entry("e7", of(undefined, "c.pdf")),
  ];
  await (await open()).deliverDocuments();
  const { html } = confirm.mock.calls[0]![1] as { html: string };
  expect(html.split("<br>").slice(2)).toEqual(["a.pdf"]);
});

test("nothing is added while documents go out", async () => {
  const vm = await open();
  let hasArrived = () => {};
  // Keeps the delivery open until `hasArrived` is called, so that the state in between can be
  // looked at.
  deliver.mockReturnValueOnce(new Promise((resolve) => (hasArrived = resolve)));
  const delivered = vm.deliverDocuments();
  await vi.waitFor(() => expect(deliver).toHaveBeenCalled());
  expect(vm.mayAdd).toBe(false);
  hasArrived();
  await delivered;
  expect(vm.mayAdd).toBe(true);
});
