/*
 * Keeps the documents that a company sends to people one by one, in three levels: definitions, the
 * mappings made under them, and the entries of each mapping, one per file. An added file is
 * matched to a person by an identifier in its name and stored as a document that its recipient
 * does not get yet. Delivering sets the recipient, and telling people by badge or mail is a
 * separate step that takes the delivered entries. Lookups for a user stay within that user's
 * company, and for mappings also within the owner restriction.
 */
import type {
  DocumentDispatchDefinition,
  DocumentDispatchMapping,
  DocumentDispatchMappingEntry,
} from "../../app/common/document-dispatch/dispatch";
import { badgesOf } from "../badge/badges";
import { documentsOf } from "../document/documents";
import { ofWorld } from "../of-world";
import { reaches } from "../user/people";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { addFirstDispatches } from "./first-dispatches";
import { identifierIn } from "./recipient";

export const dispatchesOf = ofWorld((world) => new Dispatches(world));

/**
 * The favorites stand beside the definition because they differ from user to user; they are user
 * ids, turned into a flag when a record is handed out.
 */
export interface KeptDefinition {
  tenantKey: string;
  definition: DocumentDispatchDefinition;
  favoriteOf: Set<string>;
}

export interface KeptMapping {
  tenantKey: string;
  mapping: DocumentDispatchMapping;
  entries: DocumentDispatchMappingEntry[];
}

interface Upload {
  filename: string;
  data: Buffer;
}

/** The documents of all companies that are sent to people one by one. */
export class Dispatches {
  private definitions: KeptDefinition[] = [];
  private mappings: KeptMapping[] = [];
  /**
   * One counter serves definitions, mappings and entries, so a number is not used twice even
   * across the three.
   */
  private count = 0;

  constructor(private readonly world: World) {
    // The lists above are already set up here, since field initialisers run before the
    // constructor's body.
    addFirstDispatches(this, world);
  }

  definitionsFor(user: DemoUser): DocumentDispatchDefinition[] {
    return this.definitionsOf(user)
      .filter(({ definition }) => reaches(this.world, definition.ownerRestriction, user))
      .map((kept) => definitionFor(kept, user));
  }

  /**
   * Unlike the method above, doesn't ask whether the owner restriction reaches the user, so the
   * caller has to make sure that this user may see them.
   */
  allDefinitions(user: DemoUser): DocumentDispatchDefinition[] {
    return this.definitionsOf(user).map((kept) => definitionFor(kept, user));
  }

  addDefinition(
    definition: Omit<DocumentDispatchDefinition, "id">,
    { tenantKey }: DemoUser,
  ): KeptDefinition {
    const created = { ...definition, id: this.newId("s") };
    const kept = { tenantKey, definition: created, favoriteOf: new Set<string>() };
    this.definitions.push(kept);
    return kept;
  }

  findDefinition(id: string, user: DemoUser): KeptDefinition | undefined {
    return this.definitionsOf(user).find(({ definition }) => definition.id === id);
  }

  /** With all that was ever sent, also by others than the administrator. */
  deleteDefinition(id: string, user: DemoUser): void {
    const kept = this.findDefinition(id, user);
    if (!kept) return;
    // The mappings go before the definition, because their records look it up and would fail
    // without it.
    for (const one of this.mappings.filter(({ mapping }) => mapping.dispatchDefinitionId === id)) {
      this.deleteMapping(one);
    }
    this.definitions = this.definitions.filter((one) => one !== kept);
  }

  /** The newest first. */
  mappingsOf(definitionId: string, user: DemoUser): KeptMapping[] {
    return this.mappings.filter(
      ({ tenantKey, mapping }) =>
        tenantKey === user.tenantKey &&
        mapping.dispatchDefinitionId === definitionId &&
        reaches(this.world, mapping.ownerRestriction, user),
    );
  }

  addMapping(mapping: Omit<DocumentDispatchMapping, "id">, { tenantKey }: DemoUser): KeptMapping {
    const created = { ...mapping, id: this.newId("m") };
    const kept: KeptMapping = { tenantKey, mapping: created, entries: [] };
    // Put at the front, which is what keeps the lists of mappings in order, the newest first,
    // without sorting.
    this.mappings.unshift(kept);
    return kept;
  }

  findMapping(id: string, user: DemoUser): KeptMapping | undefined {
    return this.mappings.find(
      ({ tenantKey, mapping }) =>
        tenantKey === user.tenantKey &&
        mapping.id === id &&
        reaches(this.world, mapping.ownerRestriction, user),
    );
  }

  deleteMapping(kept: KeptMapping): void {
    // Goes over a copy, because deleting an entry takes it out of the same array; going over the
    // array itself would skip every second one.
    for (const { id } of [...kept.entries]) this.deleteEntry(kept, id);
    this.mappings = this.mappings.filter((one) => one !== kept);
  }

  /** With the profile field that says whose a file is, and how much has been delivered. */
  recordFor({ mapping, entries, tenantKey }: KeptMapping): DocumentDispatchMapping {
    // The field belongs to the definition and is read anew each time, so a change there shows in
    // all its mappings.
    const { customFieldId } = this.definitionOf(mapping);
    const fields = this.world.company(tenantKey)!.properties.tenantConfigProfileFieldResponseList;
    const field = fields?.find((field) => field.customFieldId === customFieldId);
    // Counted when asked for rather than stored: three entries with one delivered give a total of
    // 3 and a delivered count of 1.
    const deliveredCount = entries.filter(({ state }) => state === "DELIVERED").length;
    return {
      ...mapping,
      customFieldId,
      customFieldNames: field?.names,
      stats: { totalCount: entries.length, deliveredCount },
    };
  }

