import { randomUUID } from "node:crypto";
import type { LoginName } from "../../app/common/contact/login-name";
import type { Mailbox } from "../mailbox";
import { addressed, makeCode } from "../registration/codes";
import type { Company } from "../tenant/companies";
import { type DemoUser, maySignIn } from "../user/users";

const COMMON = ["password", "passwort", "12345678", "123456789", "qwertyui", "iloveyou"];

/** What a strong password has one of each. */
const KINDS = [/[a-z]/, /[A-Z]/, /\d/, /[^a-z\d]/i];

/** The answer to a password that the company does not take. */
export function refusalOf(password: string, { properties }: Company) {
  const isWeak =
    password.length < 8 ||
    (properties.strongerPasswordPolicyEnabled && !KINDS.every((kind) => kind.test(password)));
  if (isWeak) return withDetail("TOO_WEAK");
  return COMMON.includes(password.toLowerCase()) ? withDetail("TOO_COMMON") : undefined;
}

const withDetail = (password: string) => ({ status: { details: { password } } });

interface PasswordCode {
  code: string;
  user: DemoUser;
  /** Stands for the checked code when the new password comes. */
  confirmationId: string;
}

/** Codes with which people set a new password. */
export class PasswordCodes {
  private codes: PasswordCode[] = [];

  constructor(private readonly mailbox: Mailbox) {}

  /** An earlier code of the person works no more. */
  send(user: DemoUser, sentTo: LoginName, code = makeCode()): void {
    this.forget(user);
    this.codes.push({ code, user, confirmationId: randomUUID() });
    this.mailbox.send({
      ...addressed(sentTo),
      tenantKey: user.tenantKey,
      subject: "Your new password",
      text: "Open the link, or enter this code in the app, to choose a new password.",
      code,
      path: "p",
    });
  }

  find(wanted: Partial<PasswordCode>): PasswordCode | undefined {
    return this.codes.find(
      ({ code, confirmationId, user }) =>
        maySignIn(user) && (code === wanted.code || confirmationId === wanted.confirmationId),
    );
  }

  forget(user: DemoUser): void {
    this.codes = this.codes.filter((entry) => entry.user !== user);
  }
}
