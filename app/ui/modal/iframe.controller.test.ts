/*
 * Checks which addresses `IframeController` offers as a page for its frame: web addresses of other
 * origins, and nothing else.
 */
import { expect, test } from "vitest";
import { IframeController } from "./iframe.controller";

// `URL` adds the slash after a bare host and lowercases scheme and host, so the app's own origin
// is recognised in capitals too.
test.each([
  ["https://example.com/a?b=c#d", "https://example.com/a?b=c#d"],
  ["http://example.com", "http://example.com/"],
  ["javascript:alert(1)", undefined],
  ["data:text/html,<script>1</script>", undefined],
  ["mailto:ann@example.com", undefined],
  ["/relative", undefined],
  [`${location.origin}/i18n/json/ui-en.json`, undefined],
  [location.origin.toUpperCase(), undefined],
  [`blob:${location.origin}/1`, undefined],
])("%s is shown as %s", (href, shown) => {
  expect(new IframeController({ href }, () => {}).page?.href).toBe(shown);
});
