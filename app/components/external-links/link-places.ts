import { BASE_CONFIG } from "@/config";
import { getWebOrigin } from "@/ui/links/app-links";

/** The paths of short links, and what they mean in the app. */
const PLACES: Record<string, string> = {
  "/c": "/c",
  "/calendar": "/external/calendar",
  "/register": "/external/register",
  "/invitation/smscode": "/external/invitation",
  "/smscode": "/external/invitation",
  "/invitation": "/external/invitation",
  "/form": "/external/form",
  "/target": "/external/target",
  "/forgotpassword": "/external/forgotpassword",
};

/**
 * The address in the app to which a link from outside leads, if it leads anywhere: a short link, a link
 * to the web app, or one of the app's own scheme.
 */
export function placeOfLink(link: string): string | undefined {
  // Some mail programs hand links on as they stand in the mail.
  const address = link.replaceAll("&amp;", "&");
  const scheme = `${BASE_CONFIG.settings.customUrlScheme}:/`;
  const origin = [scheme, getWebOrigin()].find((start) => address.startsWith(`${start}/`));
  if (!origin) return undefined;

  const [route = "", fragment] = address.slice(origin.length).split("#");
  const [path = "", query = ""] = route.split("?");
  const place = PLACES[path];
  if (place) return `${place}?${query}`;
  if (origin !== scheme) return fragment;
  // So the identity provider comes back, which is waited for elsewhere.
  return path === "/" || path.startsWith("/authorize") ? undefined : route;
}
