/*
 * Fetches sign-up codes, passes them on through the sharing service or as PDF documents, and
 * reminds people of their invitations. The PDF methods build a document and leave it to the PDF
 * service to open or download it; full guides come from guidesFor, the short list from
 * nameAndCode. Both kinds of reminder run through remind, which collects the failures per person
 * and lets report turn them into messages. Nothing is remembered here between calls, so the
 * methods need no particular order.
 */
import type { Content } from "pdfmake/interfaces";
import { labelled } from "@/base/language/colon";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { GroupDataService } from "@/common/groups/group-data.service";
import { loadPictureData, loadTenantLogo } from "@/common/images/picture-data";
import { VlSocialShareService } from "@/common/sharing/vl-social-share.service";
import type { User } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { BASE_CONFIG, Config } from "@/config";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { type PdfDocument, PdfDocumentService } from "@/ui/pdf/pdf-document.service";
import { RegistrationDataService } from "./registration-data.service";
import { type CodeOfInvitee, cut, signUpGuide } from "./sign-up-guide";

/**
 * Keeps the display name beside the error, so that report can sort the errors after all sending
 * has ended and still name the people.
 */
interface Failure {
  name: string;
  error: unknown;
}

/** The ways of handing a sign-up code to somebody who has not registered yet. */
export class InviteeSignUpInstructionsService {
  private readonly pdf = inject(PdfDocumentService);
  private readonly users = inject(UserCacheService);
  private readonly notifications = inject(NotificationFactory);

  /** The code for the app, or for a group, which brings the person into both. */
  async loadCode(userId: string, groupId?: string): Promise<string> {
    // An empty groupId counts as none and leads to the code for the app. A failed request rejects,
    // and the caller has to deal with it.
    const { code } = groupId
      ? await inject(GroupDataService).getInvitationCodeForGroup(userId, groupId)
      : await inject(RegistrationDataService).getInvitationCode(userId);
    return code;
  }

  shareCode(code: string): Promise<void> {
    // Starts with a space because it is appended directly to each of the three texts.
    const end = ` ${labelled(BASE_CONFIG.settings.appName, code)}`;
    const email = t("addmembers.share_code.messages_email") + end;
    return inject(VlSocialShareService).openShareSocial({
      email: { subject: email, body: email },
      whatsapp: t("addmembers.share_code.messages_whatsapp") + end,
      sms: t("addmembers.share_code.messages_sms") + end,
    });
  }

  /** Answers whether the invitation to the group is out again; if not, the person has been told why. */
  sendGroupInvitationReminder(invitee: UserWrapper, groupId: string): Promise<boolean> {
    const groups = inject(GroupDataService);
    return this.remind([invitee], ({ id }) => groups.sendGroupInvitationReminder(groupId, id));
  }

  /** As for a group, with the invitations to the app. They all go out at once. */
  sendAppInvitationReminders(invitees: UserWrapper[]): Promise<boolean> {
    const registrations = inject(RegistrationDataService);
    return this.remind(invitees, ({ id, email }) =>
      registrations.sendAppInvitationReminder(id, email),
    );
  }

  createSignUpInstructionsPdf(invitee: CodeOfInvitee): Promise<void> {
    return this.createSignUpInstructionsPdfs([invitee]);
  }

  /**
   * The same guide as in createSignUpInstructionsPdf, but downloaded instead of opened.
   */
  downloadSignUpInstructionsPdf(invitee: CodeOfInvitee): Promise<void> {
    return this.pdf.generateAndDownloadPdf(this.guidesFor([invitee]));
  }

  createSignUpInstructionsPdfs(invitees: CodeOfInvitee[]): Promise<void> {
    return this.pdf.generateAndOpenPdf(this.guidesFor(invitees));
  }

  /** A list to cut apart. */
  createPdfWithCodes(invitees: CodeOfInvitee[]): Promise<void> {
    return this.pdf.generateAndOpenPdf({
      title: t("signupinstructions.document_title"),
      content: invitees.map(nameAndCode),
    });
  }

