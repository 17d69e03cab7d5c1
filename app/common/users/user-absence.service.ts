import dayjs from "dayjs";
import { afterSignOut } from "@/base/session/sign-out";
import { plain } from "@/base/storage/stored-entry";
import { absenceAt } from "./absence";
import type { UserWrapper } from "./user-wrapper";

const PERIOD = 10_000;

/** Keeps it true, as time passes, whether people are absent. */
export class UserAbsenceService {
  /** Whom to look at again, and when. */
  private readonly due = new Map<string, { wrapper: UserWrapper; time: number }>();

  constructor() {
    setInterval(() => this.checkDue(), PERIOD);
    afterSignOut(() => this.due.clear());
  }

  /** Says on the wrapper whether the person is absent now, and remembers when that will change. */
  checkUserAbsenceFlag(wrapper: UserWrapper): void {
    const { user, smallProfile } = wrapper;
    const { until, nextChange } = absenceAt(plain(user).presence, dayjs());
    smallProfile.isUserAbsent = Boolean(until);
    smallProfile.userAbsentAsISOString = until?.toISOString();
    if (nextChange) this.due.set(user.id, { wrapper, time: nextChange.valueOf() + 2000 });
    else this.due.delete(user.id);
  }

  /** For whoever can't wait until the next round. */
  checkIfDue(userId: string): void {
    const { wrapper, time } = this.due.get(userId) ?? {};
    if (wrapper && time! <= Date.now()) this.checkUserAbsenceFlag(wrapper);
  }

  private checkDue(): void {
    for (const userId of this.due.keys()) this.checkIfDue(userId);
  }
}
