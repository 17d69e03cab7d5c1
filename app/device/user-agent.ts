interface Named {
  name: string;
  version: string;
}

interface UserAgentFacts {
  browser: Named;
  os: Named;
  /** A television or a games console is of no kind. */
  kind?: "mobile" | "tablet" | "desktop";
}

/** Where several fit, the first counts: most browsers also name the one that they are made from. */
const BROWSERS = {
  Edge: /Edg(?:A|iOS)?\/([\d.]+)/,
  Opera: /OPR\/([\d.]+)/,
  "Samsung Internet": /SamsungBrowser\/([\d.]+)/,
  Firefox: /(?:Firefox|FxiOS)\/([\d.]+)/,
  Chrome: /(?:Chrome|CriOS)\/([\d.]+)/,
  Safari: /Version\/([\d.]+) (?:Mobile\/\S+ )?Safari/,
};

const SYSTEMS = {
  iOS: /(?:iPhone|iPad|iPod).* OS ([\d_]+)/,
  Android: /Android ([\d.]+)/,
  Windows: /Windows NT ([\d.]+)/,
  macOS: /Mac OS X ([\d_]+)/,
  Linux: /Linux/,
};

/** What a browser tells of itself. */
export function readUserAgent(userAgent: string, touchPoints: number): UserAgentFacts {
  let os = firstMatch(SYSTEMS, userAgent);
  // An iPad calls itself a Mac, and no Mac has a touch screen.
  if (os.name === "macOS" && touchPoints > 1) os = { name: "iOS", version: "" };
  return { browser: firstMatch(BROWSERS, userAgent), os, kind: kindOf(userAgent, os.name) };
}

function firstMatch(patterns: Record<string, RegExp>, userAgent: string): Named {
  for (const [name, pattern] of Object.entries(patterns)) {
    const match = pattern.exec(userAgent);
    if (match) return { name, version: match[1]?.replaceAll("_", ".") ?? "" };
  }
  return { name: "", version: "" };
}

function kindOf(userAgent: string, system: string): UserAgentFacts["kind"] {
  if (/TV|Web0S|PlayStation|Xbox|Nintendo/.test(userAgent)) return undefined;
  if (/Mobi/.test(userAgent) && !/iPad/.test(userAgent)) return "mobile";
  return system === "iOS" || system === "Android" ? "tablet" : "desktop";
}
