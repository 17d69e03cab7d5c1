/*
 * Keeps the tenant's dispatch definitions in a cache and sends changes to the back end. `all` and
 * `find` read the cache, while the loads for administrators go past it. A change waits for the
 * back end before the cache is touched, so a failed request leaves the cached records alone.
 * Positions are written counting from 1, in the order of the list.
 */
import { VlLanguageService } from "@/base/language/vl-language.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { CompanyRecords } from "@/common/cache/company-records";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { DocumentDispatchDefinition, NewDispatchDefinition } from "./dispatch";
import { DocumentDispatchDataService } from "./document-dispatch-data.service";

/**
 * Lowest position first; those with equal positions keep the order in which they came.
 */
const byPosition = (one: DocumentDispatchDefinition, other: DocumentDispatchDefinition) =>
  one.position - other.position;

/** The kinds of documents that the signed-in person may send to others, one by one. */
export class DispatchDefinitionsService {
  private readonly data = inject(DocumentDispatchDataService);
  private readonly serverErrors = inject(ServerErrorService);
  /**
   * The options are functions, so the data and the tenant's setting are read when the cache asks,
   * not when the service is created.
   */
  private readonly definitions = new CompanyRecords<DocumentDispatchDefinition>(
    "dispatchDefinitions",
    {
      load: () => this.data.loadDocumentDispatchDefinitions(),
      loadAll: () => this.data.loadDocumentDispatchDefinitionsForAdminRealm(),
      isIncluded: () => this.isEnabled,
    },
  );

  /**
   * Empty while the tenant has dispatches switched off, whatever the cache still holds.
   */
  get all(): DocumentDispatchDefinition[] {
    return this.isEnabled ? this.definitions.all.sort(byPosition) : [];
  }

  find(definitionId: string): DocumentDispatchDefinition | undefined {
    return this.isEnabled ? this.definitions.get(definitionId) : undefined;
  }

  nameOf({ title }: Pick<DocumentDispatchDefinition, "title">): string {
    return inject(VlLanguageService).getLanguageContentViaContainer(title) ?? "";
  }

  async load(): Promise<void> {
    await this.definitions.refresh();
  }

  /** For whoever is about to change one. Administrators also change those that they do not send. */
  async loadPresent(definitionId: string): Promise<DocumentDispatchDefinition | undefined> {
    // Asks the back end and not the cache, so undefined means that the definition is not there any
    // more.
    const answer = this.data.loadDocumentDispatchDefinitionsForAdminRealm();
    const all = await this.told("loading documentDispatchDefinitions", answer);
    return all.find(({ id }) => id === definitionId);
  }

  /** All of the company, in their order. */
  async loadDocumentDispatchDefinitionsForAdminRealm(): Promise<DocumentDispatchDefinition[]> {
    // A failure is logged and still reaches the caller; the deletion further down relies on that
    // when it catches it.
    const all = await this.serverErrors.logged(
      "DocumentDispatchCacheService: Error loading documentDispatchDefinitions",
      this.data.loadDocumentDispatchDefinitionsForAdminRealm(),
    );
    // A sorted copy; the loaded answer keeps its own order.
    return all.toSorted(byPosition);
  }

  /** It comes last. */
  async createDocumentDispatchDefinition(definition: NewDispatchDefinition): Promise<void> {
    // The count is taken when the creation runs, not when it is asked for. With 4 definitions in
    // the company the new one gets position 5. The administrators' list is counted because the
    // cache may lack some.
    const create = async () => {
      const { length } = await this.loadDocumentDispatchDefinitionsForAdminRealm();
      return this.data.createDocumentDispatchDefinition({ ...definition, position: length + 1 });
    };
    // Hands over a function and not a request under way, so it is up to the cache whether a new
    // one is sent.
    const answer = this.definitions.createOnce(definition, create);
    await this.told("creating documentDispatchDefinition", answer);
    // Reached only on success, as `told` passes a failure on. The reload then brings the record as
    // the back end has it.
    await this.definitions.reload();
  }

  async updateDocumentDispatchDefinition(definition: DocumentDispatchDefinition): Promise<void> {
    const answer = this.data.updateDocumentDispatchDefinition(definition);
    await this.told("updating documentDispatchDefinition", answer);
    await this.definitions.reload();
  }

  /** Everything that was ever sent with it goes, too. */
  async deleteDocumentDispatchDefinition(definitionId: string): Promise<void> {
    const answer = this.data.deleteDocumentDispatchDefinition(definitionId);
    await this.told("deleting documentDispatchDefinition", answer);
    // Done before the renumbering, so the definition leaves the cache even when the steps below
    // fail.
    this.definitions.remove(definitionId);
    // The numbers of those that remain are to have no gap. It is gone, whatever comes of that.
    const others = await this.loadDocumentDispatchDefinitionsForAdminRealm().catch(() => []);
    // Also the way out when the list could not be loaded, because the catch above turns that into
    // an empty one.
    if (others.length === 0) return;
    // Positions 1, 2 and 4 become 1, 2 and 3. A failure has been reported by then; passing it on
    // would make a finished deletion look failed.
    await this.reorderDocumentDispatchDefinitions(others).catch(() => undefined);
  }

  async reorderDocumentDispatchDefinitions(
    definitions: readonly DocumentDispatchDefinition[],
  ): Promise<void> {
    // The place in the array counts, not the `position` in the records: the first gets 1, the
    // second 2. Callers need to pass the whole list, or the numbers could repeat those of the ones
    // left out.
    const orders = definitions.map(({ id }, index) => ({
      dispatchDefinitionId: id,
      position: index + 1,
    }));
    const answer = this.data.reorderDocumentDispatchDefinitions(orders);
    await this.told("reordering documentDispatchDefinitions", answer);
    await this.definitions.reload();
  }

  /**
   * The new state comes from the cache, so callers do not say whether to set the mark or to clear
   * it.
   */
  markDocumentDispatchDefinitionAsFavorite(definition: DocumentDispatchDefinition): Promise<void> {
    return this.definitions.toggleFavorite(definition, (isFavorite) =>
      this.data.markDocumentDispatchDefinitionAsFavorite(definition.id, isFavorite),
    );
  }

  /**
   * Read anew at each use, so a change of the tenant's properties counts at once. A missing
   * property means switched off.
   */
  private get isEnabled(): boolean {
    return Boolean(
      inject(TenantConfigurationService).getTenantProperties().documentDispatchEnabled,
    );
  }

  private told<T>(doing: string, answer: Promise<T>): Promise<T> {
    return this.serverErrors.told(`DocumentDispatchCacheService: Error ${doing}`, answer);
  }
}
