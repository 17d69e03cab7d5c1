import { computed, type ShallowRef } from "vue";
import { completeUrl } from "@/base/requests/complete-url";
import { onVisits } from "@/controller";

const RETRY = 10_000;

/**
 * The whole address of what an element plays while it loads. After an error it is loaded once more, but not
 * on a screen that is only kept for the next visit.
 */
export function useStreaming(
  element: Readonly<ShallowRef<HTMLMediaElement | null>>,
  src: () => string,
) {
  let retrying: ReturnType<typeof setTimeout> | undefined;
  onVisits(
    () => element.value?.error && element.value.load(),
    () => clearTimeout(retrying),
  );
  return {
    address: computed(() => completeUrl(src())),
    retryLater() {
      clearTimeout(retrying);
      retrying = setTimeout(() => element.value?.isConnected && element.value.load(), RETRY);
    },
  };
}
