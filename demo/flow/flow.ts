/*
 * Registers the HTTP routes for templates, forms and sendings, and leaves the work to the objects
 * that formsOf returns for the world. Requests pass the signedIn hook, then a handler calls into
 * forms, templates or sendings; single forms go out through forms.showTo, which adds how the form
 * relates to the person asking. A rule is enforced by throwing a Refusal, which the error handler
 * turns into a status code. Routes marked with forVisitors work without a user.
 */
import type { FastifyReply } from "fastify";
import type {
  FormActionRequest,
  FormInstance,
  FormReminder,
  FormSending,
  FormTemplate,
  FormType,
} from "../../app/common/forms/form";
import { documentDispatch } from "../document-dispatch/document-dispatch";
import { forVisitors, signedIn } from "../rights";
import type { Service } from "../server";
import type { DemoUser } from "../user/users";
import { exportForms, exportSending } from "./export";
import { formsOf } from "./forms";
import { Refusal } from "./kept";

interface OfTemplate {
  Params: { id: string };
}
interface OfSending {
  Params: { id: string; refId: string };
}
type Page = { fetchSize: string; fromFormId: string; type: FormType; templateId: string };

export const flow: Service = (app, world) => {
  const forms = formsOf(world);
  const { templates, sendings } = forms;
  // Set on the outer app, so it also runs for the scopes registered below, ahead of their own
  // hooks, such as the one for designers that reads the user's tenant.
  app.addHook("preHandler", signedIn);
  app.setErrorHandler((error: Error, _request, reply: FastifyReply) => {
    // Anything but a Refusal is thrown on, so that an unexpected error is not answered as if it
    // were a planned refusal.
    if (!(error instanceof Refusal)) throw error;
    return reply.code(error.status).send({ message: error.message });
  });

  void app.register(async (scope) => documentDispatch(scope, world), { prefix: "/dispatch" });

  // Templates

  app.get("/template", async ({ user }) => templates.visibleTo(user!));
  app.get("/template/public", forVisitors, async ({ tenantKey }) =>
    templates.openToVisitors(tenantKey),
  );
  app.put<OfTemplate & { Body: { favorite: boolean } }>(
    "/template/:id/favorite",
    async ({ params, user, body }) => templates.mark(params.id, user!, body.favorite),
  );
  app.get<OfTemplate>("/form/template/:id/audit", async ({ params, user }) => ({
    audits: templates.get(params.id, user!).template.audits,
  }));

  // The scope keeps the stricter hook to the routes inside it. Added to app directly, it would
  // shut ordinary users out of their forms as well.
  void app.register(async (designers) => {
    designers.addHook("preHandler", async ({ user }) => {
      const company = world.company(user!.tenantKey)!.properties;
      const isOpenToSuperiors =
        company.createFormTemplateSuperiorEnabled ||
        company.createCampaignTemplateSuperiorEnabled ||
        company.createSurveyTemplateSuperiorEnabled;
      // An admin passes at once. A superior passes if at least one of the three company settings
      // is on, whichever it is; others get 403.
      if (!user!.admin && !(user!.superior && isOpenToSuperiors)) throw new Refusal(403);
    });
    designers.get("/template/admin", async ({ user }) => templates.allFor(user!));
    designers.post<{ Body: FormTemplate }>("/template", async ({ user, body }) =>
      templates.showTo(templates.add(body, user!), user!),
    );
    designers.put<{ Body: { templateOrders: { templateId: string; position: number }[] } }>(
      "/template/order",
      async ({ user, body }) => {
        for (const { templateId, position } of body.templateOrders) {
          templates.get(templateId, user!).template.position = position;
        }
        return {};
      },
    );
    designers.put<OfTemplate & { Body: FormTemplate }>(
      "/template/:id",
      async ({ params, user, body }) => templates.update(params.id, body, user!),
    );
    designers.delete<OfTemplate>("/template/:id", async ({ params, user }) => {
      templates.delete(params.id, user!);
      return {};
    });
  });

  // Forms

  app.post<{ Body: FormInstance }>("/form", async ({ user, body }) =>
    forms.showTo(forms.draft(body, user!.tenantKey, user), user),
  );
  app.post<{ Body: FormInstance }>("/form/public", forVisitors, async ({ tenantKey, body }) =>
    forms.showTo(forms.draft(body, tenantKey)),
  );
  // The router prefers fixed segments to parameters, so "action" is not read as the id of
  // /form/:id, whatever the order of registration.
  app.put<{ Body: FormActionRequest }>("/form/action", async ({ user, body }) =>
    forms.showTo(forms.process(body, user), user),
  );
  app.put<{ Body: FormActionRequest }>("/form/action/public", forVisitors, async ({ body }) =>
    forms.showTo(forms.process(body)),
  );
  app.put<OfTemplate & { Body: FormInstance }>("/form/:id", async ({ params, user, body }) =>
    forms.showTo(forms.update(params.id, body, user), user),
  );
  app.put<OfTemplate & { Body: FormInstance }>(
    "/form/:id/public",
    forVisitors,
    async ({ params, body }) => forms.showTo(forms.update(params.id, body)),
  );
  app.get<OfTemplate>("/form/:id", async ({ params, user }) =>
    forms.showTo(forms.find(params.id, user!), user),
  );
  app.delete<OfTemplate>("/form/:id", async ({ params, user }) => {
    forms.delete(params.id, user!);
    return {};
  });
  app.put<OfTemplate>("/form/:id/read", async ({ params, user }) => {
    forms.markAsRead(params.id, user!);
    return {};
  });
  app.get<{ Querystring: Page }>("/form/assignment", async ({ user, query }) =>
    pageOf(forms.assignedTo(user!, query.type, query.templateId), query),
  );
  app.get("/form/assignment/count", async ({ user }) => forms.countAssigned(user!));
  app.get<OfTemplate & { Querystring: Page }>(
    "/form/template/:id",
    async ({ params, user, query }) => pageOf(forms.ofTemplate(params.id, user!), query),
  );
  // Drafts are looked up for the signed-in user, not for the userId in the path.
  app.get<OfTemplate>("/form/template/:id/user/:userId/state/init", async ({ params, user }) =>
    forms.draftsOf(params.id, user!),
  );
  app.get<OfTemplate>("/form/template/:id/export", async ({ params, user }) => {
    // ofTemplate decides what the person may see, but returns forms prepared for display. The
    // export takes the kept ones, so the ids lead back to forms.all, and the forms are handed over
    // in its order, not newest first.
    const seen = new Set(forms.ofTemplate(params.id, user!).map(({ id }) => id));
    const all = forms.all.filter(({ form }) => seen.has(form.id));
    return exportForms(all, templates.get(params.id, user!).template.items, world);
  });

  // Campaigns and surveys that were sent

  app.get<OfTemplate>("/form/template/:id/multiple", async ({ params, user }) =>
    sendings.of(params.id, user!),
  );
  app.get<OfSending>("/form/template/:id/multiple/:refId", async ({ params, user }) =>
    forms.ofSending(params.refId, user!),
  );
  app.get<OfSending>("/form/template/:id/multiple/:refId/export", async ({ params, user }) => {
    const kept = sendings.get(params.refId);
    // showTo works out the permission for this person; the check comes before any data is
    // gathered.
    if (!sendings.showTo(kept, user!).currentUserHasPermissionToExport) throw new Refusal(403);
    return exportSending(forms, kept, world);
  });
  // The refId names a sending, and the routes below pass their path id as such. getToChange comes
  // first, so if it refuses, nothing has been written. The changes go to the sending and to each
  // form made from it, as the forms carry these fields themselves. Object.assign copies undefined
  // too, which is how a reminder is taken away.
  const change = (refId: string, user: DemoUser, changes: Partial<FormSending>) => {
    const { sending } = sendings.getToChange(refId, user);
    for (const { form } of forms.all) {
      if (form.multipleRefId?.id === refId) Object.assign(form, changes);
    }
    return Object.assign(sending, changes);
  };
  app.put<OfTemplate & { Body: FormSending }>("/form/:id/change", async ({ params, body, user }) =>
    change(params.id, user!, { title: body.title, description: body.description }),
  );
  app.put<OfTemplate & { Body: { reminder: FormReminder } }>(
    "/form/:id/reminder",
    async ({ params, body, user }) => change(params.id, user!, { reminder: body.reminder }),
  );
  app.delete<OfTemplate>("/form/:id/reminder", async ({ params, user }) =>
    change(params.id, user!, { reminder: undefined }),
  );
  // Closing is stored on the sending alone, because forms.open and forms.waitingFor look it up
  // there. A body with false opens the sending again.
  app.put<OfTemplate & { Body: { closed: boolean } }>(
    "/form/:id/closed",
    async ({ params, body, user }) =>
      Object.assign(sendings.getToChange(params.id, user!).sending, { closed: body.closed }),
  );
};

function pageOf(all: FormInstance[], { fetchSize, fromFormId }: Page): FormInstance[] {
  // Continues after the form that fromFormId names: if it is at index 4 and fetchSize is 20, the
  // slice starts at 5 and ends before 25. An id that is not in the list gives -1 + 1 = 0, so the
  // first page comes again. If fetchSize is absent, zero or not a number, the rest of the list is
  // returned.
  const start = fromFormId ? all.findIndex(({ id }) => id === fromFormId) + 1 : 0;
  return all.slice(start, start + (Number(fetchSize) || all.length));
}
