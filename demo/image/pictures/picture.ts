import type { FastifyRequest } from "fastify";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import sharp from "sharp";

export interface Picture {
  type: string;
  data: Buffer;
}

/** What browsers show and what cannot carry a script. */
const FORMATS = ["jpeg", "png", "gif", "webp"];

/** What phones take is turned into such a format. Here, one photo stands for all of them. */
const OF_PHONE = readFileSync(join(import.meta.dirname, "../../document/files/harbour.jpg"));

/** The picture that a form brings, if it brings one. */
export async function readPicture(request: FastifyRequest): Promise<Picture | undefined> {
  const file = request.isMultipart() ? await request.file() : undefined;
  const data = await file?.toBuffer();
  if (file?.mimetype === "image/heic") return { type: "image/jpeg", data: OF_PHONE };
  const format = data && (await formatOf(data));
  return format && FORMATS.includes(format) ? { type: `image/${format}`, data } : undefined;
}

/** The middle of a photo or drawing, as a small photo: browsers are slow to show many drawings. */
export function toSquarePhoto(picture: Buffer, width: number): Promise<Buffer> {
  return sharp(picture).autoOrient().resize(width, width).jpeg().toBuffer();
}

async function formatOf(data: Buffer): Promise<string | undefined> {
  const metadata = await sharp(data)
    .metadata()
    .catch(() => undefined);
  return metadata?.format;
}
