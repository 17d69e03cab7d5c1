import { t, type TextKey } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { type Answer, HttpClient } from "@/base/requests/http-client";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Why the back end does not take a file, by the status of its answer. */
const REFUSALS: Record<number, [body: TextKey, title: TextKey]> = {
  400: [
    "common.imageupload.notification.body.error.invalid_file",
    "common.imageupload.notification.title.error.invalid_file",
  ],
  409: [
    "common.imageupload.notification.body.error.user_storage_exceeded",
    "common.imageupload.notification.title.error.user_storage_exceeded",
  ],
  413: [
    "common.notification.body.error.file_too_large",
    "common.notification.title.error.file_too_large",
  ],
};
const UNKNOWN: [body: TextKey, title: TextKey] = [
  "common.imageupload.notification.body.error.unknown_error",
  "common.imageupload.notification.title.error.unknown_error",
];

/** What the back end is told of a file beside the file. */
export interface DocumentUploadMeta {
  comment?: string;
  important?: boolean;
  dueDate?: string;
  reminders?: { hours: string }[];
  /** It is the text of an important message. */
  message?: boolean;
  /** It is a voice message. */
  voice?: boolean;
}

interface UploadOptions {
  meta?: DocumentUploadMeta;
  /** Gets the whole percents that have arrived. */
  onProgress?: (percent: number) => void;
  /** Whoever asked says by itself what went wrong. */
  hideError?: boolean;
}

/** Sends files to the back end. */
export class UploadService {
  private readonly http = inject(HttpClient);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  /** Tells what came of it, and answers whether the picture has arrived. */
  async uploadImage(url: string, picture: Blob): Promise<boolean> {
    return Boolean(await this.sendImage(url, picture));
  }

  /** For a picture that gets an address of its own: answers that. */
  async uploadNewImage(url: string, picture: Blob): Promise<string | undefined> {
    return (await this.sendImage(url, picture))?.headers.location;
  }

  /** Answers what the back end has made of the file. Failures are told here, and rejected. */
  async uploadDocument<T>(
    url: string,
    file: File,
    { meta, onProgress, hideError }: UploadOptions = {},
  ): Promise<T> {
    const form = toForm(file, encodeURIComponent(file.name));
    if (meta) form.append("meta", JSON.stringify(meta));
    try {
      const answer = await this.http.post<T>(url, form, {
        onUploadProgress: ({ loaded, total }) =>
          onProgress?.(Math.floor((100 * loaded) / (total || file.size || loaded))),
      });
      if (!answer) throw new Error("UploadDocumentService: serverResponse is empty");
      return answer;
    } catch (error) {
      if (!hideError) this.refused(error);
      throw error;
    }
  }

  private async sendImage(url: string, picture: Blob): Promise<Answer | undefined> {
    this.notifications.showWithSpinner(t("common.notification.save_progress"));
    try {
      const data = toForm(picture, "image");
      const answer = await this.http.send({ method: "POST", url, data });
      this.notifications.success(t("common.notification.save_success"));
      return answer;
    } catch (error) {
      this.notifications.hide();
      this.refused(error);
      return undefined;
    }
  }

  private refused(error: unknown): void {
    if (this.serverErrors.handleError(error)) return;
    const refusal = REFUSALS[this.serverErrors.getStatusCode(error) ?? 0];
    if (!refusal) vlRemoteLogger.error("UploadService: Error uploading a file", error);
    const [body, title] = refusal ?? UNKNOWN;
    void this.notifications.error(t(body), t(title));
  }
}

function toForm(file: Blob, name: string): FormData {
  const form = new FormData();
  form.append("file", file, name);
  return form;
}
