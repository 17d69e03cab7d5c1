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
    filenameWithoutExtension: dot < 0 ? filename : filename.slice(0, dot),
    extension,
    fileType: extension.toUpperCase() || "DOC",
    category,
    mimeType,
    isImage: PICTURES.includes(mimeType),
    isImageButDoNotCropOrResize: PICTURES_AS_THEY_ARE.includes(mimeType),
  };
}

/** Of a file that may have no name: then it is named after its type. */
export function lookupFileInfoBlob(file: Blob): FileInfo {
  if (file instanceof File && file.name) return lookupFileInfo(file.name);
  const type = file.type.replace(/;.*/, "");
  const extension = Object.keys(MIME_TYPES).find((key) => MIME_TYPES[key]![0] === type);
  const name = type.startsWith("video/") ? "Video" : "Image";
  return lookupFileInfo(`${name}.${extension ?? "unknown"}`);
}

function typeOf(extension: string) {
  return Object.hasOwn(MIME_TYPES, extension) ? MIME_TYPES[extension] : undefined;
}
