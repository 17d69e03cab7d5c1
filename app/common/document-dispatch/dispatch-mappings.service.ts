/*
 * Holds the dispatches of each definition in memory and sends changes to the back end. Lists come
 * in through shared loads, which can be dropped while they run. After a successful request, a
 * created or updated record is put into its list and a deleted one is taken out. The entries of a
 * dispatch are not held: they are loaded and changed by requests alone.
 */
import { SharedLoads } from "@/base/records/shared-loads";
import { createOnce } from "@/base/requests/create-once";
import { savedRecord } from "@/base/requests/saved-record";
import { afterSignOut } from "@/base/session/sign-out";
import { plain } from "@/base/storage/stored-entry";
import { Live } from "@/live";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type {
  DocumentDispatchMapping,
  DocumentDispatchMappingEntry,
  NewDispatchMapping,
} from "./dispatch";
import { DocumentDispatchDataService } from "./document-dispatch-data.service";

/** The single dispatches and the documents in them. Nothing of it is stored on the device. */
export class DispatchMappingsService extends Live {
  private data = inject(DocumentDispatchDataService);
  private serverErrors = inject(ServerErrorService);
  /** By the id of their definition, in the order of the back end. */
  private mappings: Record<string, DocumentDispatchMapping[] | undefined> = {};
  private loads = new SharedLoads((definitionId) => this.load(definitionId));

  constructor() {
    super();
    // Both steps are needed: with the lists emptied alone, an answer still on its way would fill
    // them again for the next person.
    afterSignOut(() => {
      this.loads.drop();
      this.mappings = {};
    });
  }

  /**
   * Undefined means that no list is held, as before the first load or after signing out. An empty
   * list means that there are no dispatches.
   */
  of(definitionId: string): readonly DocumentDispatchMapping[] | undefined {
    return this.mappings[definitionId];
  }

  find(definitionId: string, mappingId: string): DocumentDispatchMapping | undefined {
    return this.mappings[definitionId]?.find(({ id }) => id === mappingId);
  }

  async loadDocumentDispatchMappings(definitionId: string): Promise<void> {
    // Asks the back end even when a list is held already.
    await this.loads.of(definitionId).runAgain();
  }

  /** For whoever is about to change one. */
  async loadPresent({
    dispatchDefinitionId,
    id,
  }: DocumentDispatchMapping): Promise<DocumentDispatchMapping | undefined> {
    // The load gives no records itself but fills the list, so the dispatch is looked up
    // afterwards. Undefined then means that it is gone.
    const loading = this.loadDocumentDispatchMappings(dispatchDefinitionId);
    await this.told("loading documentDispatchMappings", loading);
    return plain(this.find(dispatchDefinitionId, id));
  }

  /** Answers nothing where there is no such dispatch. */
  async getOrLoadCachedDispatchMapping(
    definitionId: string,
    mappingId: string,
  ): Promise<DocumentDispatchMapping | undefined> {
    // A dispatch that is held costs no request. After a load it is searched for again, since the
    // new list may not have it either.
    if (!this.find(definitionId, mappingId)) await this.loads.of(definitionId).run();
    return this.find(definitionId, mappingId);
  }

  async createDocumentDispatchMapping(
    mapping: NewDispatchMapping,
  ): Promise<DocumentDispatchMapping> {
    const { dispatchDefinitionId } = mapping;
    // Saving the same dispatch again after a lost answer gives back the one that was stored, and
    // makes no second. For that, the wanted record goes along with those held here and with a way
    // to load the present ones.
    const answer = createOnce<DocumentDispatchMapping>({
      place: `dispatch/${dispatchDefinitionId}`,
      wanted: mapping,
      id: "id",
      known: this.of(dispatchDefinitionId) ?? [],
      // Goes to the data service and not through `loads`, so looking for an earlier attempt leaves
      // the held list as it is.
      load: () => this.data.loadDocumentDispatchMappings(dispatchDefinitionId),
      create: () => savedRecord(this.data.createDocumentDispatchMapping(mapping), "id"),
    });
    // A failure is thrown by `told` before `taken` runs, so the list never shows a dispatch whose
    // creation failed.
    return this.taken(await this.told("creating documentDispatchMapping", answer));
  }

  async updateDocumentDispatchMapping(
    mapping: DocumentDispatchMapping,
  ): Promise<DocumentDispatchMapping> {
    const answer = this.data.updateDocumentDispatchMapping(mapping);
    // What the back end answers is held, not the record that was passed in.
    return this.taken(await this.told("updating documentDispatchMapping", answer));
  }

  /** Its documents go with it, also those that people have already. */
  async deleteDocumentDispatchMapping(mapping: DocumentDispatchMapping): Promise<void> {
    const { id, dispatchDefinitionId } = mapping;
    const answer = this.data.deleteDocumentDispatchMapping(id);
    await this.told("deleting documentDispatchMapping", answer);
    // Read after the request, so changes made to the list in the meantime are kept. Where no list
    // is held it stays undefined, and the next reader still loads. The filter makes a new array,
    // so one that `of` gave out earlier does not change.
    const others = this.mappings[dispatchDefinitionId]?.filter((one) => one.id !== id);
    this.mappings[dispatchDefinitionId] = others;
  }

  loadDocumentDispatchMappingEntries(mappingId: string): Promise<DocumentDispatchMappingEntry[]> {
    return this.serverErrors.logged(
      "DocumentDispatchCacheService: Error loading documentDispatchMappingEntry",
      this.data.loadDocumentDispatchMappingEntries(mappingId),
    );
  }

  /**
   * No entries are held here, so whoever shows them has to load them again to see the change.
   */
  async deleteDocumentDispatchMappingEntry(mappingId: string, entryId: string): Promise<void> {
    const answer = this.data.deleteDocumentDispatchMappingEntry(mappingId, entryId);
    await this.told("deleting documentDispatchMappingEntry", answer);
  }

  async deliverDocumentDispatchMappingEntries(mappingId: string): Promise<void> {
    const answer = this.data.deliverDocumentDispatchMappingEntries(mappingId);
    await this.told("delivering entries", answer);
  }

  /**
   * Gives back a function that stores the list instead of storing it at once. The shared loads can
   * leave it uncalled, which is how an answer that comes after signing out changes nothing.
   */
  private async load(definitionId: string): Promise<() => void> {
    const mappings = await this.serverErrors.logged(
      "DocumentDispatchCacheService: Error loading document dispatch mappings",
      this.data.loadDocumentDispatchMappings(definitionId),
    );
    return () => {
      this.mappings[definitionId] = mappings;
    };
  }

  /** A new one comes first until the list is loaded again. */
  private taken(mapping: DocumentDispatchMapping): DocumentDispatchMapping {
    // With a and b held, a changed b takes its old place, and a new c gives c, a, b. The array is
    // replaced and not altered in either case.
    const all = this.mappings[mapping.dispatchDefinitionId] ?? [];
    const isKnown = all.some(({ id }) => id === mapping.id);
    this.mappings[mapping.dispatchDefinitionId] = isKnown
      ? all.map((one) => (one.id === mapping.id ? mapping : one))
      : [mapping, ...all];
    return mapping;
  }

  /**
   * Reports a failure and passes it on, so what follows an awaited call runs only on success.
   */
  private told<T>(doing: string, answer: Promise<T>): Promise<T> {
    return this.serverErrors.told(`DocumentDispatchCacheService: Error ${doing}`, answer);
  }
}
