import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import type {
  ImportAction,
  ImportFieldDefinition,
  ImportRecord,
  UserImport,
} from "@/common/users/user-import";
import { inject } from "@/registry";

const ROOT = `${BaseUrl.user}import`;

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
    return this.http.get(path`${ROOT}/${id}`, { isPrivate: true });
  }

  createUserImportMetaData(request: ImportRequest): Promise<UserImport> {
    return this.http.post(ROOT, request);
  }

  updateUserImportMetaData(id: string, request: ImportRequest): Promise<UserImport> {
    return this.http.put(path`${ROOT}/${id}`, request);
  }

  /** Fails with 409 where an import that is to be cancelled has ended. */
  processImport(id: string, action: ImportAction): Promise<unknown> {
    return this.http.put(`${path`${ROOT}/${id}`}/process`, { action });
  }

  deleteUserImport(id: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}/${id}`);
  }
}
