/*
 * Keeps uploaded files in memory, with their bytes and metadata, and decides who may see which.
 * `add` is the way in: it derives the metadata from a place such as "group/g1" and gives the new
 * file a change number. `visibleTo` filters by company, group and recipient, and the lists and
 * `find` build on it. One counter for the whole store stamps additions, holds and removals, and
 * `since` compares it with what a client last received. A group file shows to its uploader alone
 * until it is held.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { DocumentMetadata } from "../../app/common/documents/document";
import type { DocumentDetails } from "../../app/common/documents/document-data.service";
import { lookupFileInfo } from "../../app/common/files/file-info";
import type { Restriction } from "../../app/common/users/restriction";
import { groupsOf } from "../group/groups";
import { ofWorld } from "../of-world";
import { reaches } from "../user/people";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { firstDocuments } from "./first-documents";

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const FILES = join(import.meta.dirname, "files");

export interface StoredDocument {
  record: DocumentMetadata;
  data: Buffer;
  tenantKey: string;
  /** The address of its owner below the service: "group/g1". */
  place: string;
  /** The one person who gets it, once it is delivered. */
  recipientId?: string;
  /** Who sends it to that person, and may look into it. */
  senders?: Restriction;
  /** A message or an event of the group has it. Until then, only its uploader sees it. */
  isHeld: boolean;
  /** Counts all changes, so that people can ask for what is new. */
  changedAt: number;
}

export const documentsOf = ofWorld((world) => new Documents(world));

/** The files of all companies, with what is known of each. */
class Documents {
  private readonly all: StoredDocument[] = [];
  private changes = 0;

  constructor(private readonly world: World) {
    const people = world.usersOf("corvane");
    // The list names newer files first within a group, so adding from its end gives older files
    // lower numbers: "Dented box.png" becomes d1 and "Delivery note 20817.pdf" d14.
    for (const first of firstDocuments.toReversed()) {
      const uploader = world.named(first.uploader);
      const group = groupsOf(world)
        .of(uploader)
        .find(({ name }) => name === first.owner);
      const details = first.isImportant && {
        important: true,
        active: true,
        dueDate: new Date(Date.now() + 2 * DAY).toISOString(),
        reminders: [{ hours: "24" }],
      };
      const data = readFileSync(join(FILES, first.file));
      const document = this.add(uploader, `group/${group!.id}`, "", {
        filename: first.filename,
        data,
        details: { comment: first.comment || undefined, ...details },
      });
      // `add` leaves group files unheld; without this line, these would show to their uploader
      // alone.
      document.isHeld = true;
      document.record.uploadAt = new Date(Date.now() - first.hoursAgo * HOUR).toISOString();
      // Older files have more readers: 28 hours give round(1.12) = 1, 318 hours give 13, and 2
      // hours none. The slice stops early if there are fewer people.
      document.record.reads = people
        .filter(({ id }) => id !== uploader.id)
        .slice(0, Math.round(first.hoursAgo / 25))
        .map(({ id }) => ({ userId: id }));
    }
  }

  add(
    uploader: Pick<DemoUser, "id" | "tenantKey">,
    place: string,
    type: DocumentMetadata["type"],
    { filename, data, details }: { filename: string; data: Buffer; details: DocumentDetails },
  ): StoredDocument {
    const [kind, id] = place.split("/");
    // Takes the parts at odd positions, so "template/t1/form/f1/item/i1" gives t1, f1 and i1,
    // whatever the words between them are.
    const [, templateId, , formId, , itemId] = place.split("/");
    // Visitors send files with forms only.
    const group =
      kind === "group" ? groupsOf(this.world).find(uploader as DemoUser, id!) : undefined;
    // A kind without an entry here, such as "dispatch", gives undefined, and the record then gets
    // no owner fields.
    const owner = {
      group: {
        groupId: id,
        firstLevelKey: id,
        firstLevelName: group?.rapid ? undefined : { en: group?.name ?? "" },
      },
      channel: { channelId: id },
      task: { taskId: id },
      template: { templateId, formId, itemId },
    }[kind!];
    // Entries are marked as trash but not taken out of `all`, so its length yields an unused
    // number. The details are spread late and win over the fields above them.
    const record: DocumentMetadata = {
      galleryId: `d${this.all.length + 1}`,
      filename,
      mimeType: lookupFileInfo(filename).mimeType,
      contentSize: data.length,
      uploadAt: new Date().toISOString(),
      userId: uploader.id,
      type,
      ...owner,
      ...details,
      reads: [],
    };
    const { tenantKey } = uploader;
    const isHeld = kind !== "group";
    const document = { record, data, tenantKey, place, isHeld, changedAt: 0 };
    this.all.push(document);
    this.changed(document);
    return document;
  }