  /** Nobody but the senders sees the document before it is delivered. */
  addEntry(kept: KeptMapping, { filename, data }: Upload, sender: DemoUser): void {
    const { mapping } = kept;
    const definition = this.definitionOf(mapping);
    const identifier = identifierIn(filename, mapping);
    // Without an identifier, or if it doesn't lead to exactly one person, there is no recipient.
    // The file is kept all the same and its entry gets the state "ERROR".
    const recipient = identifier ? this.recipientOf(identifier, kept) : undefined;
    // Taken before the document is made, because both need it: the document as its third key, the
    // entry as its id.
    const id = this.newId("e");
    const { important, documentsProtected } = mapping;
    const details = { important, active: important };
    const place = `dispatch/${mapping.id}`;
    const document = documentsOf(this.world).add(sender, place, "dispatch_mapping", {
      filename,
      data,
      details,
    });
    // Gives the senders their access through the mapping's owner restriction; the recipient is set
    // on delivery.
    document.senders = mapping.ownerRestriction;
    Object.assign(document.record, {
      firstLevelKey: definition.id,
      secondLevelKey: mapping.id,
      thirdLevelKey: id,
      firstLevelName: definition.title,
      secondLevelName: mapping.title,
      meta: { ...details, documentProtected: documentsProtected },
    });
    // The identifier is stored even when nobody was found, so the entry still shows what was read
    // from the file name.
    kept.entries.push({
      id,
      documentGalleryId: document.record.galleryId,
      mimeType: document.record.mimeType,
      documentName: filename,
      userId: recipient?.id,
      firstName: recipient?.firstname,
      lastName: recipient?.lastname,
      customFieldValue: identifier,
      state: recipient ? "NEW" : "ERROR",
    });
  }

  /**
   * Removes the entry but only marks its document as trash. If there was a recipient, the badges
   * with this entry's id are also passed on as read. An unknown id does nothing.
   */
  deleteEntry({ entries }: KeptMapping, entryId: string): void {
    const index = entries.findIndex(({ id }) => id === entryId);
    if (index < 0) return;
    const [{ documentGalleryId, userId }] = entries.splice(index, 1) as [
      DocumentDispatchMappingEntry,
    ];
    const document = documentsOf(this.world).get(documentGalleryId);
    if (document) document.record.markedAsTrash = true;
    if (userId) badgesOf(this.world).read(userId, ({ id }) => id === entryId);
  }

  /** What has been delivered is not delivered again. */
  deliver(kept: KeptMapping, time = new Date()): DocumentDispatchMappingEntry[] {
    // Entries without a recipient are left out, so those in error stay as they are. Only what is
    // delivered in this call is returned, and a second call returns an empty list.
    const ready = kept.entries.filter(({ userId, state }) => userId && state !== "DELIVERED");
    for (const entry of ready) {
      Object.assign(entry, { state: "DELIVERED", delivered: time.toISOString() });
      const document = documentsOf(this.world).get(entry.documentGalleryId)!;
      // From here on the document has its recipient, and its upload time is that of the delivery,
      // not of the day it was added.
      document.recipientId = entry.userId;
      document.record.uploadAt = time.toISOString();
    }
    return ready;
  }

  /** Neither the file nor its kind stands in what they get. */
  tell({ mapping }: KeptMapping, entries: DocumentDispatchMappingEntry[], sender: DemoUser): void {
    const { badge, email } = mapping.notification;
    // Expects entries that have a recipient, such as those that deliver returns.
    for (const { id, userId } of entries) {
      const news = { type: "dispatchMappingEntryNew", topType: "dispatch", topId: mapping.id, id };
      if (badge) badgesOf(this.world).raise(news as never, sender.id, [userId!]);
      const recipient = this.world.user(userId!);
      // The badge has already been raised at this point; only the mail is skipped.
      if (!email || !recipient) continue;
      this.world.mailbox.send({
        by: "Email",
        to: recipient.username,
        tenantKey: recipient.tenantKey,
        subject: "New personal document",
        text: "Sign in to read it.",
        code: "",
      });
    }
  }

  private definitionsOf({ tenantKey }: DemoUser): KeptDefinition[] {
    // The filter makes a new array, so the sort does not reorder the kept list.
    return this.definitions
      .filter((kept) => kept.tenantKey === tenantKey)
      .sort((one, other) => one.definition.position - other.definition.position);
  }

  private definitionOf({ dispatchDefinitionId }: DocumentDispatchMapping) {
    // Taken as found: a mapping must not outlive its definition, which deleteDefinition ensures by
    // removing the mappings first.
    return this.definitions.find(({ definition }) => definition.id === dispatchDefinitionId)!
      .definition;
  }

  /** Nobody, where it could be meant for two. */
  private recipientOf(identifier: string, { mapping, tenantKey }: KeptMapping) {
    const { customFieldId } = this.definitionOf(mapping);
    // A field id of 3 compares the identifier with the user's custom3; without a field it is
    // compared with the user's id.
    const field = customFieldId ? (`custom${Number(customFieldId)}` as const) : "id";
    const found = this.world.usersOf(tenantKey).filter((user) => user[field] === identifier);
    // Two people with the same value count as no match, so a personal document doesn't reach the
    // wrong one.
    return found.length === 1 ? found[0] : undefined;
  }

  private newId(prefix: string): string {
    // The first ids could be "s1", "m2" and "e3": the letter tells the kind, the number runs on.
    return `${prefix}${++this.count}`;
  }
}

function definitionFor(
  { definition, favoriteOf }: KeptDefinition,
  user: DemoUser,
): DocumentDispatchDefinition {
  // Returns a copy, so one user's favorite flag doesn't get into the definition that all share.
  return { ...definition, favorite: favoriteOf.has(user.id) };
}
