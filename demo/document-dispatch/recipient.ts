import type { DispatchSettings } from "../../app/common/document-dispatch/dispatch";

type Marking = Pick<DispatchSettings, "documentMarker" | "documentMarkerPrefixEnabled">;

/** What the name of a file says of its recipient: "Payroll_56789.pdf" with the marker "_" is for 56789. */
export function identifierIn(
  filename: string,
  { documentMarker: marker, documentMarkerPrefixEnabled: isBefore }: Marking,
): string | undefined {
  const name = filename.replace(/\.[^.]*$/, "");
  if (!marker) return name;
  const place = isBefore ? name.indexOf(marker) : name.lastIndexOf(marker);
  if (place < 0) return undefined;
  const identifier = isBefore ? name.slice(0, place) : name.slice(place + marker.length);
  return identifier.trim() || undefined;
}
