import { Live } from "@/live";
import { pickPicture, type PictureWish } from "./pick-picture";

/** A picture that people replace or take away while they edit something. It is sent with the rest. */
export class PictureChoice extends Live {
  /** The new picture; null where there is to be none, nothing where it stays as it is. */
  change?: Blob | null;
  private address?: string;

  constructor(
    private stored?: string,
    private readonly wish?: PictureWish,
  ) {
    super();
  }

  /** What shows now. */
  get url(): string | undefined {
    return this.change === undefined ? this.stored : this.address;
  }

  get hasChanged(): boolean {
    return this.change !== undefined;
  }

  async choose(): Promise<void> {
    const picture = await pickPicture(this.wish);
    if (!picture) return;
    this.end();
    this.change = picture;
    this.address = URL.createObjectURL(picture);
  }

  remove(): void {
    this.end();
    this.change = this.stored ? null : undefined;
  }

  /** It has been sent with the rest. */
  wasSaved(): void {
    this.stored = this.url;
    this.change = undefined;
  }

  end(): void {
    if (this.address) URL.revokeObjectURL(this.address);
    this.address = undefined;
  }
}
