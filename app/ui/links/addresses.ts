/** No other address is ever opened: one with a script in it, or one that belongs to another app. */
const SCHEMES = ["http:", "https:", "mailto:", "tel:"];

/**
 * An address as it is opened, or nothing for one that is not. What a browser cannot take is encoded;
 * what is encoded already, and a lone "%", stay as they are.
 */
export function openableAddress(address: string): string | undefined {
  const url = URL.canParse(address) ? new URL(address) : undefined;
  return url && SCHEMES.includes(url.protocol) ? url.href : undefined;
}

/** Of a web page, as people are to type it. */
export function isAbsoluteUrl(text: string): boolean {
  return /^https?:\/\/[^/\s]+\S*$/i.test(text) && URL.canParse(text);
}

export function isWebAddress(address: string): boolean {
  return /^https?:/i.test(address);
}
