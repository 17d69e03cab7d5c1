import { expect, test } from "vitest";
import { readUserAgent } from "./user-agent";

const WEBKIT = "AppleWebKit/605.1.15 (KHTML, like Gecko)";
const MAC = "Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)";
const IPHONE = "Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X)";
const CHROME = "AppleWebKit/537.36 (KHTML, like Gecko) Chrome/126.0.0.0";

test.each([
  ["Safari, Mac", `${MAC} ${WEBKIT} Version/17.4 Safari/605.1.15`, 0, "desktop", undefined, true],
  ["Safari, iPad", `${MAC} ${WEBKIT} Version/17.4 Safari/605.1.15`, 5, "tablet", "ios", true],
  [
    "Safari, iPhone",
    `${IPHONE} ${WEBKIT} Version/17.4 Mobile/15E148 Safari/604.1`,
    5,
    "mobile",
    "ios",
    true,
  ],
  [
    "Chrome, iPhone",
    `${IPHONE} ${WEBKIT} CriOS/126.0 Mobile/15E148 Safari/604.1`,
    5,
    "mobile",
    "ios",
    false,
  ],
  ["Chrome, Mac", `${MAC} ${CHROME} Safari/537.36`, 0, "desktop", undefined, false],
  [
    "Edge, Windows with a touch screen",
    `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${CHROME} Safari/537.36 Edg/126.0.0.0`,
    10,
    "desktop",
    undefined,
    false,
  ],
  [
    "Chrome, Android phone",
    `Mozilla/5.0 (Linux; Android 10; K) ${CHROME} Mobile Safari/537.36`,
    5,
    "mobile",
    "android",
    false,
  ],
  [
    "Chrome, Android tablet",
    `Mozilla/5.0 (Linux; Android 10; K) ${CHROME} Safari/537.36`,
    5,
    "tablet",
    "android",
    false,
  ],
  [
    "Firefox, Android tablet",
    "Mozilla/5.0 (Android 14; Tablet; rv:127.0) Gecko/127.0 Firefox/127.0",
    5,
    "tablet",
    "android",
    false,
  ],
  [
    "a television",
    `Mozilla/5.0 (Web0S; Linux/SmartTV) ${CHROME} Safari/537.36`,
    0,
    undefined,
    undefined,
    false,
  ],
])("%s", (_, userAgent, touchPoints, kind, system, isSafari) => {
  expect(readUserAgent(userAgent, touchPoints)).toEqual({ kind, system, isSafari });
});
