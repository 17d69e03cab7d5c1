import type { TenantProperties } from "../../app/base/tenant/tenant-properties";

type Company = TenantProperties;

const hasGroups = (company: Company) => company.groupEnabled || company.rapidGroupEnabled;

/** Where the calls of a module begin, and who has it. The first line that fits holds. */
const MODULES: [address: string, isOn: (company: Company) => boolean | undefined][] = [
  ["task/", ({ taskEnabled }) => taskEnabled],
  ["content/v1/calendar", ({ calendarEnabled }) => calendarEnabled],
  ["content/v1/mapview", ({ mapEnabled }) => mapEnabled],
  ["flow/v1/dispatch", ({ documentDispatchEnabled }) => documentDispatchEnabled],
  [
    "flow/",
    ({ formEnabled, campaignEnabled, surveyEnabled }) =>
      formEnabled || campaignEnabled || surveyEnabled,
  ],
  ["group/", hasGroups],
  ["event/", hasGroups],
  ["message/v1/group", hasGroups],
];

/** An app that still asks for what its company has switched off learns it by the answer. */
export function isSwitchedOff(url: string, company: Company): boolean {
  const module = MODULES.find(([address]) => url.startsWith(`/service/${address}`));
  return module !== undefined && !module[1](company);
}
