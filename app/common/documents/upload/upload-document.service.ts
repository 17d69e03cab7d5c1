import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inSlices } from "@/base/utils/in-slices";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { succeeds } from "@/base/utils/succeeds";
import { lookupFileInfoBlob, nameUnder } from "@/common/files/file-info";
import { isSmallEnough, MOST_MEGABYTES } from "@/common/files/file-size";
import { toSmallPicture } from "@/common/files/small-picture";
import { UploadService } from "@/common/files/upload.service";
import { Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { DocumentMetadata } from "../document";
import type { UploadTarget } from "../document-reference";
import { getUploadUrl } from "../upload-url";
import { FileUpload } from "./file-upload";
import { sendOnce, type UploadAnswer } from "./send-once";

interface UploadWish {
  /** Asks for a title and a comment. Pictures and videos speak for themselves. */
  showDetails?: boolean;
  /** Lets the person ask others to read it. */
  showImportantFlag?: boolean;
  groupName?: string;
  /** Whoever asked says by itself what went wrong, and also gets the files that were refused. */
  hideError?: boolean;
  /** Gets each upload as soon as it waits for its turn. */
  onProgress?: (upload: FileUpload) => void;
  /** Gets each upload when it has ended, well or not. */
  onEnd?: (upload: FileUpload) => void;
  /** Gets what the back end knows of each file as soon as that has arrived. */
  onArrived?: (document: DocumentMetadata) => void;
}

interface Job extends Pick<UploadWish, "hideError" | "onArrived" | "onEnd"> {
  upload: FileUpload;
  target: UploadTarget;
  /** An upload belongs to the sign-in under which it was begun. */
  signInNumber: number;
  end: () => void;
}

/** Sends files to what they belong to, one after the other, whoever has chosen them. */
export class UploadDocumentService {
  private readonly user = inject(UserService);
  private readonly tenant = inject(TenantConfigurationService);
  private readonly notifications = inject(NotificationFactory);
  private readonly queue: Job[] = [];

  constructor() {
    afterSignOut(() => this.dropOthers());
  }

  /**
   * Pictures go first. Answers when every upload has ended; those that the person has not confirmed, or
   * that the company does not take, are missing: people have been told of them.
   */
  async uploadDocuments(
    target: UploadTarget,
    files: readonly File[],
    wish: UploadWish = {},
  ): Promise<FileUpload[]> {
    const { signInNumber } = this.user;
    const { showDetails, hideError, onArrived, onEnd } = wish;
    const turns = files.map((file) => ({ file, turn: lookupFileInfoBlob(file).isImage ? 0 : 1 }));
    const sorted = turns.sort((one, other) => one.turn - other.turn).map(({ file }) => file);
    const ends: Promise<FileUpload>[] = [];
    // The browser asks the disk for each of them, which takes its time with hundreds.
    for await (const [index, file] of inSlices(sorted.entries())) {
      const furtherFollow = Boolean(showDetails) && sorted.slice(index + 1).some(needsDetails);
      const upload = await this.prepare(target, file, wish, furtherFollow);
      if (signInNumber !== this.user.signInNumber) break;
      if (!upload) {
        if (hideError) ends.push(Promise.resolve(refused(file, onEnd)));
        continue;
      }
      ends.push(this.enqueue({ upload, target, hideError, onArrived, onEnd, signInNumber }));
      wish.onProgress?.(upload);
    }
    return Promise.all(ends);
  }

  private async prepare(
    { refType }: UploadTarget,
    file: File,
    { showDetails, showImportantFlag, groupName, hideError }: UploadWish,
    furtherDocumentsFollow: boolean,
  ): Promise<FileUpload | undefined> {
    const info = lookupFileInfoBlob(file);
    const most = this.mostMegabytes();
    if (!(await this.isAllowedType(file, hideError))) return undefined;
    if (info.isImage) {
      const picture = await toSmallPicture(file).catch(() => undefined);
      if (!picture && !hideError) await this.refuseDamaged();
      return picture && (await isSmallEnough(picture, most, hideError))
        ? new FileUpload(picture)
        : undefined;
    }
    // Folders that are dropped look like files until somebody reads them, and some like empty ones.
    const beginning = file.size > 0 ? file.slice(0, 1) : file;
    if (!(await succeeds(beginning.arrayBuffer()))) {
      if (!hideError) await this.refuseDamaged();
      return undefined;
    }
    if (!(await isSmallEnough(file, most, hideError))) return undefined;
    if (!showDetails || !needsDetails(file)) return new FileUpload(file);
    const details = await inject(VlModalService).showDocumentUploadDetails({
      title: info.filenameWithoutExtension,
      showImportantFlag,
      hideCommentInputField: ["refTypeForm", "refTypeCalendarEntry", "refTypeTask"].includes(
        refType,
      ),
      furtherDocumentsWillBeUploadedAfterThisOne: furtherDocumentsFollow,
      optionalGroupName: groupName,
    });
    if (!details) return undefined;
    const { title, ...meta } = details;
    return new FileUpload(new File([file], nameUnder(title, info), { type: file.type }), meta);
  }

  private async isAllowedType(file: File, isQuiet = false): Promise<boolean> {
    const types = this.tenant.getTenantProperties().supportedDocumentUploadTypes ?? [];
    const { mimeType, fileType: type } = lookupFileInfoBlob(file);
    if (types.length === 0 || types.includes(mimeType)) return true;
    // The company's settings name it as it is registered, and files as everybody does.
    if (mimeType === "audio/wav" && types.includes("audio/vnd.wave")) return true;
    if (isQuiet) return false;
    await this.notifications.error(
      t("documents.notification.body.file_type_not_allowed", { types: types.join(", ") }),
      t("documents.notification.title.file_type_not_allowed", { type }),
    );
    return false;
  }

  private mostMegabytes(): number {
    const most: unknown = this.tenant.getTenantProperties().maxDocumentUploadSizeInMb;
    if (typeof most === "number") return most;
    if (most !== undefined) {
      vlRemoteLogger.error(`Tenant property maxDocumentUploadSizeInMb is not a number: ${most}`);
    }
    return MOST_MEGABYTES;
  }

  private refuseDamaged(): Promise<void> {
    return this.notifications.error(
      t("common.imageupload.notification.body.error.invalid_file"),
      t("common.imageupload.notification.title.error.invalid_file"),
    );
  }

  /** Answers when the upload has ended, well or not. */
  private enqueue(job: Omit<Job, "end">): Promise<FileUpload> {
    const { upload } = job;
    Object.assign(upload, { state: "waiting", progress: 0 });
    upload.sendAgain = () => void this.enqueue(job);
    return new Promise((resolve) => {
      this.queue.push({ ...job, end: () => resolve(upload) });
      if (this.queue.length === 1) void this.runAll();
    });
  }

  private async runAll(): Promise<void> {
    const stopWarning = warnOnReloadPage();
    while (this.queue[0]) {
      const [job] = this.queue;
      await this.run(job);
      job.onEnd?.(job.upload);
      job.end();
      this.queue.shift();
    }
    stopWarning();
  }

  private async run({ upload, target, hideError, onArrived }: Job): Promise<void> {
    upload.state = "running";
    try {
      const url = getUploadUrl(target, upload.info.isImage);
      const answer = await sendOnce(target, upload, () =>
        inject(UploadService).uploadDocument<UploadAnswer>(url, upload.file, {
          meta: upload.meta,
          hideError,
          onProgress: (percent) => (upload.progress = percent),
        }),
      );
      // What is sent to somebody else need not be described to the sender.
      if (target.refType !== "refTypeDispatchMapping") {
        upload.document = recordOf(answer, upload, target);
        onArrived?.(upload.document);
      }
      upload.state = "done";
    } catch (error) {
      vlRemoteLogger.error("UploadDocumentService: Error uploading the file", error);
      upload.state = "failed";
    }
  }

  /** What waits for somebody who has signed out is never sent. */
  private dropOthers(): void {
    const isOfOthers = ({ signInNumber }: Job) => signInNumber !== this.user.signInNumber;
    const [, ...waiting] = this.queue;
    for (const job of waiting.filter(isOfOthers)) {
      this.queue.splice(this.queue.indexOf(job), 1);
      job.upload.state = "failed";
      job.end();
    }
  }
}

function refused(file: File, onEnd?: (upload: FileUpload) => void): FileUpload {
  const upload = new FileUpload(file);
  upload.state = "failed";
  onEnd?.(upload);
  return upload;
}

/** Pictures speak for themselves, and so do videos that somebody has on a computer. */
function needsDetails(file: File): boolean {
  const { isImage, category } = lookupFileInfoBlob(file);
  return !isImage && !(category === "video" && Config.IsBuildTargetBrowser);
}

function recordOf(
  { documentMetadata, imageMetadata }: UploadAnswer,
  { file, info }: FileUpload,
  { refId }: UploadTarget,
): DocumentMetadata {
  if (documentMetadata) return documentMetadata;
  const galleryId = imageMetadata?.[0]?.galleryId;
  if (!galleryId) throw new Error("The answer does not name the file");
  return {
    galleryId,
    groupId: refId as string,
    type: "",
    filename: file.name,
    mimeType: info.mimeType,
    contentSize: file.size,
    uploadAt: new Date().toISOString(),
  };
}