  /**
   * Loads the three pictures once per document, however many guides it holds. Promise.all keeps
   * the order of its input, so the guides follow the order of the invitees, and the names on the
   * left must stay in step with the calls on the right. One rejected load means no document at
   * all.
   */
  private async guidesFor(invitees: CodeOfInvitee[]): Promise<PdfDocument> {
    const store = (name: string) => `${Config.imagePath}store/${name}`;
    const [logo, appStore, playStore, content] = await Promise.all([
      loadTenantLogo(),
      loadPictureData(store("button_app_store_405x120.png")),
      loadPictureData(store("button_google_play_405x120.png")),
      Promise.all(invitees.map(signUpGuide)),
    ]);
    const title = t("signupinstructions.document_title");
    // pdfmake looks pictures up by these keys, so a guide that shows one has to use the same name.
    return { title, content, images: { logo, appStore, playStore } };
  }

  /**
   * Sends to everybody at the same time and resolves when each attempt has ended. True means that
   * nobody failed: with three invitees and one error, two are noted as invited, yet the answer is
   * false. An empty list sends nothing and ends with the success text for several.
   */
  private async remind(
    invitees: UserWrapper[],
    send: (user: User) => Promise<unknown>,
  ): Promise<boolean> {
    const isOne = invitees.length === 1;
    this.notifications.showWithSpinner(
      isOne
        ? t("members.notification.send_reminder_progress")
        : t("members.notification.send_reminders_progress"),
    );
    const failures: Failure[] = [];
    await Promise.all(
      invitees.map(async ({ user, smallProfile }) => {
        // Caught per person, since a rejection that reached Promise.all would end the wait early
        // and lose the other outcomes.
        try {
          await send(user);
          // Must follow the sending, so that nobody is noted as invited whose reminder failed.
          this.users.noteChange(user.id, { invitationSent: true });
        } catch (error) {
          failures.push({ name: smallProfile.userDisplayName, error });
        }
      }),
    );
    if (failures.length > 0) {
      // The spinner has to go first, because report may show no message of its own when the error
      // service handles the error.
      this.notifications.hide();
      this.report(failures);
      return false;
    }
    this.notifications.success(
      isOne
        ? t("members.notification.send_reminder_success")
        : t("members.notification.send_reminders_success"),
    );
    return true;
  }

  /** One message for all who have had enough invitations, and one for whatever else went wrong. */
  private report(failures: Failure[]): void {
    const errors = inject(ServerErrorService);
    // If A and B run into a conflict and C fails for another reason, one message names "A; B" and
    // C's error is treated separately below.
    const tooOften = failures.filter(({ error }) => errors.conflict(error));
    // Only the first of these is shown and logged, so a common cause does not bring one message
    // per person.
    const other = failures.find(({ error }) => !errors.conflict(error));
    if (tooOften.length > 0) {
      const userName = tooOften.map(({ name }) => name).join("; ");
      void this.notifications.error(
        t("members.notification.body.reminder_max_retries_exceeded", { userName }),
        t("members.notification.title.reminder_max_retries_exceeded"),
      );
    }
    if (!other || errors.handleError(other.error)) return;
    vlRemoteLogger.error("InviteeSignUpInstructionsService: Error sending a reminder", other.error);
    void this.notifications.error(
      t("members.notification.body.send_reminder_error"),
      t("common.notification.title.unexpected_error"),
    );
  }
}

/**
 * Repeats the headings for each person, so that a strip can be read alone once the list is cut.
 * With unbreakable, pdfmake moves a strip to the next page rather than splitting it.
 */
function nameAndCode({ userWrapper, code }: CodeOfInvitee): Content {
  return {
    stack: [
      { columns: ["Name", "Code"], style: "accountDetailsField" },
      { columns: [userWrapper.smallProfile.userDisplayName, code], style: "field" },
      { stack: [cut(485)], margin: [0, 5, 0, 5] },
    ],
    unbreakable: true,
  };
}
