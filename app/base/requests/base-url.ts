import { ENV } from "@/config";
import { serviceRoot } from "./service-root";

const root = (service: string) => serviceRoot(ENV.baseurl, service);

/** The root of every back-end service. */
export const BaseUrl = {
  ai: root("ai"),
  authentication: root("authentication"),
  badge: root("badge"),
  content: root("content"),
  document: root("document"),
  event: root("event"),
  flow: root("flow"),
  group: root("group"),
  image: root("image"),
  message: root("message"),
  messageWebsocket: `${ENV.baseurlMessagesWebsocket}/`,
  registration: root("registration"),
  report: root("report"),
  task: root("task"),
  tenant: root("tenant"),
  user: root("user"),
};

const restRoot = new URL("service/", `${ENV.baseurl}/`);

/** Whether an address is one of our own back end: only there the sign-in token goes and counts. */
export function isOwnBackEnd(address: string): boolean {
  if (!/^https?:/i.test(address)) return false;
  const url = URL.canParse(address) ? new URL(address) : undefined;
  return url?.origin === restRoot.origin && url.pathname.startsWith(restRoot.pathname);
}
