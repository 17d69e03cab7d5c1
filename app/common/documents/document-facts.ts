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

/** "84 KB", "1.2 MB" */
export function describeSize(bytes: number): string {
  const kilobytes = bytes / 1024;
  const isLarge = kilobytes >= 1024;
  const digits = isLarge ? 1 : 0;
  const size = (isLarge ? kilobytes / 1024 : kilobytes).toLocaleString(dateLanguage.value, {
    style: "unit",
    unit: isLarge ? "megabyte" : "kilobyte",
    minimumFractionDigits: digits,
    maximumFractionDigits: digits,
  });
  return size.replace("kB", "KB");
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
