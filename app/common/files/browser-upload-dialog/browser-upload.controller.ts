import { wait } from "@/base/utils/wait";
import {
  acceptable,
  acceptedTypesOf,
  type FileWish,
  openFileChooser,
} from "@/common/files/file-chooser";
import { drawableFiles } from "@/common/images/usable-pictures";
import { DialogController } from "@/ui/modal/dialog";

/** Takes files that are dropped, pasted or selected. It closes as soon as it has one that is fine. */
export class BrowserUploadController extends DialogController<FileWish, File[]> {
  readonly onlyImages = Boolean(this.parameters.onlyImages);
  readonly multipleUpload = Boolean(this.parameters.multipleUpload);

  constructor(parameters: FileWish, closeModal: (result?: File[]) => void) {
    super(parameters, closeModal);
    const pasted = ({ clipboardData }: ClipboardEvent) => this.take(clipboardData?.files);
    document.addEventListener("paste", pasted);
    this.untilEnd(() => document.removeEventListener("paste", pasted));
  }

  /** Of what hangs from the pointer the browser tells no more than the types. */
  mayTake({ dataTransfer }: DragEvent): boolean {
    const types = acceptedTypesOf(this.parameters);
    const files = [...(dataTransfer?.items ?? [])].filter(({ kind }) => kind === "file");
    return files.some(({ type }) => types.length === 0 || !type || types.includes(type));
  }

  take(files: Iterable<File> = []): void {
    void this.close(acceptable([...files], this.parameters));
  }

  async select(folder?: true): Promise<void> {
    await this.close(await openFileChooser({ ...this.parameters, folder }));
  }

  private async close(files: File[]): Promise<void> {
    const drawable = await drawableFiles(files);
    // To look through hundreds of files and to close take their time, each for itself.
    await wait(0);
    if (drawable.length > 0) this.closeModal(drawable);
  }
}
