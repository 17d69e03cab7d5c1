import { markRaw } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { HttpClient } from "@/base/requests/http-client";
import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { download } from "@/base/utils/download";
import { wait } from "@/base/utils/wait";
import { lookupFileInfo } from "@/common/files/file-info";
import type { BeginWithPress } from "@/common/security/password-question";
import { SecurityService } from "@/common/security/security.service";
import { Config } from "@/config";
import { deleteKeptDocuments, openDocument, openKeptDocument } from "@/device/documents";
import { Live } from "@/live";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { DocumentMetadata } from "./document";
import { DocumentCacheService } from "./document-cache.service";
import { DocumentDataService } from "./document-data.service";
import { shouldBeOpened } from "./document-facts";
import { DocumentLookupService } from "./document-lookup.service";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** The person has opened a file, and so read it. */
    "update:document-updated": DocumentMetadata;
  }
}

/** What happens to a file that somebody opens or deletes. */
type FileState = "running" | "failed" | "deleting" | "gone";

/** Opens files: on a phone in the app that can read them, in the browser in a window or by saving them. */
export class DocumentOpenerService extends Live {
  /** By gallery id. Lists show it. */
  states: Record<string, FileState | undefined> = {};

  private data = inject(DocumentDataService);
  private notifications = inject(NotificationFactory);
  private serverErrors = inject(ServerErrorService);
  /** Windows of the browser that show files, and how each is closed. */
  private shown = markRaw<(() => void)[]>([]);

  constructor() {
    super();
    afterSignOut(() => {
      this.states = {};
      for (const close of this.shown.splice(0)) close();
      void deleteKeptDocuments();
    });
  }

  async open(document: DocumentMetadata, isForPublicArea = false): Promise<void> {
    const isShown = Config.IsBuildTargetBrowser && document.mimeType === "application/pdf";
    // Browsers let a page open a window only right after the tap.
    const openPage = () => (isShown ? window.open("", "_blank") : null);
    let page: Window | null = null;
    const begin = () => {
      page = openPage();
      return () => page?.close();
    };
    if (document.meta?.documentProtected && !(await isOwnerThere(begin))) return;
    if (isShown) await this.show(document, isForPublicArea, page ?? openPage());
    else if (Config.IsBuildTargetBrowser) await this.save(document, isForPublicArea);
    else await this.openFileInDevice(document, isForPublicArea);
  }

  /** For a picture that fills the screen, without being opened as a file. */
  seen(document: DocumentMetadata): void {
    if (!shouldBeOpened(document)) return;
    markRead(document);
    void this.learnOfReading(document);
  }

  async saveFileInBrowser(document: DocumentMetadata, isForPublicArea = false): Promise<void> {
    if (document.meta?.documentProtected && !(await isOwnerThere())) return;
    await this.save(document, isForPublicArea);
  }

  async saveImageInBrowser(url: string): Promise<void> {
    try {
      await download(await inject(HttpClient).get<Blob>(url, { responseType: "blob" }), "image");
    } catch (error) {
      this.sayNotSaved(error, "Browser - Error downloading image");
    }
  }

  /** Some of them keep the browser from saving files, and say nothing. */
  async warnAboutAdBlockerIfActive(): Promise<void> {
    const bait = document.body.appendChild(document.createElement("div"));
    bait.className = "adsbox";
    bait.style.height = "1px";
    await wait(100);
    const isHidden = bait.offsetHeight === 0;
    bait.remove();
    if (!isHidden) return;
    const wantsReload = await inject(VlPopupService).confirm(
      t("documents.notification.title.adblocker_active"),
      t("documents.notification.body.adblocker_active"),
      t("appconfig.button.reload_app"),
      { cancelText: t("common.button.close") },
    );
    if (wantsReload) location.reload();
  }

  private async save(document: DocumentMetadata, isForPublicArea: boolean): Promise<void> {
    const file = await this.load(document, isForPublicArea);
    if (file) await download(file, document.filename);
  }

  private async show(
    document: DocumentMetadata,
    isForPublicArea: boolean,
    page: Window | null,
  ): Promise<void> {
    void this.warnAboutAdBlockerIfActive();
    let url = "";
    this.shown.push(() => {
      URL.revokeObjectURL(url);
      page?.close();
    });
    const { filename } = document;
    const say = (text: string) => page?.document.body.append(`${text} `);
    say(t("documents.label.browser_downloading_document.start", { filename }));
    const file = await this.load(document, isForPublicArea);
    if (!file) return say(t("documents.label.browser_downloading_document.error"));
    say(t("documents.label.browser_downloading_document.done"));
    if (!page) return download(file, filename);
    url = URL.createObjectURL(file);
    page.location.href = url;
  }

  private async openFileInDevice(
    document: DocumentMetadata,
    isForPublicArea: boolean,
  ): Promise<void> {
    const { galleryId, filename } = document;
    const user = inject(UserService);
    const { signInNumber } = user;
    if (this.states[galleryId] === "running") return;
    try {
      if (await openKeptDocument(galleryId)) return await this.learnOfReading(document);
      const file = await this.load(document, isForPublicArea);
      if (file) await openDocument(new File([file], filename, { type: file.type }), galleryId);
      // It may have been handed over while all others were deleted.
      if (signInNumber !== user.signInNumber) await deleteKeptDocuments();
    } catch (error) {
      vlRemoteLogger.error("DocumentCacheService: error opening file", error);
      void this.notifications.unexpectedError();
    }
  }

  /** Without an answer, the list or a message has said why. */
  private async load(document: DocumentMetadata, isForPublicArea: boolean) {
    const { galleryId, filename } = document;
    this.states[galleryId] = "running";
    try {
      const file = await this.data.getDocument(document, isForPublicArea);
      this.states[galleryId] = undefined;
      markRead(document);
      void this.learnOfReading(document);
      // The back end knows some files by no better type than "bytes".
      const isUnknown = document.mimeType === "application/octet-stream";
      const type = isUnknown ? lookupFileInfo(filename).mimeType : document.mimeType;
      return new Blob([file], { type });
    } catch (error) {
      const isGone = this.serverErrors.notFound(error);
      this.states[galleryId] = isGone ? "gone" : "failed";
      // Then its message says that it was deleted.
      if (isGone) inject(DocumentCacheService).forget([galleryId]);
      else this.sayNotSaved(error, "Error downloading file");
      return undefined;
    }
  }

  private sayNotSaved(error: unknown, what: string): void {
    if (this.serverErrors.handleError(error)) return;
    vlRemoteLogger.error(`DocumentCacheService: ${what}`, error);
    // On a phone the list says it.
    if (!Config.IsBuildTargetBrowser) return;
    void this.notifications.error(
      t("documents.notification.body.save_file_error"),
      t("documents.notification.title.save_file_error"),
    );
  }

  /** The back end notes who has opened a file. */
  private async learnOfReading(document: DocumentMetadata): Promise<void> {
    if (document.type === "") {
      const cache = inject(DocumentCacheService);
      return cache.refreshAllDocuments(true).catch(() => undefined);
    }
    Object.assign(document, await inject(DocumentLookupService).findAgain(document));
  }
}

/** Protected files open only for who can unlock the app, wherever they are listed. */
async function isOwnerThere(begin?: BeginWithPress): Promise<boolean> {
  let isThere = false;
  await inject(SecurityService).secureAppFunction(() => (isThere = true), true, begin);
  return isThere;
}

/** Lists of all files have the flag among others. */
function markRead(document: DocumentMetadata): void {
  document.currentUserRead = true;
  if (document.meta) document.meta.currentUserRead = true;
  appEvents.emit("update:document-updated", document);
}
