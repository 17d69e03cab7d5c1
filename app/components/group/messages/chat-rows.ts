import { computed, nextTick, shallowRef } from "vue";
import { untilDrawn } from "@/base/utils/until-drawn";
import type { GroupMessages } from "@/common/messages/group-messages";
import type { ChatMessage } from "@/common/messages/message";
import { isShown } from "@/common/messages/system-message";
import { inRows, type Row } from "./message-rows";

/** In milliseconds: so much of a frame goes into new rows. */
const TIME_FOR_ROWS = 8;

/** The rows of a chat. Those of older messages are made out of sight, above all that can be scrolled to. */
export function useChatRows(messages: () => GroupMessages) {
  const shownRows = computed(() => inRows(messages().shown));
  const coming = shallowRef<readonly ChatMessage[]>([]);
  const rows = computed<(Row & { isComing?: boolean })[]>(() => {
    const waiting = coming.value.filter((message) => !messages().messages.includes(message));
    const waitingRows = inRows(waiting).map((row) => {
      return { ...row, newDay: undefined, isComing: true };
    });
    return [...waitingRows, ...shownRows.value];
  });

  /** All rows of a page at once would stop whoever scrolls. */
  async function makeRows(page: readonly ChatMessage[]): Promise<void> {
    const shown = page.filter(isShown);
    // To drop newer ones for them is work enough for one frame.
    await untilDrawn();
    for (let count = 1; coming.value.length < shown.length;) {
      const begin = performance.now();
      coming.value = shown.slice(0, coming.value.length + count);
      await nextTick();
      const timeOfOne = (performance.now() - begin) / count;
      await untilDrawn();
      count = Math.max(1, Math.floor(TIME_FOR_ROWS / timeOfOne));
    }
  }

  /** They stand among the others now, or were never put in. */
  function rowsHaveCome(): void {
    if (coming.value.length > 0) coming.value = [];
  }

  return { shownRows, rows, makeRows, rowsHaveCome };
}
