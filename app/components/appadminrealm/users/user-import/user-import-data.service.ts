import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { inSlices } from "@/base/utils/in-slices";
import type {
  ImportAction,
  ImportFieldDefinition,
  ImportRecord,
  UserImport,
} from "@/common/users/user-import";
import { inject } from "@/registry";

const ROOT = `${BaseUrl.user}import`;
/** The back end repeats what was sent. */
const SENT = { headers: { "Content-Type": "application/json" }, isLarge: true } as const;

/** What the back end needs to know of an import before it runs. */
export interface ImportRequest {
  filename: string;
  definitions: ImportFieldDefinition[];
  records: Pick<ImportRecord, "data">[];
}

export class UserImportDataService {
  private readonly http = inject(HttpClient);

  /** Without definitions and records. */
  loadUserImports(): Promise<UserImport[]> {
    return this.http.get(ROOT);
  }

  loadUserImport(id: string): Promise<UserImport> {
    return this.http.get(path`${ROOT}/${id}`, { isPrivate: true, isLarge: true });
  }

  async createUserImportMetaData(request: ImportRequest): Promise<UserImport> {
    return this.http.post(ROOT, await write(request), SENT);
  }

  async updateUserImportMetaData(id: string, request: ImportRequest): Promise<UserImport> {
    return this.http.put(path`${ROOT}/${id}`, await write(request), SENT);
  }

  /** Fails with 409 where an import that is to be cancelled has ended. */
  processImport(id: string, action: ImportAction): Promise<unknown> {
    return this.http.put(`${path`${ROOT}/${id}`}/process`, { action });
  }

  deleteUserImport(id: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}/${id}`);
  }
}

/** Thousands of rows would stop the page if they were written at once. */
async function write({ records, ...rest }: ImportRequest): Promise<Blob> {
  const encoder = new TextEncoder();
  const parts: BlobPart[] = [`${JSON.stringify(rest).slice(0, -1)},"records":[`];
  for await (const record of inSlices(records)) {
    const separator = parts.length > 1 ? "," : "";
    parts.push(encoder.encode(separator + JSON.stringify(record)));
  }
  return new Blob([...parts, "]}"]);
}
