/*
 * Walks one new location through three attempts to save and counts the popups that each of them
 * opens. Gaps in the language in sight open none, a gap in another language opens an alert, and
 * only complete texts lead to the question for confirmation.
 */
import { expect, test, vi } from "vitest";
import type { MapRecord } from "@/common/maps/map-record";
import { PlacesService } from "@/common/places/places.service";
import { provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { AddOrEditLocationController } from "./add-or-edit-location.controller";

test("only what is missing out of sight has a message of its own", async () => {
  vi.useFakeTimers();
  const alert = vi.fn(async () => undefined);
  const confirm = vi.fn(async () => false);
  provide(VlPopupService, { alert, confirm } as never);
  const position = { latitude: 53.5, longitude: 10 };
  provide(PlacesService, { findPlaceFromQuery: async () => position } as never);
  const map = { id: "m1", names: {}, types: [], entries: [] } as unknown as MapRecord;
  const vm = new AddOrEditLocationController({ map }, () => undefined);

  await vm.save();
  expect(alert).not.toHaveBeenCalled();

  vm.info.title = "Gate 4";
  vm.setAddress("Hamburg");
  // The search starts 500 ms after the address was set. Until it has answered, saving is refused
  // without a popup.
  await vi.advanceTimersByTimeAsync(500);
  vm.addLanguage("de");
  await vm.save();
  expect([alert.mock.calls.length, confirm.mock.calls.length]).toEqual([1, 0]);

  vm.removeLanguage("de");
  await vm.save();
  expect([alert.mock.calls.length, confirm.mock.calls.length]).toEqual([1, 1]);
});
