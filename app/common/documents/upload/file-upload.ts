import { type FileInfo, lookupFileInfoBlob } from "@/common/files/file-info";
import type { DocumentUploadMeta } from "@/common/files/upload.service";
import { Live } from "@/live";
import type { DocumentMetadata } from "../document";

let count = 0;

/** One file on its way to the back end. Lists show it among those that are there. */
export class FileUpload extends Live {
  readonly id = ++count;
  /** One that has failed stays until the person tries it again or gives it up. */
  state: "waiting" | "running" | "done" | "failed" | "dropped" = "waiting";
  /** Percent. */
  progress = 0;
  /** What the back end knows of it, as soon as it has arrived. */
  document?: DocumentMetadata;
  readonly info: FileInfo;
  sendAgain?: () => void;

  constructor(
    readonly file: File,
    readonly meta: DocumentUploadMeta = {},
  ) {
    super();
    this.info = lookupFileInfoBlob(file);
  }

  get isOnItsWay(): boolean {
    return this.state === "waiting" || this.state === "running";
  }
}
