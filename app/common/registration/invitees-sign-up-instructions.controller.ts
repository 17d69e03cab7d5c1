/*
 * Collects those of the given people who can still register, loads a code for each in the
 * background, and offers the results for printing or reminding. The constructor starts the
 * loading, and loadCode writes each outcome into the entry itself, so the getters see it on their
 * next read. The filter narrows entries, from which rows, withCode and reachable are all derived.
 * Loading ignores the filter and covers everybody.
 */
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { VlTaskPoolService } from "@/base/update/vl-task-pool.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { InviteeSignUpInstructionsService } from "./invitee-sign-up-instructions.service";
import { type CodeOfInvitee, isReachable } from "./sign-up-guide";

interface InviteesSignUpParameters {
  /** Those who have registered already are left out. */
  invitedUserIds: string[];
}

/**
 * An entry is loading while it has neither a code nor hasFailed, and ends with exactly one of the
 * two.
 */
export interface InviteeEntry {
  userWrapper: UserWrapper;
  /** Missing while it is loaded. */
  code?: string;
  /** There is no code to hand over. */
  hasFailed: boolean;
}

/** After an import there may be thousands. */
const ROWS = 50;

/** Hands the sign-up codes of many people over, one by one or all together. */
export class InviteesSignUpInstructionsController extends DialogController<InviteesSignUpParameters> {
  private readonly instructions = inject(InviteeSignUpInstructionsService);

  filter: "created" | "created or invited" = "created";
  /**
   * Field initialisers run from top to bottom once super has returned, so this list has to stand
   * above waiting, which takes its length.
   */
  private readonly everybody: InviteeEntry[] = this.parameters.invitedUserIds
    .map((id) => inject(UserCacheService).getCachedUser(id))
    .filter(isExpected)
    .map((userWrapper) => ({ userWrapper, hasFailed: false }));
  private waiting = this.everybody.length;
  private rowsInSight = ROWS;

  constructor(parameters: InviteesSignUpParameters, closeModal: () => void) {
    super(parameters, closeModal);
    for (const entry of this.everybody) void this.loadCode(entry);
  }

  get entries(): InviteeEntry[] {
    if (this.filter === "created or invited") return this.everybody;
    return this.everybody.filter(({ userWrapper }) => userWrapper.smallProfile.isCreated);
  }

  get rows(): InviteeEntry[] {
    return this.entries.slice(0, this.rowsInSight);
  }

  showMore(): void {
    // With 120 entries the list grows from 50 rows to 100 and then 120, as slice stops at the end.
    this.rowsInSight += ROWS;
  }

  /**
   * Counts everybody, so it can be true although all entries under the current filter have their
   * codes.
   */
  get isLoading(): boolean {
    return this.waiting > 0;
  }

  /** Those whose codes can be printed. */
  get withCode(): CodeOfInvitee[] {
    return this.entries.filter((entry): entry is InviteeEntry & CodeOfInvitee =>
      Boolean(entry.code),
    );
  }

  /** Those whom an e-mail or text message reaches. */
  get reachable(): UserWrapper[] {
    return this.entries.map(({ userWrapper }) => userWrapper).filter(isReachable);
  }

  async inviteAll(): Promise<void> {
    const isConfirmed = await inject(VlPopupService).confirm(
      t("addmembers.popup.title.invite_all"),
      t("addmembers.popup.body.invite_all"),
      t("common.button.yes_invite"),
    );
    // Read after the confirmation, and not limited to the rows in sight: people further down the
    // filtered list are reminded too.
    if (isConfirmed) await this.instructions.sendAppInvitationReminders(this.reachable);
  }

  private async loadCode(entry: InviteeEntry): Promise<void> {
    const { id } = entry.userWrapper.user;
    try {
      // hasEnded is checked when the pool runs the task, not when it is handed over, so closing
      // the dialog spares the requests that have not started.
      const load = async () => (this.hasEnded ? undefined : this.instructions.loadCode(id));
      entry.code = await inject(VlTaskPoolService).runWithLowPrio("app_load_user_code", load);
    } catch (error) {
      vlRemoteLogger.error("InviteesSignUpInstructionsController: Error loading a code", error);
    }
    // Reached after success and failure alike, so each entry lowers waiting once. An empty code
    // counts as failed.
    entry.hasFailed = !entry.code;
    this.waiting--;
  }
}

/** Whether the person can still register. */
const isExpected = ({ smallProfile }: UserWrapper) =>
  smallProfile.isCreated || smallProfile.isInvited;
