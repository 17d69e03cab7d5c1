import type { FrontendProperties, User } from "./user";

const DEFAULTS: FrontendProperties = {
  accessibility: {
    showTextToSpeechForRichContent: true,
    showTextToSpeechForChatAndComments: false,
  },
};

/**
 * The signed-in person's record with the settings as values: the back end may send them as JSON text,
 * and leaves them out where it lists the person among others.
 */
export function withOwnSettings(user: User, known?: User): User {
  const stored = Object.entries(user.frontendProperties ?? known?.frontendProperties ?? DEFAULTS);
  const frontendProperties = Object.fromEntries(
    stored.map(([name, value]) => [name, parse(value)]),
  );
  return { ...user, frontendProperties: frontendProperties as unknown as FrontendProperties };
}

function parse(value: unknown): unknown {
  if (typeof value !== "string") return value;
  try {
    return JSON.parse(value);
  } catch {
    return value;
  }
}
