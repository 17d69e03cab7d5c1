import { randomInt } from "node:crypto";
import type { LoginName } from "../../app/common/contact/login-name";
import type { Message } from "../mailbox";

/** Without signs that look alike. */
const SIGNS = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

export function makeCode(): string {
  return Array.from({ length: 6 }, () => SIGNS[randomInt(SIGNS.length)]).join("");
}

/** How a message reaches somebody who signs in with this name. */
export function addressed({ username, mobilePhoneNumber }: LoginName): Pick<Message, "by" | "to"> {
  return mobilePhoneNumber
    ? { by: "Text message", to: mobilePhoneNumber }
    : { by: "Email", to: username ?? "" };
}
