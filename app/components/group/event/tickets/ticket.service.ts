/*
 * Scans tickets in a loop, judges each one and shows the outcome in a popup before the next scan.
 * The shape of a ticket and its event are compared here first, and the back end is asked only
 * about those that pass. Its answer, or a refusal, becomes an Outcome with title, body and sign.
 * An expected refusal lets the scanning go on, while any other error leaves the loop and is
 * reported.
 */
import {
  mdiAlertCircleOutline,
  mdiCheckCircleOutline,
  mdiCloseCircleOutline,
} from "@quasar/extras/mdi-v7";
import { escapeHtml, Markup, type Wording } from "@/base/language/markup";
import { t } from "@/base/language/texts";
import { EventDataService } from "@/common/group-events/event-data.service";
import type { CheckInResult, GroupEvent } from "@/common/group-events/group-event";
import { inject } from "@/registry";
import { QrCodeService } from "@/ui/links/qr-code.service";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { PopupContent } from "@/ui/popup/open-popup";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** What the ticket of a guest says to whoever scans it. */
export const ticketOf = ({ id }: GroupEvent, userId: string) => `${id}_${userId}`;

/** How it went, in words. */
interface Outcome {
  title: string;
  body: Wording;
  sign: PopupContent["sign"];
}

const LET_IN = { icon: mdiCheckCircleOutline, color: "positive" } as const;
const LET_IN_BEFORE = { icon: mdiAlertCircleOutline, color: "positive" } as const;
const REFUSED = { icon: mdiCloseCircleOutline, color: "negative" } as const;

/** Lets in the guests of an event, one ticket after the other. */
export class TicketService {
  private readonly data = inject(EventDataService);
  private readonly codes = inject(QrCodeService);
  private readonly popups = inject(VlPopupService);
  private readonly serverErrors = inject(ServerErrorService);

  /** Ends when the person closes the scanner, or when something has failed, which is told. */
  async checkIn(event: GroupEvent): Promise<void> {
    try {
      for (;;) {
        const ticket = await this.codes.scanQrCode();
        if (!ticket) return;
        const { title, body, sign } = await this.take(event, ticket);
        // Awaited so that the scanner does not open again before the popup call has settled.
        await this.popups.alert(title, body, t("common.button.ok_got_it"), { sign });
      }
    } catch (error) {
      this.serverErrors.report(error, "TicketService: Unexpected error checking user in");
    }
  }

  private async take(event: GroupEvent, ticket: string): Promise<Outcome> {
    // Reverses ticketOf: "8731_552" gives event "8731" and user "552". An id that held an
    // underscore itself would add a part and be refused.
    const [eventId, userId, ...rest] = ticket.split("_");
    if (userId === undefined || rest.length > 0) return refusal("ticket_not_valid");
    if (eventId !== event.id) return refusal("wrong_event");
    try {
      return describe(await this.data.checkIn(event, userId));
    } catch (error) {
      // An event that is not found counts as an outcome, so the loop goes on. Whatever is thrown
      // on goes to the catch in checkIn, outside the loop, and ends the scanning.
      if (this.serverErrors.notFound(error)) return refusal("event_not_found");
      throw error;
    }
  }
}

function describe(result: CheckInResult): Outcome {
  switch (result.state) {
    case "OK":
      return {
        title: t("events.ticket.popup.title.check_in_successful"),
        body: guest(result),
        sign: LET_IN,
      };
    case "USER_HAS_ALREADY_CHECKED_IN":
      return {
        title: t("events.ticket.popup.title.check_in_done_already"),
        body: guest(result),
        sign: LET_IN_BEFORE,
      };
    case "USER_DOES_NOT_PARTICIPATE_ON_EVENT":
      return refusal("person_not_registered_for_event");
    case "USER_NOT_VALID":
      return refusal("person_no_group_member");
    default:
      // A state without a case lets nobody in: the error passes through take and ends up in the
      // report of checkIn.
      throw new Error(`Unknown check in result state: ${String(result.state)}`);
  }
}

function refusal(
  reason:
    | "ticket_not_valid"
    | "wrong_event"
    | "event_not_found"
    | "person_not_registered_for_event"
    | "person_no_group_member",
): Outcome {
  // One reason picks both texts, so a new one needs a title and a body under the same key.
  return {
    title: t(`events.ticket.popup.title.${reason}`),
    body: t(`events.ticket.popup.body.${reason}`),
    sign: REFUSED,
  };
}

/** Who has come, with how many others. */
function guest({ userAlias = "", additionalParticipants = 0, personalNote }: CheckInResult) {
  // A missing number of companions shows as 0, and a missing or empty note as "-".
  const lines = [
    [t("events.ticket.popup.label.person_name"), userAlias],
    [t("events.ticket.popup.label.addtl_participants"), String(additionalParticipants)],
    [t("events.ticket.popup.label.comment"), personalNote || "-"],
  ] as const;
  // Label and value are escaped one by one, before they are joined, so the b and br added here are
  // the only tags in the Markup.
  const written = lines.map(
    ([label, value]) => `${escapeHtml(label)}: <b>${escapeHtml(value)}</b>`,
  );
  return new Markup(written.join("<br>"));
}
