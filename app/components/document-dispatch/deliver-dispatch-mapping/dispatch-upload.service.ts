/*
 * Uploads files to a dispatch, lets the person decide about names that are there already, and
 * reports what went wrong. `addDocuments` locks the dispatch through `left` and unlocks it; in
 * between `carryOut` loads the present documents, asks, uploads, and looks again for files that
 * seem to have failed. DispatchBatch decides by name, and contents are compared only for those
 * failed files. The sign-in number is taken at the start, and a run that finds another one later
 * does not say how it went.
 */
import { t, type TextKey } from "@/base/language/texts";
import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import type { DocumentDispatchMappingEntry } from "@/common/document-dispatch/dispatch";
import { DispatchMappingsService } from "@/common/document-dispatch/dispatch-mappings.service";
import { DocumentDispatchDataService } from "@/common/document-dispatch/document-dispatch-data.service";
import { DocumentDataService } from "@/common/documents/document-data.service";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import { Live } from "@/live";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { DispatchBatch, type SameNameChoice } from "./dispatch-batch";
import { withNames } from "./with-names";

/**
 * No file is in both lists, since a former document is only removed for a file that is there.
 */
interface Outcome {
  missing: File[];
  /** Their former documents are still there. */
  doubled: File[];
}

/** Adds files to dispatches, hundreds at once, and says in the end which of them are not there. */
export class DispatchUploadService extends Live {
  /** How many files are left on their way to each dispatch. */
  left: Record<string, { left: number; count: number } | undefined> = {};

  private user = inject(UserService);
  private data = inject(DocumentDispatchDataService);
  private mappings = inject(DispatchMappingsService);
  private serverErrors = inject(ServerErrorService);

  constructor() {
    super();
    // Replaces the whole record, so the next person finds no dispatch locked by uploads of the one
    // before.
    afterSignOut(() => (this.left = {}));
  }

  /** Answers when it is over, also for whoever has left the page meanwhile. */
  async addDocuments(mappingId: string, files: readonly File[]): Promise<void> {
    // A second call for the same dispatch answers at once and drops its files; they are not
    // queued.
    if (files.length === 0 || this.left[mappingId]) return;
    const { signInNumber } = this.user;
    const isOver = () => signInNumber !== this.user.signInNumber;
    // Set before the first wait, so that the lock holds already while the list is loaded and the
    // question is open.
    this.left[mappingId] = { left: files.length, count: files.length };
    const outcome = await this.carryOut(mappingId, files, isOver).catch((error: unknown) => {
      // Without knowing what is there, somebody could get a document twice.
      this.serverErrors.report(error, "DispatchUploadService: Error adding documents");
    });
    // Neither questions nor names are for whoever signs in next.
    if (isOver()) return;
    // Comes after the check above, because after another sign-in the entry may belong to a new
    // upload. It comes before the popups, so the page is free again while they are read.
    this.left[mappingId] = undefined;
    // Without an outcome nothing was sent, or the failure has been reported already.
    if (outcome) await sayHowItWent(outcome);
  }

  private async carryOut(
    mappingId: string,
    files: readonly File[],
    isOver: () => boolean,
  ): Promise<Outcome | undefined> {
    // Must be loaded before anything is sent: what is in this list counts as known, and only later
    // documents can be one of the files.
    const present = await this.mappings.loadDocumentDispatchMappingEntries(mappingId);
    const batch = new DispatchBatch(files, present);
    const choice = batch.hasSameNames ? await askAboutSameNames() : "KEEP_BOTH";
    // A question that ends without a choice counts as cancelled.
    const wanted = batch.filesToSend(choice ?? "CANCEL");
    if (wanted.length === 0 || isOver()) return undefined;

    // Counted anew, as the choice may leave fewer files: of five with three skipped, two are on
    // their way.
    this.left[mappingId] = { left: wanted.length, count: wanted.length };
    // Files that end after a sign-out still count down on this object, although `left` no longer
    // has it.
    const progress = this.left[mappingId];
    const removals: Promise<File | undefined>[] = [];
    // The former document stays until the new one is there.
    const replace = (file: File) => {
      // With "REPLACE" the batch sends one file for each name, so two files don't remove the same
      // former document.
      const former = choice === "REPLACE" ? batch.formerOf(file) : undefined;
      if (former) removals.push(this.remove(mappingId, former, file));
    };
    const uploads = await inject(UploadDocumentService).uploadDocuments(
      { refType: "refTypeDispatchMapping", refId: mappingId },
      wanted,
      {
        hideError: true,
        // Runs for failed files, too, so that the count gets to 0. Removals start here and are
        // awaited only after the uploads.
        onEnd: ({ state, file }) => {
          progress.left--;
          if (state === "done") replace(file);
        },
      },
    );
    if (isOver()) return undefined;

    const failed = uploads.filter(({ state }) => state !== "done").map(({ file }) => file);
    const missing: File[] = [];
    if (failed.length > 0) {
      // If this load fails, the empty list makes each failed file a missing one, and no former
      // document is removed on a guess.
      const now = await this.mappings.loadDocumentDispatchMappingEntries(mappingId).catch(() => []);
      for (const file of failed) {
        // A file that is found counts as arrived, so its former document goes as it would have
        // after a normal end.
        if (await this.isAmong(batch.newOnesLike(file, now), file)) replace(file);
        else missing.push(file);
      }
      if (isOver()) return undefined;
    }
    // `remove` answers undefined where the former document is gone, so what is left are the files
    // that now stand beside it.
    const doubled = (await Promise.all(removals)).filter((file) => file !== undefined);
    return { missing, doubled };
  }

