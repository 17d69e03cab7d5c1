import { untilDrawn } from "@/base/utils/until-drawn";

let last = Promise.resolve();

/** A screen with twenty charts still answers while they appear: one is drawn at a time. */
export function nextTurn(): Promise<void> {
  return (last = last.then(untilDrawn));
}
