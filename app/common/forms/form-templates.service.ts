import { computed, reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { type LoadingState, SharedLoad } from "@/base/records/shared-load";
import { createOnce } from "@/base/requests/create-once";
import { savedRecord } from "@/base/requests/saved-record";
import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { cachedEntry } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { type BadgeOwner, badgeOwners } from "@/common/badges/badge-owners";
import { CompanyRecords } from "@/common/cache/company-records";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type {
  FormAssignmentCount,
  FormTemplate,
  FormTemplateAudit,
  FormType,
  NewFormTemplate,
} from "./form";
import { FormDataService } from "./form-data.service";
import { sortQuestions } from "./questions/sort-questions";

/** One template as the app hands it out. */
export interface FormTemplateWrapper extends BadgeOwner<"form"> {
  formTemplate: FormTemplate;
}

/** In the order of all lists of templates. */
const FORM_TYPES = ["campaign", "survey", "form"] as const satisfies FormType[];

const REFRESH_PERIOD = 90_000;
const INTERVAL_DELAY = 4000;

const assignments = cachedEntry<FormAssignmentCount>("formAssignmentCount");

/** A form can wait for somebody who may not see its template. What is new in it counts all the same. */
const hiddenTemplates = reactive<Record<string, BadgeOwner<"form">>>({});

/** The forms, campaigns and surveys that the person may send or follow; for visitors, the public ones. */
export class FormTemplatesService {
  private readonly data = inject(FormDataService);
  private readonly user = inject(UserService);
  private readonly serverErrors = inject(ServerErrorService);
  /** Before the templates: they may be loaded at once, and ask for it. */
  private readonly counting = new SharedLoad(async () => {
    const count = await this.serverErrors.logged(
      "FormCacheService: Error loading form assignment count",
      this.data.loadFormAssignmentCount(),
    );
    return () => (assignments.value = count);
  });
  private readonly templates = new CompanyRecords<FormTemplate, FormTemplateWrapper>(
    "formTemplates",
    {
      load: async () => {
        this.refreshAssignmentCount();
        return (await this.data.loadFormTemplates()).map(sortQuestions);
      },
      loadPublic: async () => (await this.data.loadPublicFormTemplates()).map(sortQuestions),
      isIncluded: () => this.isAnyEnabled,
    },
    "formTemplate",
  );
  /** The menus ask for them all the time. */
  private readonly offered = computed(() =>
    this.templates.all
      .filter(({ formTemplate }) => this.isEnabled(formTemplate.type))
      .sort((one, other) => one.formTemplate.position - other.formTemplate.position),
  );

  constructor() {
    const reload = async () => this.templates.reload();
    inject(VlUpdateService).onInterval(() => {
      const delayed = inject(DelayedCallsService);
      void delayed.callWithDelayAndLowPrio(
        "form_templates_load_form_templates_interval",
        INTERVAL_DELAY,
        reload,
      );
    }, REFRESH_PERIOD);
    // Something is new in one that the app does not know, or not yet.
    appEvents.on("form-template:new", async ({ id }) => {
      await this.templates.reload();
      const isLoaded = this.formTemplatesLoadingState === "form_templates_loaded";
      if (isLoaded && this.isAnyEnabled && !this.templates.get(id)) hiddenTemplates[id] = {};
      appEvents.emit("refresh-badges");
    });
    const count = () => this.refreshAssignmentCount();
    inject(VlUpdateService).afterStartup(count);
    appEvents.on("badges:forms", count);
    appEvents.on("form:processed", count);
    appEvents.on("form:deleted", count);
    afterSignOut(() => {
      this.counting.drop();
      for (const id of Object.keys(hiddenTemplates)) delete hiddenTemplates[id];
    });
  }

  get formTemplatesLoadingState(): `form_templates_${LoadingState}` {
    return `form_templates_${this.templates.loadingState}`;
  }

  /** Those of the modules that the company uses, in its order. */
  getCachedFormTemplateWrappers(): readonly FormTemplateWrapper[] {
    return this.offered.value;
  }

  ofType(type: FormType): FormTemplateWrapper[] {
    return this.getCachedFormTemplateWrappers().filter(
      ({ formTemplate }) => formTemplate.type === type,
    );
  }

  getCachedFormTemplateWrapper(templateId: string): FormTemplateWrapper | undefined {
    const wrapper = this.templates.get(templateId);
    return wrapper && this.isEnabled(wrapper.formTemplate.type) ? wrapper : undefined;
  }

  /** For whoever has only the address. Rejects as long as nobody can say whether it is there. */
  async findFormTemplate(templateId: string): Promise<FormTemplate | undefined> {
    // A sign-in drops what was being loaded.
    while (!this.templates.get(templateId)) {
      await this.templates.reload();
      if (this.formTemplatesLoadingState.endsWith("error")) throw new Error("No templates");
      if (this.formTemplatesLoadingState === "form_templates_loaded") break;
    }
    return this.getCachedFormTemplateWrapper(templateId)?.formTemplate;
  }

  isEnabled(type: FormType): boolean {
    return Boolean(inject(TenantConfigurationService).getTenantProperties()[`${type}Enabled`]);
  }

  nameOf({ title }: Pick<FormTemplate, "title">): string {
    return inject(VlLanguageService).getLanguageContentViaContainer(title) ?? "";
  }

  /** Whether it is known how many wait for the person. */
  get areAssignedCounted(): boolean {
    return Boolean(assignments.value) || !this.isAnyEnabled;
  }

  /** How many wait for the person. */
  countAssigned(type: FormType): number {
    return this.isEnabled(type) ? (assignments.value?.[`${type}Count`] ?? 0) : 0;
  }

  hasAssignedForms(templateId: string): boolean {
    const {
      formTemplateIds = [],
      campaignTemplateIds = [],
      surveyTemplateIds = [],
    } = assignments.value ?? {};
    return [formTemplateIds, campaignTemplateIds, surveyTemplateIds].some((ids) =>
      ids.includes(templateId),
    );
  }

  /** Resolves when the list is up to date, or could not be loaded. */
  refreshFormTemplates(): Promise<void> {
    return this.templates.reload();
  }

  markFormTemplateAsFavorite(wrapper: FormTemplateWrapper): Promise<void> {
    const { id } = wrapper.formTemplate;
    return this.templates.toggleFavorite(wrapper, async (isFavorite) =>
      sortQuestions(await this.data.markFormTemplateAsFavorite(id, isFavorite)),
    );
  }

  // For those who design them

  /** All of the company, in its order. */
  async loadFormTemplatesForAdminRealm(): Promise<FormTemplate[]> {
    const templates = await this.serverErrors.logged(
      "FormCacheService: Error loading form templates for admin realm",
      this.data.loadFormTemplatesForAdminRealm(),
    );
    return templates.map(sortQuestions).sort((one, other) => one.position - other.position);
  }

  /** For whoever is about to change one. */
  async loadPresent(templateId: string): Promise<FormTemplate | undefined> {
    const all = await this.told("loading formTemplates", this.loadFormTemplatesForAdminRealm());
    return all.find(({ id }) => id === templateId);
  }

  async createFormTemplate(template: NewFormTemplate): Promise<FormTemplate> {
    const load = () => this.data.loadFormTemplatesForAdminRealm();
    const known = await this.told("creating formTemplate", load());
    const position = known.length + 1;
    const answer = createOnce<FormTemplate>({
      place: "form templates",
      wanted: template,
      id: "id",
      known,
      load,
      create: () => savedRecord(this.data.createFormTemplate({ ...template, position }), "id"),
    });
    const created = sortQuestions(await this.told("creating formTemplate", answer));
    await this.renumber();
    return created;
  }

  async updateFormTemplate(template: FormTemplate): Promise<FormTemplate> {
    const answer = this.data.updateFormTemplate(template);
    const saved = sortQuestions(await this.told("updating formTemplate", answer));
    void this.templates.reload();
    return saved;
  }

  async deleteFormTemplate(templateId: string): Promise<void> {
    await this.told("deleting formTemplate", this.data.deleteFormTemplate(templateId));
    this.templates.remove(templateId);
    await this.renumber();
  }

  /** Campaigns come first, then surveys, then forms; among themselves they stand as they are given. */
  async reorderFormTemplates(templates: readonly FormTemplate[]): Promise<void> {
    await this.told("reordering formTemplates", this.reorder(templates));
    await this.templates.reload();
  }

  async loadFormTemplateAudits(templateId: string): Promise<FormTemplateAudit[]> {
    const answer = this.data.loadFormTemplateAudits(templateId);
    return (await this.told("loading Form template audits", answer)).audits;
  }

  /** The template is there or gone, whatever comes of the numbers of the others. */
  private async renumber(): Promise<void> {
    const numbering = this.loadFormTemplatesForAdminRealm().then((all) => this.reorder(all));
    await this.serverErrors
      .logged("FormCacheService: Error reordering formTemplates", numbering)
      .catch(() => undefined);
    await this.templates.reload();
  }

  private reorder(templates: readonly FormTemplate[]): Promise<unknown> {
    const inOrder = FORM_TYPES.flatMap((type) => templates.filter((one) => one.type === type));
    return this.data.reorderFormTemplates(
      inOrder.map(({ id }, index) => ({ templateId: id, position: index + 1 })),
    );
  }

  private get isAnyEnabled(): boolean {
    return FORM_TYPES.some((type) => this.isEnabled(type));
  }

  /** In the background: until it has worked, what is known stays. */
  private refreshAssignmentCount(): void {
    if (!this.user.signedIn() || !this.isAnyEnabled) return;
    this.counting.runAgain().catch(() => undefined);
  }

  private told<T>(doing: string, answer: Promise<T>): Promise<T> {
    return this.serverErrors.told(`FormCacheService: Error ${doing}`, answer);
  }
}

badgeOwners.form = {
  find: (id) =>
    inject(FormTemplatesService).getCachedFormTemplateWrapper(id) ?? hiddenTemplates[id],
  all() {
    const templates = inject(FormTemplatesService);
    const hidden = Object.entries(hiddenTemplates).filter(
      ([id]) => !templates.getCachedFormTemplateWrapper(id),
    );
    return templates
      .getCachedFormTemplateWrappers()
      .map((wrapper): [string, BadgeOwner<"form">] => [wrapper.formTemplate.id, wrapper])
      .concat(hidden);
  },
};
