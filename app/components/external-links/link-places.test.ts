/*
 * Runs placeOfLink over a table of links, from the web address and from the app's own scheme, each
 * with the place it leads to, or undefined where it leads nowhere.
 */
import { expect, test } from "vitest";
import { BASE_CONFIG } from "@/config";
import { placeOfLink } from "./link-places";

const { customUrlScheme, webappHostname } = BASE_CONFIG.settings;
/**
 * Ends in a single slash because the paths below bring the second one.
 */
const APP = `${customUrlScheme}:/`;
const WEB = `https://${webappHostname}`;

test.each([
  [`${WEB}/invitation/smscode?code=ABC123`, "/external/invitation?code=ABC123"],
  [`${APP}/c?c=ABC123`, "/c?c=ABC123"],
  [`${APP}/calendar?eventId=5`, "/external/calendar?eventId=5"],
  [`${WEB}/#/external/form?formId=7&amp;t=corvane`, "/external/form?formId=7&t=corvane"],
  [`${APP}/group/events?groupId=3`, "/group/events?groupId=3"],
  [`${APP}/`, undefined],
  [`${APP}/authorize?code=1`, undefined],
  [`${WEB}/anything`, undefined],
  [`${WEB}.evil.example/#/external/form?formId=7`, undefined],
  ["https://elsewhere.example/#/dashboard", undefined],
])("%s leads to %s", (link, place) => {
  expect(placeOfLink(link)).toBe(place);
});
