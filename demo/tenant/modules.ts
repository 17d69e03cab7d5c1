import type { TenantProperties } from "../../app/base/tenant/tenant-properties";

/** Which calls belong to which module of a company. */
const MODULES: [calls: RegExp, isOn: (company: TenantProperties) => unknown][] = [
  [/^\/service\/task\//, ({ taskEnabled }) => taskEnabled],
  [/^\/service\/content\/v1\/calendar/, ({ calendarEnabled }) => calendarEnabled],
  [/^\/service\/content\/v1\/map/, ({ mapEnabled }) => mapEnabled],
];

/** An app that still asks for a module that was switched off learns it by the answer. */
export const isSwitchedOff = (url: string, company: TenantProperties): boolean =>
  MODULES.some(([calls, isOn]) => calls.test(url) && !isOn(company));
