import type { Message } from "./message";

/** Everybody has one reaction to a message: a new one takes the place of the last. */
export function withReaction(message: Message | undefined, userId: string, emoji?: string) {
  const reactions: Record<string, readonly { userId: string }[]> = {};
  for (const [known, users] of Object.entries(message?.userReactionTypesDetails ?? {})) {
    const others = users.filter((user) => user.userId !== userId);
    if (others.length > 0) reactions[known] = others;
  }
  if (emoji) reactions[emoji] = [...(reactions[emoji] ?? []), { userId }];
  return reactions;
}

export function reactionOf(message: Message | undefined, userId: string): string | undefined {
  const reactions = Object.entries(message?.userReactionTypesDetails ?? {});
  return reactions.find(([, users]) => users.some((user) => user.userId === userId))?.[0];
}
