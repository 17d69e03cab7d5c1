import type { TenantProperties } from "../../app/base/tenant/tenant-properties";

/** An app that still asks for the tasks of a company that has switched them off learns it by the answer. */
export const isSwitchedOff = (url: string, { taskEnabled }: TenantProperties): boolean =>
  !taskEnabled && url.startsWith("/service/task/");