  /** Answers the id of the copy. */
  copy(galleryId: string, place: string, uploader: DemoUser): string {
    const found = this.get(galleryId);
    if (!found) return galleryId;
    const { record, data } = found;
    // The copy shares the bytes and takes over the comment, but not the importance, due date or
    // reminders.
    const details = { comment: record.comment };
    const copy = this.add(uploader, place, "", { filename: record.filename, data, details });
    return copy.record.galleryId;
  }

  /** The file, if the person may see it. */
  find(galleryId: string, user: DemoUser): StoredDocument | undefined {
    // Senders are not the recipient, so `visibleTo` alone could leave them out of a delivery.
    const isSender = ({ tenantKey, senders }: StoredDocument) =>
      tenantKey === user.tenantKey && senders && reaches(this.world, senders, user);
    const found = this.get(galleryId);
    return found && (isSender(found) || this.visibleTo(user).includes(found)) ? found : undefined;
  }

  get(galleryId: string): StoredDocument | undefined {
    return this.all.find(({ record }) => record.galleryId === galleryId && !record.markedAsTrash);
  }

  named(place: string, filename: string): StoredDocument | undefined {
    return this.all.find((one) => one.place === place && one.record.filename === filename);
  }

  ofPlace(place: string, user: DemoUser): StoredDocument[] {
    return this.visibleTo(user).filter((document) => document.place === place);
  }

  /** What has changed in the person's groups since an earlier answer. */
  since(lastUpdate: number, user: DemoUser) {
    // `lastUpdate` is a change number and no time: with the counter at 20, a client that sends 18
    // gets the files stamped 19 or 20 and the new mark "20".
    const changed = this.visibleTo(user).filter(
      ({ changedAt, place }) => changedAt > lastUpdate && place.startsWith("group/"),
    );
    return {
      lastUpdate: String(this.changes),
      documentMetadata: changed.map((document) => this.recordFor(document, user)),
    };
  }

  recordFor({ record }: StoredDocument, user: DemoUser): DocumentMetadata {
    // An uploader counts as a reader. The answer is a copy, as this flag differs from person to
    // person.
    const currentUserRead =
      record.userId === user.id || record.reads!.some(({ userId }) => userId === user.id);
    return { ...record, currentUserRead };
  }

  /** Whoever sees the message or event that names them sees them, too. */
  hold(galleryIds: readonly string[] = []): void {
    for (const id of galleryIds) {
      const found = this.get(id);
      // A second hold would stamp the file anew and send it to clients again without a change.
      if (!found || found.isHeld) continue;
      found.isHeld = true;
      this.changed(found);
    }
  }

  remove(galleryIds: readonly string[]): void {
    for (const id of galleryIds) {
      const found = this.get(id);
      if (!found) continue;
      // The entry stays, so that `since` can report the removal, while `get` no longer finds it.
      found.record.markedAsTrash = true;
      this.changed(found);
    }
  }

  changed(document: StoredDocument): void {
    document.changedAt = ++this.changes;
  }

  visibleTo(user: DemoUser): StoredDocument[] {
    const places = new Set(
      groupsOf(this.world)
        .of(user)
        .map(({ id }) => `group/${id}`),
    );
    // Trashed files pass. A place that is neither a group nor a dispatch is open to the whole
    // company once held.
    return this.all.filter(
      ({ tenantKey, place, recipientId, isHeld, record }) =>
        tenantKey === user.tenantKey &&
        (isHeld || record.userId === user.id) &&
        (!place.startsWith("group/") || places.has(place)) &&
        (!place.startsWith("dispatch/") || recipientId === user.id),
    );
  }
}
