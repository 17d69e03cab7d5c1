import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { inject } from "@/registry";

/** The calls of the user service that are about profile fields. */
export class ProfileFieldDataService {
  private readonly http = inject(HttpClient);

  /** Fails with 409 where somebody else has the value. */
  validateUniqueValueCustomField(customFieldId: string, value: string): Promise<unknown> {
    return this.http.put(`${BaseUrl.user}customfield/validate`, { customFieldId, value });
  }
}
