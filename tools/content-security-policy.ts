import { createHash } from "node:crypto";
import type { BuildSettings } from "./build-settings";

/**
 * What the page may load, and from where. Code comes only from its own origin and from the outside
 * hosts of the build; of what stands in the page itself, only what was built into it runs. Pictures,
 * films and frames come from wherever people link to; their texts carry colours and sizes, so styles
 * may stand in the page.
 */
export function contentSecurityPolicy(html: string, { ENV, BASE_CONFIG }: BuildSettings): string {
  const builtIn = [...html.matchAll(/<script>(.*?)<\/script>/gs)].map(([, code]) => hashOf(code!));
  const backEnd = [ENV.baseurl, ENV.baseurlMessagesWebsocket, ENV.errorReportUrl].flatMap(originOf);
  const outside = BASE_CONFIG.settings.outsideScriptHosts.map((host) => `https://${host}`);
  const policy = {
    "default-src": ["'self'"],
    "script-src": ["'self'", ...builtIn, ...outside],
    // Large files are packed beside the page, by code that the page itself hands over.
    "worker-src": ["'self'", "blob:"],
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

function hashOf(code: string): string {
  return `'sha256-${createHash("sha256").update(code).digest("base64")}'`;
}
