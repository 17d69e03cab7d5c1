/*
 * Checks what the inviting person gets to hear and see, for one new person and for many people at
 * once. Before each test, stubs replace the services around the real `AppInvitationService` and
 * sign-up controller, and the notification stub writes what it is told into `said`. Each test then
 * provides its own back end, and compares the messages, codes or stored people with what it
 * expects. `known` is shared too: `openForMany` fills it, and the user cache stub reads from it.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { NO_ANSWER, RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { User } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import { UserDataService } from "@/common/users/user-data.service";
import { deriveSmallProfile, type UserWrapper } from "@/common/users/user-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { PdfDocumentService } from "@/ui/pdf/pdf-document.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { AppInvitationService } from "./app-invitation.service";
import { InviteesSignUpInstructionsController } from "./invitees-sign-up-instructions.controller";
import { type Invitee, RegistrationDataService } from "./registration-data.service";

const said: string[] = [];
/**
 * With a text it notes "error: some title", without one just "success".
 */
const say = (kind: string) => (text?: unknown) => void said.push(text ? `${kind}: ${text}` : kind);

beforeEach(() => {
  // Emptied in place, because the stubs hold on to this very array.
  said.length = 0;
  provide(UserService, { signedIn: () => true, hasRoleAdmin: () => true });
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t" }),
  });
  provide(NotificationFactory, {
    showWithSpinner: () => undefined,
    hide: () => undefined,
    success: say("success"),
    error: async (_body, title) => say("error")(title),
    unexpectedError: async () => say("unexpected error")(),
  });
  provide(UserCacheService, {
    noteChange: vi.fn(),
    plainUsers: {},
    // Answers for whatever id is asked, so a person just invited can be fetched without being
    // listed in `known`.
    getUser: async (id) => invitee(id),
    getCachedUser: (id) => known.find(({ user }) => user.id === id)!,
  });
  provide(PdfDocumentService, {});
  provide(VlPopupService, { confirm: (() => Promise.resolve(true)) as never });
});

const LEE: Invitee = { lastname: "Lee", alias: "Lee", language: "en", notSearchable: false };

/**
 * Someone invited who has an e-mail address, unless `changes` say otherwise; the id serves as last
 * name too.
 */
function invitee(id: string, changes: Partial<User> = {}): UserWrapper {
  const user = { id, lastname: id, state: "INVITED", emailExists: true, ...changes } as User;
  return { user, smallProfile: deriveSmallProfile(user) };
}

const failure = (status: number) =>
  new RequestFailure(status, undefined, {}, { method: "PUT", url: "" });

let known: UserWrapper[] = [];

function openForMany(...invited: UserWrapper[]) {
  // Has to be set before the controller is made, which gets ids only and looks the people up in
  // the cache.
  known = invited;
  const invitedUserIds = invited.map(({ user }) => user.id);
  return new InviteesSignUpInstructionsController({ invitedUserIds }, () => undefined);
}

test("a code that cannot be loaded is handed to nobody", async () => {
  provide(RegistrationDataService, {
    async getInvitationCode(id) {
      if (id === "Lost") throw failure(500);
      return { code: `code of ${id}` };
    },
  });
  const vm = openForMany(
    invitee("Ann"),
    invitee("Lost"),
    invitee("Bob", { invitationSent: true }),
    invitee("Member", { state: "CONFIRMED" }),
  );
  // Loading has begun as soon as the constructor returns, so waiting for false below can't succeed
  // too early.
  expect(vm.isLoading).toBe(true);
  await vi.waitFor(() => expect(vm.isLoading).toBe(false));
  const printed = () => vm.withCode.map(({ code }) => code);
  // Two entries are expected from four people: Bob has his invitation already, and Member is
  // confirmed. Lost stays in the list, marked as failed, but has nothing to print.
  expect(vm.entries.map(({ hasFailed }) => hasFailed)).toEqual([false, true]);
  expect(printed()).toEqual(["code of Ann"]);
  // The wider filter adds Bob, while the confirmed member still gets no code.
  vm.filter = "created or invited";
  expect(printed()).toEqual(["code of Ann", "code of Bob"]);
});

