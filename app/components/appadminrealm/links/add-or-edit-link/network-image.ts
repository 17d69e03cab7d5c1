import type { NetworkImage } from "@/common/images/default-image.service";
import { isOn } from "@/common/links/external-page";

/** What stands in the names of their hosts, and the picture that goes with it. */
const NETWORKS: [host: string, image: NetworkImage][] = [
  ["facebook", "facebook"],
  ["instagram", "instagram"],
  ["linkedin", "linkedin"],
  ["twitter", "x"],
  ["x", "x"],
  ["xing", "xing"],
  ["youtube", "youtube"],
];

/** The picture of the first network to which one of the addresses leads. */
export function networkImageFor(addresses: readonly string[]): NetworkImage | undefined {
  const urls = addresses.filter((address) => URL.canParse(address)).map((one) => new URL(one));
  return NETWORKS.find(([host]) => urls.some((url) => isOn(url, host)))?.[1];
}
