import { computed, onBeforeUnmount, type ShallowRef } from "vue";
import { completeUrl } from "@/base/requests/complete-url";

const RETRY = 10_000;

/** The whole address of what an element plays while it loads. After an error it is loaded once more. */
export function useStreaming(
  element: Readonly<ShallowRef<HTMLMediaElement | null>>,
  src: () => string,
) {
  let retrying: ReturnType<typeof setTimeout> | undefined;
  onBeforeUnmount(() => clearTimeout(retrying));
  return {
    address: computed(() => completeUrl(src())),
    retryLater() {
      clearTimeout(retrying);
      retrying = setTimeout(() => element.value?.load(), RETRY);
    },
  };
}
