import dayjs from "dayjs";
import { writeNumber } from "@/base/language/numbers";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { AppSystemService } from "@/base/tenant/app-system.service";
import type { CustomFieldConfig } from "@/base/tenant/tenant-properties";
import type { Position } from "@/common/places/camera";
import { readProfilePlace } from "@/common/places/profile-place";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import { isWebAddress } from "@/ui/links/addresses";
import { toMailAddress, VlOpenUrlService } from "@/ui/links/vl-open-url.service";
import { appliesTo, chosenIds, type ProfileValues } from "./profile-values";

/** A value of a profile field, as people read it. */
export interface ShownValue {
  text: string;
  /** Where a tap on it leads. */
  address?: string;
  /** The address is that of a page, which phones show over the app. */
  isPage?: true;
  imageUrl?: string;
  /** Shows on a map. */
  place?: Position;
  /** The company no longer offers it. */
  isUnknown?: true;
}

/** What a profile shows in one of its fields: nothing when it is empty or not for the viewer. */
export function shownValues(
  profile: ProfileValues,
  field: CustomFieldConfig,
  isUserHimself: boolean,
): ShownValue[] {
  const isForViewer = inject(AppSystemService).isProtectedButAllowedForCurrentUser(
    field.readProtection,
    isUserHimself,
  );
  const valueOf = (fieldId: string) => profile[`custom${fieldId}`];
  if (!isForViewer || !appliesTo(field, valueOf)) return [];
  return readValue(valueOf(field.customFieldId), field);
}

/** A stored value as people read it. */
export function readValue(value: string | undefined, field: CustomFieldConfig): ShownValue[] {
  return value ? readers[field.type](value, field) : [];
}

const asTyped = (text: string) => [{ text }];

const readers: Record<
  CustomFieldConfig["type"],
  (value: string, field: CustomFieldConfig) => ShownValue[]
> = {
  text: asTyped,
  "qr-code": asTyped,
  number: (value) => [{ text: formatNumber(value) }],
  date: (value) => [{ text: formatDate(value) }],
  email: (value) => [{ text: value, address: toMailAddress({ to: value }) }],
  // Some write down an e-mail address at which they are reached.
  tel: (value) => [
    { text: value, address: value.includes("@") ? toMailAddress({ to: value }) : `tel:${value}` },
  ],
  url: (value) => [
    isWebAddress(value) ? { text: value, address: value, isPage: true } : { text: value },
  ],
  "multi-select": readChoices,
  "longitude-latitude": readPlace,
};

function formatDate(value: string): string {
  return dayjs(value).isValid() ? inject(VlDateFormatService).format(value, "l") : value;
}

function formatNumber(value: string): string {
  const number = Number(value);
  return Number.isNaN(number) ? value : writeNumber(number, { maximumFractionDigits: 20 });
}

function readChoices(value: string, { multiSelectAttributes }: CustomFieldConfig): ShownValue[] {
  const offered = new Map(multiSelectAttributes?.map((one) => [one.multiSelectAttributeId, one]));
  const position = (id: string) => offered.get(id)?.position ?? 0;
  const language = inject(VlLanguageService);
  return chosenIds(value)
    .toSorted((a, b) => position(a) - position(b))
    .map((id) => {
      const { names, imageUrls } = offered.get(id) ?? {};
      const text = language.getLanguageContentViaContainer(names);
      if (!text) return { text: `Unknown value '${id}'`, isUnknown: true };
      const imageUrl = language.getLanguageContentViaContainer(imageUrls);
      return imageUrl ? { text, imageUrl } : { text };
    });
}

function readPlace(value: string): ShownValue[] {
  const place = readProfilePlace(value);
  if (!place) {
    // The value would tell the log where somebody lives.
    vlRemoteLogger.error("ShownValues: A place cannot be read");
    return [];
  }
  const { displayName, latitude, longitude } = place;
  const address = inject(VlOpenUrlService).generateGoogleMapsUrlWithLatLng(latitude, longitude);
  return [{ text: displayName, address, place: { latitude, longitude } }];
}
