/*
 * Makes the requests for templates, single forms, and campaigns or surveys that were sent, all
 * below one base address. Each method hands back the promise of the HTTP client and catches
 * nothing, so failures are the caller's to handle. Nothing is cached here; where the signed-in
 * person matters, the id comes from the user service and not from the caller.
 */
import type { LanguageContainer } from "@/base/language/vl-language.service";
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import type {
  FormActionRequest,
  FormAssignmentCount,
  FormExportData,
  FormInstance,
  FormReminder,
  FormSending,
  FormTemplate,
  FormTemplateAudit,
  FormType,
  NewForm,
  NewFormTemplate,
} from "./form";

/**
 * Paths are appended without a slash between. Addresses that contain an id are built with the path
 * tag, those of fixed words are plain strings.
 */
const ROOT = BaseUrl.flow;

type SendingType = FormSending["type"];

/** The calls of the flow service. */
export class FormDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);

  // Templates

  loadFormTemplates(): Promise<FormTemplate[]> {
    return this.http.get(`${ROOT}template`);
  }

  loadPublicFormTemplates(): Promise<FormTemplate[]> {
    return this.http.get(`${ROOT}template/public`);
  }

  /** All of the company, also those that are not offered yet. */
  loadFormTemplatesForAdminRealm(): Promise<FormTemplate[]> {
    return this.http.get(`${ROOT}template/admin`);
  }

  /**
   * The caller has to work out the position; none is filled in here.
   */
  createFormTemplate(template: NewFormTemplate & { position: number }): Promise<FormTemplate> {
    return this.http.post(`${ROOT}template`, template);
  }

  /**
   * The id in the address is taken from the body itself, so the two cannot name different
   * templates.
   */
  updateFormTemplate(template: FormTemplate): Promise<FormTemplate> {
    return this.http.put(path`${ROOT}template/${template.id}`, template);
  }

  deleteFormTemplate(templateId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}template/${templateId}`);
  }

  /**
   * All new positions travel in one request instead of one for each template.
   */
  reorderFormTemplates(
    templateOrders: { templateId: string; position: number }[],
  ): Promise<unknown> {
    return this.http.put(`${ROOT}template/order`, { templateOrders });
  }

  /**
   * The same call sets and clears the mark, depending on the flag.
   */
  markFormTemplateAsFavorite(templateId: string, favorite: boolean): Promise<FormTemplate> {
    return this.http.put(path`${ROOT}template/${templateId}/favorite`, { favorite });
  }

  loadFormTemplateAudits(templateId: string): Promise<{ audits: FormTemplateAudit[] }> {
    return this.http.get(path`${ROOT}form/template/${templateId}/audit`);
  }

  // Forms

  createForm(form: NewForm): Promise<FormInstance> {
    return this.http.post(`${ROOT}form`, form);
  }

  createPublicForm(form: NewForm): Promise<FormInstance> {
    return this.http.post(`${ROOT}form/public`, form);
  }

  /** Fails with 409 where the form was sent, or its template is gone. */
  updateForm(form: FormInstance): Promise<FormInstance> {
    return this.http.put(path`${ROOT}form/${form.id}`, form);
  }

  updatePublicForm(form: FormInstance): Promise<FormInstance> {
    return this.http.put(path`${ROOT}form/${form.id}/public`, form);
  }

  /** Fails with 409 where the campaign or survey takes no more answers. */
  processForm(action: FormActionRequest): Promise<FormInstance> {
    // The address names no form, so the action itself has to say which one is meant.
    return this.http.put(`${ROOT}form/action`, action);
  }

  processPublicForm(action: FormActionRequest): Promise<FormInstance> {
    return this.http.put(`${ROOT}form/action/public`, action);
  }

  /** With the id of a sending, all its forms go. */
  deleteForm(formId: string, options?: { isUnasked: true }): Promise<unknown> {
    return this.http.delete(path`${ROOT}form/${formId}`, options);
  }

  /** Fails with 400 for whoever may not see the form. */
  loadForm(formId: string): Promise<FormInstance> {
    return this.http.get(path`${ROOT}form/${formId}`);
  }

  markFormAsRead(formId: string): Promise<unknown> {
    // The reader is whoever is signed in, so a caller cannot mark a form as read for somebody
    // else.
    return this.http.put(
      path`${ROOT}form/${formId}/read`,
      { userId: this.user.getUserId() },
      { isUnasked: true },
    );
  }

  /** Those that come after `fromFormId`. */
  loadAllForms(templateId: string, fetchSize = 0, fromFormId = ""): Promise<FormInstance[]> {
    // A fetchSize of 0, the default, goes out as an empty string, while 20 goes out as 20. The
    // type is fixed, so this asks for neither campaigns nor surveys.
    return this.http.get(path`${ROOT}form/template/${templateId}`, {
      params: { fetchSize: fetchSize || "", type: "form", fromFormId },
    });
  }

  /** What the person has begun and not sent. */
  loadMyInitForms(templateId: string): Promise<FormInstance[]> {
    // The id becomes part of the address, so somebody must be signed in when this is called.
    const userId = this.user.getUserId()!;
    return this.http.get(path`${ROOT}form/template/${templateId}/user/${userId}/state/init`);
  }

  /** What waits for the person. */
  loadFormAssignments(
    fetchSize: number,
    type: FormType,
    fromFormId = "",
    templateId = "",
  ): Promise<FormInstance[]> {
    // Unlike in loadAllForms, a fetchSize of 0 is passed on as 0. Ids that are left out are passed
    // as empty strings.
    return this.http.get(`${ROOT}form/assignment`, {
      params: { fetchSize, type, fromFormId, templateId },
    });
  }

  loadFormAssignmentCount(): Promise<FormAssignmentCount> {
    return this.http.get(`${ROOT}form/assignment/count`);
  }

  // Campaigns and surveys that were sent

  loadFormTemplateMultipleIds(templateId: string): Promise<FormSending[]> {
    return this.http.get(path`${ROOT}form/template/${templateId}/multiple`);
  }

  loadFormsWithMultipleId(templateId: string, refId: string): Promise<FormInstance[]> {
    // Asks for the forms of a sending in one go, without a page size, and tells the client so with
    // isLarge, as the exports below do.
    return this.http.get(path`${ROOT}form/template/${templateId}/multiple/${refId}`, {
      isLarge: true,
    });
  }

  loadMultipleExport(templateId: string, refId: string): Promise<FormExportData> {
    return this.http.get(path`${ROOT}form/template/${templateId}/multiple/${refId}/export`, {
      isLarge: true,
    });
  }

  loadAllFormsExport(templateId: string): Promise<FormExportData> {
    return this.http.get(path`${ROOT}form/template/${templateId}/export`, { isLarge: true });
  }

  updateTitleAndDescriptionForSurveyInstance(
    refId: string,
    title: LanguageContainer,
    description: LanguageContainer,
  ): Promise<Pick<FormSending, "title" | "description">> {
    // The type is fixed, so this is for surveys only, and the caller has to make sure of that.
    // Both texts are sent together: whoever changes just the title must pass the present
    // description too.
    const change = { id: refId, title, description, type: "survey" };
    return this.http.put(path`${ROOT}form/${refId}/change`, change);
  }

  updateReminderForCampaignOrSurveyInstance(
    refId: string,
    type: SendingType,
    reminder: FormReminder,
  ): Promise<Pick<FormSending, "reminder">> {
    // The id is sent in the address and again in the body, where the type stands beside it.
    // Deleting the reminder needs the id alone.
    return this.http.put(path`${ROOT}form/${refId}/reminder`, { id: refId, reminder, type });
  }

  deleteReminderForCampaignOrSurveyInstance(refId: string): Promise<unknown> {
    return this.http.delete(path`${ROOT}form/${refId}/reminder`);
  }

  closeCampaignOrSurveyInstance(
    refId: string,
    type: SendingType,
    closed: boolean,
  ): Promise<Pick<FormSending, "closed">> {
    // The flag is sent as given, so the same call closes a sending and opens it again.
    return this.http.put(path`${ROOT}form/${refId}/closed`, { id: refId, closed, type });
  }
}
