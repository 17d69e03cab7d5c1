import { inject } from "@/registry";
import type { FormActionRequest, FormInstance, NewForm } from "./form";
import { FormDataService } from "./form-data.service";

/** Where a form that is being filled in is kept, and how it goes on: members and visitors have calls of their own. */
export interface FormSource {
  isForVisitors: boolean;
  create(form: NewForm): Promise<FormInstance>;
  /** Nobody but the visitor who began it has a form of his, and it can't be asked for. */
  load?(formId: string): Promise<FormInstance>;
  update(form: FormInstance): Promise<FormInstance>;
  process(action: FormActionRequest): Promise<FormInstance>;
}

export function formsOfMembers(): FormSource {
  const data = inject(FormDataService);
  return {
    isForVisitors: false,
    create: (form) => data.createForm(form),
    load: (formId) => data.loadForm(formId),
    update: (form) => data.updateForm(form),
    process: (action) => data.processForm(action),
  };
}

export function formsOfVisitors(): FormSource {
  const data = inject(FormDataService);
  return {
    isForVisitors: true,
    create: (form) => data.createPublicForm(form),
    update: (form) => data.updatePublicForm(form),
    process: (action) => data.processPublicForm(action),
  };
}
