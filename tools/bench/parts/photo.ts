import { toSmallPicture } from "@/common/files/small-picture";
import { longestTaskWhile } from "../longest-task-while";

/** Answers the longest task of the page while a photo of 12 megapixels is made small. */
export async function shrinkPhoto(): Promise<number> {
  const photo = await makePhoto();
  return longestTaskWhile(async () => {
    const small = await toSmallPicture(photo);
    if (small.size >= photo.size) throw new Error("The photo is as large as before");
  });
}

async function makePhoto(): Promise<File> {
  const canvas = new OffscreenCanvas(4000, 3000);
  const drawing = canvas.getContext("2d")!;
  for (let x = 0; x < canvas.width; x += 50) {
    for (let y = 0; y < canvas.height; y += 50) {
      drawing.fillStyle = `hsl(${(x * 7 + y * 13) % 360} 60% 50%)`;
      drawing.fillRect(x, y, 50, 50);
    }
  }
  const picture = await canvas.convertToBlob({ type: "image/jpeg", quality: 0.95 });
  // What was drawn to make it is no part of the measure.
  await new Promise((done) => setTimeout(done, 500));
  return new File([picture], "photo.jpg", { type: picture.type });
}
