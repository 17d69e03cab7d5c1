import { nextTick } from "vue";

/** For a change above an element that is about to be drawn: the element stays where it is under the finger. */
export async function stayInPlace(
  element: Element,
  scroller = document.scrollingElement!,
): Promise<void> {
  const top = () => element.getBoundingClientRect().top;
  const before = top();
  await nextTick();
  scroller.scrollTop += top() - before;
}
