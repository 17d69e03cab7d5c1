/*
 * Runs the real ticket service on a queue of scanned strings, with the scanner, the back end and
 * the popup replaced. The titles handed to the popup show how each ticket was judged. One test
 * covers what the service decides from the text of a ticket, the other how it words the states of
 * the back end.
 */
import { expect, test, vi } from "vitest";
import type { Markup } from "@/base/language/markup";
import { EventDataService } from "@/common/group-events/event-data.service";
import type { CheckInResult, GroupEvent } from "@/common/group-events/group-event";
import { inject, provide } from "@/registry";
import { QrCodeService } from "@/ui/links/qr-code.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { TicketService } from "./ticket.service";

const checkIn = vi.fn<EventDataService["checkIn"]>();
const alert = vi.fn(async (_title: string, _body: string | Markup) => true);

/** Scans tickets one after the other, until there is none left. Answers what was said. */
async function scan(...tickets: string[]): Promise<string[]> {
  const left = [...tickets];
  // The tests share this mock, so titles of an earlier scan would otherwise be in the answer too.
  alert.mockClear();
  // Once the queue is empty, shift gives undefined, which ends the loop in checkIn.
  provide(QrCodeService, { scanQrCode: async () => left.shift() });
  provide(EventDataService, { checkIn });
  provide(VlPopupService, { alert: alert as never });
  await inject(TicketService).checkIn({ id: "8731", groupId: "g1" } as GroupEvent);
  return alert.mock.calls.map(([title]) => title.replace("events.ticket.popup.title.", ""));
}

test("only tickets of this event are checked", async () => {
  checkIn.mockResolvedValue({ state: "OK", userAlias: "<b>Anna</b>" });
  // "8731" lacks a user, "8731_552_1" has a part too many, and "9000_552" belongs to another
  // event.
  expect(await scan("8731", "8731_552_1", "9000_552", "8731_552")).toEqual([
    "ticket_not_valid",
    "ticket_not_valid",
    "wrong_event",
    "check_in_successful",
  ]);
  expect(checkIn).toHaveBeenCalledExactlyOnceWith(expect.anything(), "552");
  const [, guest] = alert.mock.lastCall!;
  // The alias reaches the popup as markup, so its own tags have to arrive escaped.
  expect((guest as Markup).html).toContain("&lt;b&gt;Anna&lt;/b&gt;");
});

test.each<[CheckInResult["state"], string]>([
  ["USER_HAS_ALREADY_CHECKED_IN", "check_in_done_already"],
  ["USER_DOES_NOT_PARTICIPATE_ON_EVENT", "person_not_registered_for_event"],
  ["USER_NOT_VALID", "person_no_group_member"],
])("the back end answers %s", async (state, said) => {
  checkIn.mockResolvedValue({ state });
  expect(await scan("8731_552")).toEqual([said]);
});
