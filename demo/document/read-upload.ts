/*
 * Reads a multipart form to its end, keeps the last file and the "meta" field in whichever order
 * they come, and returns undefined without a file to store.
 */
import type { FastifyRequest } from "fastify";
import type { DocumentDetails } from "../../app/common/documents/document-data.service";

/** The file of a form, with what is said of it. */
export async function readUpload(request: FastifyRequest) {
  if (!request.isMultipart()) return undefined;
  let details: DocumentDetails = {};
  let file: { filename: string; data: Buffer } | undefined;
  for await (const part of request.parts()) {
    if (part.type === "file") {
      file = { filename: decodeURIComponent(part.filename), data: await part.toBuffer() };
    } else if (part.fieldname === "meta")
      details = JSON.parse(String(part.value)) as DocumentDetails;
  }
  // A file of zero bytes counts as no file.
  if (!file?.data.length) return undefined;
  return { ...file, details: { ...details, active: details.important } };
}
