/*
 * Checks the tree of channels with one unsorted list, in which two entries find no place.
 */
import { expect, test, vi } from "vitest";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { toTree } from "./channel-tree";

test("channels stand by their positions, and those whose place is gone are left out", () => {
  const error = vi.spyOn(vlRemoteLogger, "error").mockReturnValue();
  const wrap = ([id, position, parentId]: [string, number, string?]) =>
    ({ channel: { id, position, parentId } }) as ChannelWrapper;
  const places: [string, number, string?][] = [
    ["b2", 2, "b"],
    ["b", 2],
    ["b1", 1, "b"],
    ["lost", 1, "gone"],
    ["deep", 1, "b1"],
    ["a", 1],
  ];
  const idOf = ({ wrapper }: { wrapper: ChannelWrapper }) => wrapper.channel.id;
  const tree = toTree(places.map(wrap)).map((entry) => [idOf(entry), ...entry.below.map(idOf)]);
  expect(tree).toEqual([["a"], ["b", "b1", "b2"]]);
  // Once for "lost", whose parent is not in the list, and once for "deep", whose parent "b1" is
  // itself below another channel.
  expect(error).toHaveBeenCalledTimes(2);
});
