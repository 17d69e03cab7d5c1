/*
 * Turns each operation on definitions, mappings and entries into one request below `dispatch/` and
 * hands on what the client answers. Nothing is kept between calls and no failure is caught, so a
 * caller has to deal with a rejection itself, and with lists that it loaded before a change. A
 * mapping names its definition by `dispatchDefinitionId`, and entries are reached through their
 * mapping. Creating a mapping delivers nothing by itself here: delivery is a call of its own.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { inject } from "@/registry";
import type {
  DocumentDispatchDefinition,
  DocumentDispatchMapping,
  DocumentDispatchMappingEntry,
  NewDispatchMapping,
} from "./dispatch";

/**
 * Ends with a slash, so what follows it below starts without one.
 */
const ROOT = `${BaseUrl.flow}dispatch/`;
/** Hundreds of people are told. Whoever gives up too early delivers again meanwhile. */
const DELIVERY_TIME = 10 * 60_000;

interface DispatchDefinitionOrder {
  dispatchDefinitionId: string;
  position: number;
}

/** The calls for documents that are sent to people one by one. */
export class DocumentDispatchDataService {
  private readonly http = inject(HttpClient);

  /** Those that the person may send. */
  loadDocumentDispatchDefinitions(): Promise<DocumentDispatchDefinition[]> {
    return this.http.get(`${ROOT}definition`);
  }

  loadDocumentDispatchDefinitionsForAdminRealm(): Promise<DocumentDispatchDefinition[]> {
    return this.http.get(`${ROOT}definition/admin`);
  }

  /**
   * The position is the caller's to give: `NewDispatchDefinition` has none, so it must be added
   * before such a value fits here.
   */
  createDocumentDispatchDefinition(
    definition: Omit<DocumentDispatchDefinition, "id">,
  ): Promise<unknown> {
    return this.http.post(`${ROOT}definition`, definition);
  }

  updateDocumentDispatchDefinition(definition: DocumentDispatchDefinition): Promise<unknown> {
    return this.http.put(path`${ROOT}definition/${definition.id}`, definition);
  }

  deleteDocumentDispatchDefinition(definitionId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}definition/${definitionId}`);
  }

  /**
   * The whole list goes out in one request, wrapped in an object.
   */
  reorderDocumentDispatchDefinitions(
    dispatchDefinitionOrders: DispatchDefinitionOrder[],
  ): Promise<unknown> {
    return this.http.put(`${ROOT}definition/order`, { dispatchDefinitionOrders });
  }

  markDocumentDispatchDefinitionAsFavorite(
    definitionId: string,
    favorite: boolean,
  ): Promise<DocumentDispatchDefinition> {
    return this.http.put(path`${ROOT}definition/${definitionId}/favorite`, { favorite });
  }

  loadDocumentDispatchMappings(definitionId: string): Promise<DocumentDispatchMapping[]> {
    return this.http.get(path`${ROOT}definition/${definitionId}/mapping`);
  }

  /**
   * The answer carries the id, which the calls for entries and for delivery need.
   */
  createDocumentDispatchMapping(mapping: NewDispatchMapping): Promise<DocumentDispatchMapping> {
    return this.http.post(`${ROOT}mapping`, mapping);
  }

  updateDocumentDispatchMapping(
    mapping: DocumentDispatchMapping,
  ): Promise<DocumentDispatchMapping> {
    return this.http.put(path`${ROOT}mapping/${mapping.id}`, mapping);
  }

  deleteDocumentDispatchMapping(mappingId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}mapping/${mappingId}`);
  }

  async loadDocumentDispatchMappingEntries(
    mappingId: string,
  ): Promise<DocumentDispatchMappingEntry[]> {
    const url = path`${ROOT}mapping/${mappingId}`;
    // This is the address that changing and deleting a mapping use too; of the object that comes
    // back, only `entries` is handed on.
    const answer = this.http.get<{ entries: DocumentDispatchMappingEntry[] }>(url, {
      isPrivate: true,
      isLarge: true,
    });
    return (await answer).entries;
  }

  deleteDocumentDispatchMappingEntry(mappingId: string, entryId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}mapping/${mappingId}/entry/${entryId}`);
  }

  /** Sends every document that has found its person, and tells these people. */
  deliverDocumentDispatchMappingEntries(dispatchMappingId: string): Promise<unknown> {
    // Given to this request alone; the other calls here pass no timeout.
    const timeout = DELIVERY_TIME;
    return this.http.put(`${ROOT}mapping/delivery`, { dispatchMappingId }, { timeout });
  }
}
