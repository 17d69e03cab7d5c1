/**
 * Phones make links of what looks like a phone number, and a tap on somebody would call a number in the
 * name. They leave that until the answered function is called.
 */
export function withoutPhoneLinks(): () => void {
  const wish = document.createElement("meta");
  wish.name = "format-detection";
  wish.content = "telephone=no";
  document.head.append(wish);
  return () => wish.remove();
}
