/** In milliseconds, from when the page is to be drawn: one that nobody looks at is not drawn at all. */
const AT_MOST = 300;

/** Resolves when people see what the page has become. */
export function untilDrawn(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve));
    // Counted from the end of the present task, which may itself take that long.
    setTimeout(() => setTimeout(resolve, AT_MOST));
  });
}
