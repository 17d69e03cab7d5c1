import {
  mdiFileDocumentOutline,
  mdiFileExcelBox,
  mdiFileImageOutline,
  mdiFileMusicOutline,
  mdiFilePdfBox,
  mdiFilePowerpointBox,
  mdiFileVideoOutline,
  mdiFileWordBox,
  mdiFolderZipOutline,
} from "@quasar/extras/mdi-v7";
import { dateLanguage } from "@/base/language/date-locales";
import type { UiLanguage } from "@/base/language/languages";
import { writeNumber } from "@/base/language/numbers";
import { lookupFileInfo } from "@/common/files/file-info";
import type { FileCategory } from "@/common/files/mime-types";
import type { DocumentFlags, DocumentMetadata } from "./document";

export const FILE_ICONS: Record<FileCategory, string> = {
  doc: mdiFileDocumentOutline,
  pdf: mdiFilePdfBox,
  word: mdiFileWordBox,
  excel: mdiFileExcelBox,
  powerpoint: mdiFilePowerpointBox,
  archive: mdiFolderZipOutline,
  image: mdiFileImageOutline,
  audio: mdiFileMusicOutline,
  video: mdiFileVideoOutline,
};

const ONE_DECIMAL = { minimumFractionDigits: 1, maximumFractionDigits: 1 };

/** Browsers know these signs, too, but slow phones need a tenth of a second to look them up. */
const SIZE_SIGNS: Partial<Record<UiLanguage, [kilobyte: string, megabyte: string]>> = {
  fr: ["ko", "Mo"],
  ru: ["кБ", "МБ"],
  uk: ["кБ", "МБ"],
};

/** "84 KB", "1,024 KB", "1.2 MB" */
export function describeSize(bytes: number): string {
  const kilobytes = bytes / 1024;
  const [kilobyte, megabyte] = SIZE_SIGNS[dateLanguage.value] ?? ["KB", "MB"];
  if (kilobytes < 1024) return `${writeNumber(Math.round(kilobytes))} ${kilobyte}`;
  return `${writeNumber(kilobytes / 1024, ONE_DECIMAL)} ${megabyte}`;
}

/** What is asked of its readers: lists of all files have it in `meta` only. */
export function flagsOf(document: DocumentMetadata): DocumentFlags {
  const { meta } = document;
  return meta ? { ...document, ...meta, active: meta.active ?? document.active ?? true } : document;
}

export function shouldBeOpened(document: DocumentMetadata): boolean {
  const { active, important, currentUserRead } = flagsOf(document);
  return Boolean(active && important && !currentUserRead);
}

/** Nothing of a protected file is to be seen before somebody opens it. */
const isProtected = ({ meta }: DocumentMetadata) => Boolean(meta?.documentProtected);

export const isPicture = (document: DocumentMetadata) =>
  lookupFileInfo(document.filename).isImage && !isProtected(document);

export const isPlayable = (document: DocumentMetadata) =>
  ["video", "audio"].includes(lookupFileInfo(document.filename).category) && !isProtected(document);

/** Pictures and videos, which speak for themselves. */
export const isVisual = (document: DocumentMetadata) =>
  isPicture(document) ||
  (isPlayable(document) && lookupFileInfo(document.filename).category === "video");
