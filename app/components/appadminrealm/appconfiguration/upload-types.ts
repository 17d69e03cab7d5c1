/** The types of files that a company can allow, in the order of the choice. Their names are the same in every language. */
export const UPLOAD_TYPES = [
  { value: "text/plain", description: "Text" },
  { value: "text/csv", description: "CSV" },
  { value: "application/pdf", description: "PDF" },
  { value: "application/rtf", description: "Rich Text Format (RTF)" },
  { value: "application/zip", description: "ZIP" },
  { value: "application/msword", description: "Microsoft Word" },
  {
    value: "application/vnd.openxmlformats-officedocument.wordprocessingml.document",
    description: "Microsoft Word (OpenXML)",
  },
  { value: "application/vnd.ms-excel", description: "Microsoft Excel" },
  {
    value: "application/vnd.openxmlformats-officedocument.spreadsheetml.sheet",
    description: "Microsoft Excel (OpenXML)",
  },
  { value: "application/vnd.ms-powerpoint", description: "Microsoft Powerpoint" },
  {
    value: "application/vnd.openxmlformats-officedocument.presentationml.presentation",
    description: "Microsoft Powerpoint (OpenXML)",
  },
  { value: "audio/mpeg", description: "MP3 audio" },
  { value: "audio/mp4", description: "MP4 audio" },
  { value: "audio/vnd.wave", description: "WAV" },
  { value: "video/x-msvideo", description: "AVI" },
  { value: "video/mp4", description: "MP4" },
  { value: "video/quicktime", description: "QuickTime (mov)" },
  { value: "image/gif", description: "GIF" },
  { value: "image/heic", description: "HEIF / HEIC" },
  { value: "image/jpeg", description: "JPEG" },
  { value: "image/png", description: "PNG" },
  { value: "image/webp", description: "WEBP" },
];