// `refusals` gives the status by person, and whoever is missing there is invited successfully. Two
// refusals with 409 still lead to a single message.
test.each([
  { refusals: {}, says: ["success: members.notification.send_reminders_success"] },
  {
    refusals: { Ann: 409, Bob: 409 },
    says: ["error: members.notification.title.reminder_max_retries_exceeded"],
  },
  { refusals: { Ann: 500 }, says: ["error: common.notification.title.unexpected_error"] },
])("inviting all with the refusals $refusals says $says, in the end", async (given) => {
  let answerLast = () => {};
  const invited: string[] = [];
  provide(RegistrationDataService, {
    getInvitationCode: async () => ({ code: "c" }),
    async sendAppInvitationReminder(id) {
      invited.push(id);
      // Cy's request stays open until `answerLast` is called, which keeps the whole sending
      // unfinished while Ann and Bob have their answers.
      if (id === "Cy") await new Promise<void>((resolve) => (answerLast = resolve));
      const status = (given.refusals as Record<string, number>)[id];
      if (status) throw failure(status);
    },
  });
  const people = ["Ann", "Bob", "Cy"].map((id) => invitee(id));
  // The person without an e-mail address is never asked for: the list of requests below has only
  // the other three.
  const vm = openForMany(...people, invitee("On paper", { emailExists: false }));
  const sending = vm.inviteAll();
  await vi.waitFor(() => expect(invited).toEqual(["Ann", "Bob", "Cy"]));
  // A turn of the timer lets all waiting promise callbacks run, so a message that came before Cy's
  // answer would be in `said` by now.
  await new Promise((resolve) => setTimeout(resolve));
  expect(said).toEqual([]);
  answerLast();
  await sending;
  expect(said).toEqual(given.says);
});

// `outcome` is the id that `inviteUser` should resolve with, and rows without it expect undefined.
// Whoever leaves beside the dialog still reads "success", as the invitation was made before. The
// empty `newId` survives the default "new", which replaces undefined only, and so reaches the
// check for a missing id.
test.each([
  { name: "nobody", details: null, outcome: undefined, says: [] },
  { name: "somebody", details: LEE, outcome: "new", says: ["success"] },
  { name: "somebody, leaving beside the dialog", details: LEE, leaves: true, says: ["success"] },
  {
    name: "somebody in vain",
    details: LEE,
    refusal: 500,
    says: ["error: userdirectory.notification.title.invite_user_error"],
  },
  { name: "somebody without an id", details: LEE, newId: "", says: ["unexpected error"] },
])("inviting $name", async ({ details, leaves, refusal, newId = "new", outcome, says }) => {
  provide(RegistrationDataService, {
    async createAppInvitation() {
      if (refusal) throw failure(refusal);
      return { userId: newId, code: "ABC123" };
    },
  });
  provide(VlModalService, {
    // Calls the real `invite`, as the dialog would. `invitations` is declared further down, but is
    // read only once `inviteUser` runs. Both no details and a failed invitation end as null.
    showInviteeEditDetails: async () => (details && (await invitations.invite(details))) ?? null,
    showInviteeSignUpInstructions: async ({ userId }) => (leaves ? null : invitee(userId)),
  });
  const invitations = inject(AppInvitationService);
  const invited = await invitations.inviteUser();
  expect(invited?.user.id).toBe(outcome);
  expect(said).toEqual(says);
});

test("somebody without address and number whose invitation was not answered is one person", async () => {
  const stored: User[] = [];
  provide(RegistrationDataService, {
    async createAppInvitation(invited) {
      // Stored first and refused afterwards: the back end has the person, but the answer is lost.
      // The ids count up from new0.
      stored.push({ ...invited, id: `new${stored.length}`, state: "INVITED" } as User);
      throw failure(NO_ANSWER);
    },
  });
  provide(UserDataService, {
    searchAdvancedForUsers: async () => ({ users: stored, fullCount: stored.length }),
  });
  // Has the same last name as LEE, but another first name and alias, so the search offers both
  // people.
  const namesake = { ...LEE, firstname: "Ann", alias: "Lee, Ann" };
  const invitations = inject(AppInvitationService);
  expect(await invitations.invite(namesake)).toBeUndefined();
  expect(await invitations.invite(LEE)).toBeUndefined();
  // The first two calls stored new0 and new1. The third finds new1, the one equal to LEE, instead
  // of storing a new2.
  expect((await invitations.invite(LEE))?.id).toBe("new1");
  expect(stored).toHaveLength(2);
});
