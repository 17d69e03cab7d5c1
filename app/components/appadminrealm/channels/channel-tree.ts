/*
 * Turns a flat list of channels into a tree of two levels. Sorting comes first, so both levels
 * keep the order of positions.
 */
import { vlRemoteLogger } from "@/base/log/remote-logger";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";

export interface ChannelEntry {
  wrapper: ChannelWrapper;
  below: ChannelEntry[];
}

/** The channels by their positions, with those below each of them. */
export function toTree(wrappers: readonly ChannelWrapper[]): ChannelEntry[] {
  const entries = wrappers
    .toSorted((one, other) => one.channel.position - other.channel.position)
    .map((wrapper): ChannelEntry => ({ wrapper, below: [] }));
  const top = entries.filter(({ wrapper }) => !wrapper.channel.parentId);
  for (const entry of entries) {
    const { id, parentId } = entry.wrapper.channel;
    if (!parentId) continue;
    // Searches the top level only: a channel whose parent is itself a child finds none, and is
    // logged and left out.
    const above = top.find(({ wrapper }) => wrapper.channel.id === parentId);
    if (above) above.below.push(entry);
    else {
      vlRemoteLogger.error(
        `ChannelsAdminController: no parent channel wrapper found for child channel with id ${id}`,
      );
    }
  }
  return top;
}
