export interface UserAgentFacts {
  /** A television or a games console is of no kind. */
  kind?: "mobile" | "tablet" | "desktop";
  system?: "ios" | "android";
  isSafari: boolean;
}

/** What a browser tells of itself, as far as the app asks for it. */
export function readUserAgent(userAgent: string, touchPoints: number): UserAgentFacts {
  // An iPad calls itself a Macintosh, which has no touch screen.
  const isIpad = /iPad/.test(userAgent) || (/Macintosh/.test(userAgent) && touchPoints > 1);
  const isAndroid = /Android/.test(userAgent);
  return {
    kind: kindOf(userAgent, isIpad, isAndroid),
    system: isIpad || /iPhone|iPod/.test(userAgent) ? "ios" : isAndroid ? "android" : undefined,
    isSafari: /Version\/\S+ (Mobile\/\S+ )?Safari/.test(userAgent),
  };
}

function kindOf(userAgent: string, isIpad: boolean, isAndroid: boolean): UserAgentFacts["kind"] {
  if (/TV|Web0S|PlayStation|Xbox|Nintendo/.test(userAgent)) return undefined;
  if (isIpad || /Tablet/.test(userAgent)) return "tablet";
  if (/Mobi/.test(userAgent)) return "mobile";
  return isAndroid ? "tablet" : "desktop";
}
