import { BASE_CONFIG, Config } from "@/config";
import { openableAddress } from "@/ui/links/addresses";

/** How the page that a quick link leads to is shown. */
export type ExternalPage =
  | { kind: "frame"; address: string; sandbox?: string }
  /** A script of the network draws what its people have written there. */
  | { kind: "facebook" | "timeline"; address: string; script: string }
  /** In a window of its own. */
  | { kind: "outside"; address: string };

/** Stands before the name of a feed, in the place of an address. */
const FEED = "vlJuicerPrefix/";

const RIGHTS = [
  "allow-scripts",
  "allow-forms",
  "allow-popups",
  "allow-popups-to-escape-sandbox",
].join(" ");

/** Nothing for an address that may not open at all, such as one that would run as the app. */
export function externalPageOf(target: string): ExternalPage | undefined {
  if (isFeed(target)) return feedNamed(withoutFeedPrefix(target));
  const address = openableAddress(target);
  const url = address ? new URL(address) : undefined;
  if (!address || !url || !/^https?:$/.test(url.protocol)) return undefined;
  const { facebookScriptUrl, timelineScriptUrl } = BASE_CONFIG.settings;
  if (isOn(url, "facebook")) {
    // There, the network shows nothing in the pages of others.
    const isForIos = Config.OS.isIOS || Config.OS.isBrowserIOS;
    return ofNetwork("facebook", address, isForIos ? "" : facebookScriptUrl);
  }
  if (isOn(url, "twitter") || isOn(url, "x")) {
    return ofNetwork("timeline", address, timelineScriptUrl);
  }
  const isOwn = url.origin === location.origin;
  // Browsers put no page without encryption into one that has it.
  if (!isOwn && url.protocol === "http:") return { kind: "outside", address };
  // Browsers show no PDF in a sandbox. From where the app itself is, only a file by that name is one.
  if ((isOwn ? url.pathname : target).endsWith(".pdf")) return { kind: "frame", address };
  // A page from where the app itself is could take off its sandbox.
  return { kind: "frame", address, sandbox: isOwn ? RIGHTS : `allow-same-origin ${RIGHTS}` };
}

export function isFeed(target: string): boolean {
  return target.startsWith(FEED);
}

export const feedTarget = (name: string) => FEED + name;
export const withoutFeedPrefix = (target: string) =>
  isFeed(target) ? target.slice(FEED.length) : target;

function feedNamed(name: string): ExternalPage | undefined {
  const { socialFeedHostname } = BASE_CONFIG.settings;
  if (!socialFeedHostname || !name) return undefined;
  const address = `https://${socialFeedHostname}/api/feeds/${encodeURIComponent(name)}/iframe`;
  return { kind: "frame", address, sandbox: `allow-same-origin ${RIGHTS}` };
}

export function isOn({ hostname }: URL, network: string): boolean {
  return hostname.split(".").slice(0, -1).includes(network);
}

/** Scripts run only from the hosts that the build names. */
function ofNetwork(kind: "facebook" | "timeline", address: string, script: string): ExternalPage {
  const { outsideScriptHosts } = BASE_CONFIG.settings;
  const isKnown = URL.canParse(script) && outsideScriptHosts.includes(new URL(script).host);
  return isKnown ? { kind, address, script } : { kind: "outside", address };
}
