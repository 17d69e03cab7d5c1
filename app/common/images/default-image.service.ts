import { BASE_CONFIG, Config } from "@/config";

const builtIn = (name: string) => Config.imagePath + name;

export type NetworkImage =
  "facebook" | "instagram" | "linkedin" | "x" | "xing" | "youtube" | "juicer";

/** The pictures that come with the app, for what has none of its own. */
export class DefaultImageService {
  get1pxTransparentPng = () =>
    "data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAQAAAC1HAwCAAAAC0lEQVR42mNgYAAAAAMAASsJTYQAAAAASUVORK5CYII=";
  getDefaultImageForLink = () => builtIn("default/default_image_link.png");

  /** The sign of a social network, or of a service that collects what is written in them. */
  getImageForNetwork = (name: NetworkImage) => builtIn(`socialmedia/${name}.png`);

  /** Stands beside changes that came through the company's interface. */
  getGatewayUserImage = () => builtIn("avatar/avatar-default.jpg");

  /** One of the birds, by chance, for somebody new; the plain silhouette where a company wants that. */
  getDefaultImageForProfile(isSimple: boolean): string {
    if (isSimple) return builtIn("avatar/avatar-default.jpg");
    const number = 1 + Math.floor(Math.random() * BASE_CONFIG.settings.numberOfAvatarImages);
    return builtIn(`avatar/avatar-${number}.jpg`);
  }
}
