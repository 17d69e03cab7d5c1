import type { LoginName } from "../../app/common/contact/login-name";
import type { Mailbox } from "../mailbox";
import { change } from "../user/people";
import type { DemoUser } from "../user/users";
import { addressed, makeCode } from "./codes";

const MOST_REMINDERS = 3;

/** Somebody on the way to becoming a member. */
export interface Registration {
  id: string;
  user: DemoUser;
  /** Newest last, and where that one was sent. */
  codes: string[];
  sentTo?: LoginName;
  verified: LoginName;
  reminders: number;
  /** Whoever has invited the person has not told the language. */
  lacksLanguage?: boolean;
}

export class Registrations {
  private readonly all: Registration[] = [];

  constructor(private readonly mailbox: Mailbox) {}

  find(id?: string): Registration | undefined {
    return this.open().find((registration) => registration.id === id);
  }

  findByCode(code: string): Registration | undefined {
    return this.open().find(({ codes }) => codes.includes(code));
  }

  /** A person has one, however often it is asked for. */
  of(user: DemoUser): Registration {
    const present = this.all.find((registration) => registration.user === user);
    if (present) return present;
    const id = `r${this.all.length + 1}`;
    const registration = { id, user, codes: [], verified: {}, reminders: 0 };
    this.all.push(registration);
    return registration;
  }

  /** Sends a code, a new one unless it is named. Without an address or number the person gets it on paper. */
  sendCode(user: DemoUser, sentTo?: LoginName, code = makeCode()): string {
    const registration = this.of(user);
    if (!registration.codes.includes(code)) registration.codes.push(code);
    registration.sentTo = sentTo;
    this.mailbox.send({
      ...(sentTo ? addressed(sentTo) : { by: "Letter", to: `${user.firstname} ${user.lastname}` }),
      tenantKey: user.tenantKey,
      subject: "Welcome to the app",
      text: "Open the link, or enter this code in the app, to create your account.",
      code,
      path: "c",
    });
    return code;
  }

  /** For somebody who hands it over himself: the mailbox hears nothing of it. */
  codeOf(user: DemoUser): string {
    const { codes } = this.of(user);
    if (codes.length === 0) codes.push(makeCode());
    return codes.at(-1)!;
  }

  /** Sends the invitation, or repeats it, with the same code. Answers no where somebody has had enough of them. */
  remind(user: DemoUser, sentTo: LoginName): boolean {
    const registration = this.of(user);
    if (registration.reminders === MOST_REMINDERS) return false;
    registration.reminders++;
    this.sendCode(user, sentTo, this.codeOf(user));
    change(user, { invitationSent: true });
    return true;
  }

  /** Whoever knows the last code has read what came to that address or number. */
  verify(registration: Registration, code: string): void {
    if (code === registration.codes.at(-1))
      Object.assign(registration.verified, registration.sentTo);
  }

  /** Whoever is deleted comes back with no old code. */
  private open(): Registration[] {
    return this.all.filter(({ user }) => user.state !== "DELETED");
  }
}
