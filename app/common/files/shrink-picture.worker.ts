import { type PictureSize, shrinkPicture } from "./shrink-picture";

/** Answers a picture that can't be read with nothing. */
addEventListener(
  "message",
  async ({ data }: MessageEvent<{ picture: Blob; most: PictureSize }>) => {
    postMessage(await shrinkPicture(data.picture, data.most).catch(() => undefined));
  },
);
