/** In milliseconds: a page that nobody looks at is not drawn at all. */
const AT_MOST = 300;

/** Resolves when people see what the page has become. */
export function untilDrawn(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve));
    setTimeout(resolve, AT_MOST);
  });
}
