import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { isOwnBackEnd } from "./base-url";
import { HttpClient } from "./http-client";

/**
 * An address for elements that load by themselves, such as players: they can't send headers, so what the
 * back end wants to know stands in the address. Other hosts are told nothing.
 */
export function completeUrl(address: string): string {
  if (!isOwnBackEnd(address)) return address;
  const url = new URL(address);
  const headers = {
    ...inject(HttpClient).defaultHeaders,
    "X-AUTH-TOKEN": inject(UserService).getToken(),
  };
  for (const [name, value] of Object.entries(headers)) {
    if (value && name.startsWith("X-")) url.searchParams.set(name, value);
  }
  return url.href;
}
