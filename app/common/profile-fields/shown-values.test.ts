/*
 * Checks what `shownValues` makes of a single field and record: first the reading of each type of
 * value, then who gets to see it. `show` completes a partial field to a text field with the id 1,
 * so `custom1` holds the value and `custom2` that of the field on which it may depend. The viewer
 * has no role, so a protected field depends on whether the profile is their own.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import type { CustomFieldConfig } from "@/base/tenant/tenant-properties";
import type { User } from "@/common/users/user";
import { provide } from "@/registry";
import { shownValues } from "./shown-values";

beforeEach(() => {
  vi.useFakeTimers();
  provide(UserService, {
    signedIn: () => true,
    hasRoleAdmin: () => false,
    hasRoleAdminOrSuperior: () => false,
  });
});

const attribute = (id: string, position: number) => ({
  multiSelectAttributeId: id,
  position,
  names: { en: `Value ${id}` },
});
/**
 * Position and order of listing differ, so 12 stands before 3 only if the positions are followed.
 */
const multiSelectAttributes = [attribute("3", 2), attribute("12", 1)];

function show(field: Partial<CustomFieldConfig>, user: Partial<User>, isUserHimself = false) {
  const config = { customFieldId: "1", type: "text", ...field } as CustomFieldConfig;
  return shownValues(user as User, config, isUserHimself);
}

// Dates and web addresses that cannot be read as such fall back to plain text, whereas an
// unreadable place shows nothing. Of the choices 3,12,99 the last is not offered and counts as
// position 0, so it comes before 12 at 1 and 3 at 2. In the mail address the question mark is
// encoded, so the rest cannot act as a further recipient.
test.each<[CustomFieldConfig["type"], string, ReturnType<typeof show>]>([
  ["text", "<b>x</b>", [{ text: "<b>x</b>" }]],
  ["text", "", []],
  ["number", "1234.5678", [{ text: "1,234.5678" }]],
  ["date", "1990-06-04", [{ text: "6/4/1990" }]],
  ["date", "4.6. or so", [{ text: "4.6. or so" }]],
  [
    "email",
    "a@b.com?cc=c@d.com",
    [{ text: "a@b.com?cc=c@d.com", address: "mailto:a@b.com%3Fcc%3Dc@d.com" }],
  ],
  ["tel", "+49 40 1", [{ text: "+49 40 1", address: "tel:+49 40 1" }]],
  ["tel", "a@b.example", [{ text: "a@b.example", address: "mailto:a@b.example" }]],
  [
    "url",
    "https://a.com/b",
    [{ text: "https://a.com/b", address: "https://a.com/b", isPage: true }],
  ],
  ["url", "javascript:alert(1)", [{ text: "javascript:alert(1)" }]],
  [
    "multi-select",
    "3,12,99",
    [{ text: "Unknown value '99'", isUnknown: true }, { text: "Value 12" }, { text: "Value 3" }],
  ],
  [
    "longitude-latitude",
    '{"displayName":"Port","latitude":53.5,"longitude":10}',
    [
      {
        text: "Port",
        address: "http://maps.example/maps/place/53.5,10",
        place: { latitude: 53.5, longitude: 10 },
      },
    ],
  ],
  ["longitude-latitude", "Port", []],
])("a %s with %j", (type, value, shown) => {
  expect(show({ type, multiSelectAttributes }, { custom1: value })).toEqual(shown);
});

const own: Partial<CustomFieldConfig> = { readProtection: ["ADMIN_AND_SELF"] };
/** Only for who has chosen the value 1 in field 2. */
const dependent: Partial<CustomFieldConfig> = { visibility: { "2": ["1"] } };

// The value 12 contains the digit 1 but is not the id 1, so it does not open the dependent field;
// 1,12 does. Where nothing is chosen, there is no id to match.
test.each([
  { name: "one's own", field: own, isOwn: true, isShown: true },
  { name: "somebody's own", field: own, isShown: false },
  { name: "a dependent", field: dependent, chosen: "1,12", isShown: true },
  { name: "a dependent", field: dependent, chosen: "12", isShown: false },
  { name: "a dependent", field: dependent, isShown: false },
])("$name field with $chosen chosen shows: $isShown", ({ field, isOwn, chosen, isShown }) => {
  expect(show(field, { custom1: "x", custom2: chosen }, isOwn)).toHaveLength(isShown ? 1 : 0);
});
