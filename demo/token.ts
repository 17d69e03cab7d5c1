/*
 * Makes and reads the signed tokens that say who is signed in. makeToken joins an encoded head and
 * payload with a signature over both; readToken computes the signature anew and takes the id only
 * if it matches.
 */
import { createHmac } from "node:crypto";
import type { TokenUserClaims } from "../app/base/session/token-claims";
import type { DemoUser } from "./user/users";
import type { World } from "./world";

const SECRET = "known to everybody, for demonstrations only";

/** Makes the sign-in token of a person. */
export function makeToken(user: DemoUser, { grants }: World): string {
  const claims: TokenUserClaims = {
    id: user.id,
    alias: user.alias,
    roles: rolesOf(user),
    permissions: grants.flatMap((grantsOf) => grantsOf(user)),
  };
  // The claims are JSON text inside a JSON payload, which is why readToken parses twice.
  const payload = encode({ user: JSON.stringify(claims) });
  const content = `${encode({ alg: "HS256", typ: "JWT" })}.${payload}`;
  return `${content}.${sign(content)}`;
}

/** The id of the person whom a token names, if this back end has made it. */
export function readToken(token: string): string | undefined {
  const [head, payload, signature] = token.split(".");
  // The signature is compared before anything is parsed, so a changed or cut token ends here as
  // undefined and does not reach JSON.parse.
  if (!payload || signature !== sign(`${head}.${payload}`)) return undefined;
  const { user } = JSON.parse(Buffer.from(payload, "base64url").toString());
  return JSON.parse(user).id;
}

/**
 * Who is both gets both roles, ADMIN first; who is neither gets an empty list.
 */
function rolesOf({ admin, superior }: DemoUser): string[] {
  return [...(admin ? ["ADMIN"] : []), ...(superior ? ["SUPERIOR"] : [])];
}

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString("base64url");
const sign = (content: string) => createHmac("sha256", SECRET).update(content).digest("base64url");
