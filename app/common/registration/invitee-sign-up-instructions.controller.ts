import { AppSystemService } from "@/base/tenant/app-system.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { InviteeSignUpInstructionsService } from "./invitee-sign-up-instructions.service";
import type { CodeOfInvitee } from "./sign-up-guide";

/** The group that somebody was invited to, as far as an invitation needs to know it. */
interface InvitingGroup {
  group: { id: string };
  isCurrentUserGroupOwner: boolean;
}

interface InviteeSignUpParameters {
  userId: string;
  /** Without it, the dialog loads it. */
  code?: string;
  groupWrapper?: InvitingGroup;
}

/** Hands the sign-up code of one person over. */
export class InviteeSignUpInstructionsController extends DialogController<
  InviteeSignUpParameters,
  UserWrapper
> {
  private readonly instructions = inject(InviteeSignUpInstructionsService);
  private readonly mayInvite = inject(AppSystemService).mayInvite();
  /** Whoever may invite into the app does that; others, into their groups. */
  private readonly group = this.mayInvite ? undefined : this.parameters.groupWrapper;

  userWrapper?: UserWrapper;
  code = this.parameters.code;

  constructor(parameters: InviteeSignUpParameters, closeModal: (result?: UserWrapper) => void) {
    super(parameters, closeModal);
    void this.load();
  }

  override async cancel(): Promise<void> {
    this.closeModal(this.userWrapper);
  }

  /** As soon as both are there, the code can be handed over. */
  get invitee(): CodeOfInvitee | undefined {
    const { userWrapper, code } = this;
    return userWrapper && code ? { userWrapper, code } : undefined;
  }

  get maySendReminder(): boolean {
    const { isCreated, isInvited } = this.userWrapper?.smallProfile ?? {};
    return Boolean((isCreated || isInvited) && (this.mayInvite || this.ownedGroupId));
  }

  async sendReminder(): Promise<void> {
    const invitee = this.userWrapper!;
    const isSent = this.ownedGroupId
      ? await this.instructions.sendGroupInvitationReminder(invitee, this.ownedGroupId)
      : await this.instructions.sendAppInvitationReminders([invitee]);
    if (isSent) this.closeModal(invitee);
  }

  private get ownedGroupId(): string | undefined {
    return this.group?.isCurrentUserGroupOwner ? this.group.group.id : undefined;
  }

  private async load(): Promise<void> {
    const { userId } = this.parameters;
    try {
      this.userWrapper = await inject(UserCacheService).getUser(userId);
      this.code ??= await this.instructions.loadCode(userId, this.group?.group.id);
    } catch (error) {
      const text = "InviteeSignUpInstructionsController: Error loading the code";
      inject(ServerErrorService).report(error, text);
      this.closeModal(this.userWrapper);
    }
  }
}
