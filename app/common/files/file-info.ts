import { type FileCategory, MIME_TYPES } from "./mime-types";

/** What a file's name says of it. */
export interface FileInfo {
  filename: string;
  filenameWithoutExtension: string;
  /** In lower case, without the dot. */
  extension: string;
  /** The extension as people read it, "PDF". */
  fileType: string;
  category: FileCategory;
  mimeType: string;
  isImage: boolean;
  /** It would lose its movement, or can't be drawn. */
  isImageButDoNotCropOrResize: boolean;
}

const UNKNOWN_TYPE = "application/octet-stream";
const PICTURES = ["image/jpeg", "image/png", "image/gif", "image/webp", "image/heic"];
const PICTURES_AS_THEY_ARE = ["image/gif", "image/heic"];

/** From a file's name, in which people may write what they like: "Who? A/B.pdf". */
export function lookupFileInfo(filename: string): FileInfo {
  const dot = filename.lastIndexOf(".");
  const extension = dot < 0 ? "" : filename.slice(dot + 1).toLowerCase();
  const [mimeType, category] = typeOf(extension) ?? [UNKNOWN_TYPE, "doc"];
  return {
    filename,
    // Of ".profile" nothing else would be left.
    filenameWithoutExtension: dot <= 0 ? filename : filename.slice(0, dot),
    extension,
    fileType: extension.toUpperCase() || "DOC",
    category,
    mimeType,
    isImage: PICTURES.includes(mimeType),
    isImageButDoNotCropOrResize: PICTURES_AS_THEY_ARE.includes(mimeType),
  };
}

/** Where a file's name says nothing of it, its type does. One without a name is named after its type. */
export function lookupFileInfoBlob(file: Blob): FileInfo {
  const filename = file instanceof File ? file.name : "";
  const named = lookupFileInfo(filename);
  const type = file.type.replace(/;.*/, "");
  const extension = Object.keys(MIME_TYPES).find((key) => MIME_TYPES[key]![0] === type);
  if (filename && (named.mimeType !== UNKNOWN_TYPE || !extension)) return named;
  const name = type.startsWith("video/") ? "Video" : "Image";
  const typed = lookupFileInfo(`${name}.${extension ?? "unknown"}`);
  return filename ? { ...typed, filename, filenameWithoutExtension: filename } : typed;
}

/** What a file is called under another title: it keeps its type. */
export function nameUnder(title: string, { extension }: FileInfo): string {
  const end = extension && `.${extension}`;
  return title.toLowerCase().endsWith(end) ? title : title + end;
}

function typeOf(extension: string) {
  return Object.hasOwn(MIME_TYPES, extension) ? MIME_TYPES[extension] : undefined;
}
