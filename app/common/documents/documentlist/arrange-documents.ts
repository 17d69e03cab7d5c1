import { dateLanguage } from "@/base/language/date-locales";
import { inOrder } from "@/base/utils/in-order";
import type { DocumentMetadata } from "../document";
import { isPicture, isVisual } from "../document-facts";

interface Arranged {
  /** What is seen in a grid, the videos first. */
  tiles: DocumentMetadata[];
  lines: DocumentMetadata[];
}

/** The newest is first; below a grid, files stand by name, with their numbers as numbers. */
export function arrangeDocuments(
  documents: readonly DocumentMetadata[],
  { withGrid, isSorted }: { withGrid?: boolean; isSorted?: boolean },
): Arranged {
  const byDate = isSorted ? [...documents] : documents.toSorted(newestFirst);
  if (!withGrid) return { tiles: [], lines: byDate };
  const visuals = byDate.filter(isVisual);
  const videos = visuals.filter((document) => !isPicture(document));
  const others = documents.filter((document) => !isVisual(document));
  return {
    tiles: [...videos, ...visuals.filter(isPicture)],
    lines: isSorted ? others : inNameOrder(others),
  };
}

const newestFirst = (one: DocumentMetadata, other: DocumentMetadata) =>
  inOrder(other.uploadAt, one.uploadAt);

function inNameOrder(documents: DocumentMetadata[]): DocumentMetadata[] {
  // To make what compares them takes longer than to compare a hundred names.
  if (documents.length < 2) return documents;
  const { compare } = new Intl.Collator(dateLanguage.value, { numeric: true });
  return documents.toSorted((one, other) => compare(one.filename, other.filename));
}
