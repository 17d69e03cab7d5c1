/*
 * Feeds shortened user agents to `readUserAgent` and compares kind, browser and system in one line
 * of text, so that each row reads as one expectation.
 */
import { expect, test } from "vitest";
import { readUserAgent } from "./user-agent";

const WEBKIT = "AppleWebKit/605.1.15 (KHTML, like Gecko)";
const CHROME = "AppleWebKit/537.36 (KHTML, like Gecko) Chrome/126.0.0.0";
const MAC = "Macintosh; Intel Mac OS X 10_15_7";
const IPHONE = "iPhone; CPU iPhone OS 17_4 like Mac OS X";
const ANDROID = "Linux; Android 10; K";
const DESKTOP_SAFARI = `(${MAC}) ${WEBKIT} Version/17.4 Safari/605.1.15`;

// The order of the patterns decides here: the Edge row also names Chrome, yet gives Edge. The two
// Android rows with Chrome differ only in "Mobile", which parts phone from tablet. The television
// has no kind, printed as "undefined", and its Linux has no version, hence the blank at the end.
test.each([
  [DESKTOP_SAFARI, "desktop, Safari 17.4, macOS 10.15.7"],
  [`(${MAC}) ${CHROME} Safari/537.36`, "desktop, Chrome 126.0.0.0, macOS 10.15.7"],
  [
    `(Windows NT 10.0; Win64; x64) ${CHROME} Safari/537.36 Edg/125.0`,
    "desktop, Edge 125.0, Windows 10.0",
  ],
  [
    `(${IPHONE}) ${WEBKIT} Version/17.4 Mobile/15E148 Safari/604.1`,
    "mobile, Safari 17.4, iOS 17.4",
  ],
  [
    `(${IPHONE}) ${WEBKIT} CriOS/126.0 Mobile/15E148 Safari/604.1`,
    "mobile, Chrome 126.0, iOS 17.4",
  ],
  [`(${ANDROID}) ${CHROME} Mobile Safari/537.36`, "mobile, Chrome 126.0.0.0, Android 10"],
  [`(${ANDROID}) ${CHROME} Safari/537.36`, "tablet, Chrome 126.0.0.0, Android 10"],
  ["(Android 14; Tablet; rv:127.0) Gecko/127.0 Firefox/127.0", "tablet, Firefox 127.0, Android 14"],
  [`(Web0S; Linux/SmartTV) ${CHROME} Safari/537.36`, "undefined, Chrome 126.0.0.0, Linux "],
])("Mozilla/5.0 %s", (userAgent, facts) => {
  const { kind, browser, os } = readUserAgent(`Mozilla/5.0 ${userAgent}`, 0);
  expect(`${kind}, ${browser.name} ${browser.version}, ${os.name} ${os.version}`).toBe(facts);
});

test("a Mac that can be touched is an iPad", () => {
  // The same text with 0 touch points is a desktop with macOS above; 5 is more than 1 and turns it
  // into iOS.
  const { kind, os } = readUserAgent(`Mozilla/5.0 ${DESKTOP_SAFARI}`, 5);
  expect([kind, os.name]).toEqual(["tablet", "iOS"]);
});
