import type { FastifyRequest } from "fastify";

export interface Picture {
  type: string;
  data: Buffer;
}

/** What browsers show and what cannot carry a script. */
const TYPES = ["image/jpeg", "image/png", "image/gif", "image/webp"];

/** The picture that a form brings, if it brings one. */
export async function readPicture(request: FastifyRequest): Promise<Picture | undefined> {
  const file = request.isMultipart() ? await request.file() : undefined;
  if (!file) return undefined;
  const picture = { type: file.mimetype, data: await file.toBuffer() };
  return TYPES.includes(picture.type) ? picture : undefined;
}
