import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { inject } from "@/registry";

/** One filled-in form. */
export interface FormInstance {
  id: string;
  templateId: string;
}

/** The calls of the flow service that are about forms. */
export class FormDataService {
  private readonly http = inject(HttpClient);

  /** Fails with 400 for whoever may not see the form. */
  loadForm(formId: string): Promise<FormInstance> {
    return this.http.get(path`${BaseUrl.flow}form/${formId}`);
  }
}
