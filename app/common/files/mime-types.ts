/** What a file is shown as. */
export type FileCategory =
  "doc" | "pdf" | "word" | "excel" | "powerpoint" | "archive" | "image" | "audio" | "video";

/** By extension. Where several share a MIME type, the usual one comes first. */
export const MIME_TYPES: Record<string, [mimeType: string, category: FileCategory]> = {
  jpg: ["image/jpeg", "image"],
  jpeg: ["image/jpeg", "image"],
  jpe: ["image/jpeg", "image"],
  png: ["image/png", "image"],
  gif: ["image/gif", "image"],
  webp: ["image/webp", "image"],
  heic: ["image/heic", "image"],
  heif: ["image/heif", "image"],
  svg: ["image/svg+xml", "image"],
  bmp: ["image/bmp", "image"],
  tif: ["image/tiff", "image"],
  tiff: ["image/tiff", "image"],

  pdf: ["application/pdf", "pdf"],
  txt: ["text/plain", "doc"],
  csv: ["text/csv", "excel"],
  rtf: ["application/rtf", "word"],
  doc: ["application/msword", "word"],
  docx: ["application/vnd.openxmlformats-officedocument.wordprocessingml.document", "word"],
  odt: ["application/vnd.oasis.opendocument.text", "word"],
  xls: ["application/vnd.ms-excel", "excel"],
  xlsx: ["application/vnd.openxmlformats-officedocument.spreadsheetml.sheet", "excel"],
  ods: ["application/vnd.oasis.opendocument.spreadsheet", "excel"],
  ppt: ["application/vnd.ms-powerpoint", "powerpoint"],
  pptx: ["application/vnd.openxmlformats-officedocument.presentationml.presentation", "powerpoint"],
  odp: ["application/vnd.oasis.opendocument.presentation", "powerpoint"],

  zip: ["application/zip", "archive"],
  "7z": ["application/x-7z-compressed", "archive"],
  rar: ["application/vnd.rar", "archive"],
  tar: ["application/x-tar", "archive"],
  gz: ["application/gzip", "archive"],

  mp4: ["video/mp4", "video"],
  m4v: ["video/x-m4v", "video"],
  mov: ["video/quicktime", "video"],
  webm: ["video/webm", "video"],
  avi: ["video/x-msvideo", "video"],
  mkv: ["video/x-matroska", "video"],
  "3gp": ["video/3gpp", "video"],

  mp3: ["audio/mpeg", "audio"],
  m4a: ["audio/mp4", "audio"],
  aac: ["audio/aac", "audio"],
  wav: ["audio/wav", "audio"],
  ogg: ["audio/ogg", "audio"],
  oga: ["audio/ogg", "audio"],
  weba: ["audio/webm", "audio"],
  flac: ["audio/flac", "audio"],
};
