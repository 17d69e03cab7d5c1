import type { BuildSettings } from "./build-settings";

/**
 * What the page may load, and from where: code only from its own origin and from the outside hosts of
 * the build, and no code that stands in a text. Pictures, films and frames come from wherever people
 * link to; their texts carry colours and sizes, so styles may stand in the page.
 */
export function contentSecurityPolicy({ ENV, BASE_CONFIG }: BuildSettings): string {
  const backEnd = [ENV.baseurl, ENV.baseurlMessagesWebsocket, ENV.errorReportUrl].flatMap(originOf);
  const outside = BASE_CONFIG.settings.outsideScriptHosts.map((host) => `https://${host}`);
  const policy = {
    "default-src": ["'self'"],
    "script-src": ["'self'", ...outside],
    "style-src": ["'self'", "'unsafe-inline'", ...outside],
    "font-src": ["'self'", "data:", ...outside],
    "connect-src": ["'self'", "blob:", "data:", ...backEnd, ...outside],
    "img-src": ["'self'", "blob:", "data:", "https:", ...backEnd],
    "media-src": ["'self'", "blob:", "data:", "https:", ...backEnd],
    "frame-src": ["'self'", "blob:", "https:"],
    "object-src": ["'none'"],
    "base-uri": ["'none'"],
    "form-action": ["'self'"],
  };
  return Object.entries(policy)
    .map(([directive, sources]) => `${directive} ${sources.join(" ")}`)
    .join("; ");
}

function originOf(address: string): string[] {
  return address ? [new URL(address).origin] : [];
}