  /**
   * Whether a file that seems to have failed is there nevertheless: the line may have been cut before the back
   * end could say so. Of another one, somebody else's, it has only the name.
   */
  private async isAmong(
    entries: readonly DocumentDispatchMappingEntry[],
    file: File,
  ): Promise<boolean> {
    for (const { id, documentGalleryId: galleryId } of entries) {
      const key = { galleryId, type: "dispatch_mapping", firstLevelKey: id } as const;
      // A document that can't be fetched proves nothing, so the search goes on with the next one.
      const stored = await inject(DocumentDataService)
        .getDocument(key)
        .catch(() => undefined);
      if (stored && (await haveSameContent(stored, file))) return true;
    }
    return false;
  }

  /** Answers the file whose former document is still there. */
  private async remove(mappingId: string, entryId: string, file: File): Promise<File | undefined> {
    try {
      await this.data.deleteDocumentDispatchMappingEntry(mappingId, entryId);
    } catch (error) {
      // If it is not found, somebody has removed it already, and nothing is there twice.
      if (!this.serverErrors.notFound(error)) return file;
    }
    return undefined;
  }
}

async function haveSameContent(one: Blob, other: Blob): Promise<boolean> {
  // Also needed for the comparison below, which goes only through the bytes of `one`: 1, 2 would
  // otherwise equal 1, 2, 3. Two empty files are the same.
  if (one.size !== other.size) return false;
  const [bytes, others] = await Promise.all([one.arrayBuffer(), other.arrayBuffer()]);
  const compared = new Uint8Array(others);
  return new Uint8Array(bytes).every((byte, place) => byte === compared[place]);
}

function askAboutSameNames(): Promise<SameNameChoice | undefined> {
  // What is tapped becomes the answer of the popup, so each button carries its choice.
  const button = (text: string, choice: SameNameChoice) => ({ text, onTap: () => choice });
  return inject(VlPopupService).show(
    t("document-dispatch-delivery.notification.title.file_with_same_name_already_exists"),
    t("document-dispatch-delivery.notification.body.file_with_same_name_already_exists"),
    [
      button(t("common.button.replace"), "REPLACE"),
      button(t("common.button.add_additionally"), "KEEP_BOTH"),
      button(t("common.button.skip"), "SKIP"),
      button(t("common.button.cancel"), "CANCEL"),
    ],
  );
}

async function sayHowItWent({ missing, doubled }: Outcome): Promise<void> {
  if (missing.length + doubled.length === 0) inject(NotificationFactory).success();
  // With problems of both kinds, the second popup waits until the first one is closed.
  if (missing.length > 0) await sayOf(missing, "files_with_error");
  if (doubled.length > 0) await sayOf(doubled, "former_files_remain");
}

async function sayOf(
  files: readonly File[],
  problem: "files_with_error" | "former_files_remain",
): Promise<void> {
  const title = t(`document-dispatch-delivery.notification.title.${problem}` satisfies TextKey, {
    count: files.length,
  });
  const body = t(`document-dispatch-delivery.notification.body.${problem}` satisfies TextKey);
  const names = files.map(({ name }) => name);
  // Not awaited here, since the popup itself is needed to close it at a sign-out.
  const popup = inject(VlPopupService).alert(
    title,
    withNames(body, names),
    t("common.button.ok_got_it"),
  );
  // The names tell whoever comes next too much.
  const stopListening = afterSignOut(() => popup.close());
  await popup;
  // Once the popup is closed, the listener has nothing left to do; without this line one would
  // stay behind for each popup.
  stopListening();
}
