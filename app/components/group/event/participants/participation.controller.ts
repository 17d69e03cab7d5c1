/*
 * Keeps the event id and the member ids it was opened with for its view.
 */
import { DialogController } from "@/ui/modal/dialog";

interface Parameters {
  eventId: string;
  memberIds: string[];
}

export class EventParticipationController extends DialogController<Parameters, void> {
  readonly eventId = this.parameters.eventId;
  readonly memberIds = this.parameters.memberIds;
}
