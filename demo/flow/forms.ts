import type {
  FlowState,
  FormActionRequest,
  FormAssignmentCount,
  FormInstance,
  FormRecipient,
  FormSending,
  FormTemplate,
  FormType,
} from "../../app/common/forms/form";
import type { FormBadgeKey } from "../../app/common/badges/badge";
import type { Restriction, StoredRestriction } from "../../app/common/users/restriction";
import { badgesOf } from "../badge/badges";
import { ofWorld } from "../of-world";
import { reaches } from "../user/people";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { addFirstForms } from "./add-first-forms";
import { auditOf } from "./audits";
import { reminderType, remindersDue } from "./form-news";
import { withIds } from "./with-ids";

export const formsOf = ofWorld((world) => new Forms(world));

export interface KeptTemplate {
  tenantKey: string;
  template: FormTemplate;
  favoriteOf: Set<string>;
}

export interface KeptForm {
  tenantKey: string;
  form: FormInstance;
  /** Missing for visitors. */
  senderId?: string;
  /** Who has it now. */
  assigneeIds: Set<string>;
}

export interface KeptSending {
  tenantKey: string;
  /** Also where nobody is to know. */
  senderId: string;
  sending: Omit<FormSending, "statistic" | "currentUserHasPermissionToExport">;
  /** Who has got it, and where each stands. */
  states: Map<
    string,
    { state: keyof Required<FormSending>["statistic"]; times: Partial<Record<string, string>> }
  >;
  /** Who may follow it beside the sender. */
  followers?: Partial<Restriction>;
}

/** Why a call is refused. */
export class Refusal extends Error {
  constructor(readonly status: 400 | 403 | 404 | 409) {
    super("Refused");
  }
}

const DONE: FlowState[] = ["CONFIRM", "CANCEL"];

/** The forms, campaigns and surveys of all companies, and all that was made with them. */
export class Forms {
  readonly templates: KeptTemplate[] = [];
  readonly forms: KeptForm[] = [];
  readonly sendings: KeptSending[] = [];
  private count = 100;
  private lastLook = Date.now();

  constructor(private readonly world: World) {
    addFirstForms(this, world);
  }

  newId = (prefix: string) => `${prefix}${++this.count}`;

  // Templates

  templatesFor(user: DemoUser): FormTemplate[] {
    return this.ofCompany(user.tenantKey)
      .filter(({ template }) => template.published && template.config.activeInInternalArea)
      .filter((kept) => this.maySee(kept, user))
      .map((kept) => this.templateFor(kept, user));
  }

  publicTemplates(tenantKey: string): FormTemplate[] {
    return this.ofCompany(tenantKey)
      .filter(({ template }) => template.published && template.config.activeInPublicArea)
      .map(({ template }) => ({
        ...template,
        currentUserHasPermissionToStartProcess: true,
        audits: undefined,
      }));
  }

  allTemplates(user: DemoUser): FormTemplate[] {
    return this.ofCompany(user.tenantKey).map((kept) => this.templateFor(kept, user));
  }

  addTemplate(template: Partial<FormTemplate>, { id, tenantKey }: DemoUser): KeptTemplate {
    const added = withIds(template as FormTemplate, this.newId);
    const kept: KeptTemplate = {
      tenantKey,
      template: { ...added, id: this.newId("t"), version: 1, audits: auditOf({}, added, id) },
      favoriteOf: new Set(),
    };
    this.templates.push(kept);
    return kept;
  }

  updateTemplate(templateId: string, changed: FormTemplate, user: DemoUser): FormTemplate {
    const kept = this.template(templateId, user);
    const { id, version, audits = [] } = kept.template;
    const template = { ...withIds(changed, this.newId), id, version: version + 1 };
    kept.template = {
      ...template,
      audits: [...audits, ...auditOf(kept.template, template, user.id)],
    };
    return this.templateFor(kept, user);
  }

  deleteTemplate(templateId: string, user: DemoUser): void {
    this.template(templateId, user);
    remove(this.templates, ({ template }) => template.id === templateId);
    this.removeForms(({ form }) => form.templateId === templateId);
    remove(this.sendings, ({ sending }) => sending.templateId === templateId);
  }

  markTemplate(templateId: string, user: DemoUser, favorite: boolean): FormTemplate {
    const kept = this.template(templateId, user);
    if (favorite) kept.favoriteOf.add(user.id);
    else kept.favoriteOf.delete(user.id);
    return this.templateFor(kept, user);
  }

  template(templateId: string, user: Pick<DemoUser, "tenantKey">): KeptTemplate {
    const found = this.ofCompany(user.tenantKey).find(({ template }) => template.id === templateId);
    if (!found) throw new Refusal(404);
    return found;
  }

  templateFor({ template, favoriteOf }: KeptTemplate, user: DemoUser): FormTemplate {
    const mayStart = this.reaches(template.startRestriction, user);
    return {
      ...template,
      favorite: favoriteOf.has(user.id),
      currentUserHasPermissionToStartProcess: mayStart,
      currentUserHasPermissionToStartPreview: mayStart || Boolean(user.admin),
      disabledForUser: this.hasSentEnough(template, user),
    };
  }

  // Forms

  draft(form: Partial<FormInstance>, tenantKey: string, user?: DemoUser): KeptForm {
    const template = this.template(form.templateId!, { tenantKey }).template;
    if (user && this.hasSentEnough(template, user)) throw new Refusal(409);
    const createdAt = new Date().toISOString();
    const kept: KeptForm = {
      tenantKey,
      senderId: user?.id,
      assigneeIds: new Set(),
      form: {
        ...(form as FormInstance),
        id: this.newId("f"),
        flowState: "INIT",
        histories: [{ to: "INIT", createdAt }],
      },
    };
    this.forms.push(kept);
    return kept;
  }

  update(formId: string, form: FormInstance, user?: DemoUser): KeptForm {
    const kept = this.open(formId, user);
    const { id, histories, flowState, multipleRefId, preview } = kept.form;
    kept.form = { ...form, id, histories, flowState, multipleRefId, preview };
    if (user) this.note(kept, user.id, "inWork");
    return kept;
  }

  /** Hands a form on, completes or rejects it. */
  process(action: FormActionRequest, user?: DemoUser): KeptForm {
    const kept = this.open(action.formId, user);
    const { form } = kept;
    const lists = form.recipients ?? {};
    const chosen = Object.values(lists)
      .flat()
      .find(({ id }: FormRecipient) => id === action.recipientIds?.[0]);
    const to = this.peopleIn(chosen?.restriction ?? action.restriction, kept.tenantKey);
    if (action.actionType === "ABORT") this.move(kept, "CANCEL", [], user);
    else if (form.flowType === "LEVEL_ZERO") this.sendByMail(kept, chosen, to, user);
    else if (action.actionType === "ACCEPT") this.move(kept, "CONFIRM", [], user);
    else if (form.config.multiple) {
      const { sending } = this.sendToMany(kept, to, user!, Boolean(action.preview));
      for (const one of this.forms.filter((other) => other.form.multipleRefId === sending.refId)) {
        this.tell(one, "templateFormAssignment", user!.id, [...one.assigneeIds]);
      }
      return { ...kept, form: { ...form, flowState: "L1" } };
    } else this.move(kept, form.flowState === "INIT" ? "L1" : "L2", to, user);
    return kept;
  }

  /** Fails where somebody else was faster, or the sending takes no more answers. */
  private open(formId: string, user?: DemoUser): KeptForm {
    const kept = this.forms.find(({ form }) => form.id === formId);
    if (!kept || DONE.includes(kept.form.flowState)) throw new Refusal(409);
    const isWith =
      kept.form.flowState === "INIT"
        ? kept.senderId === user?.id
        : user && kept.assigneeIds.has(user.id);
    if (!isWith) throw new Refusal(409);
    if (this.sendingOf(kept)?.sending.closed) throw new Refusal(409);
    return kept;
  }

  find(formId: string, user: DemoUser): KeptForm {
    const kept = this.forms.find(({ form }) => form.id === formId);
    if (!kept) throw new Refusal(404);
    if (!this.mayRead(kept, user)) throw new Refusal(400);
    return kept;
  }

  formFor({ form, senderId, assigneeIds }: KeptForm, user?: DemoUser): FormInstance {
    const createdByMe = Boolean(user && senderId === user.id);
    return { ...form, createdByMe, assignedToMe: Boolean(user && assigneeIds.has(user.id)) };
  }

  /** A draft, a form, or a whole sending. */
  delete(id: string, user: DemoUser): void {
    if (this.sendings.some(({ sending }) => sending.refId.id === id)) {
      this.sendingToChange(id, user);
      this.removeForms(({ form }) => form.multipleRefId?.id === id);
      remove(this.sendings, ({ sending }) => sending.refId.id === id);
      return;
    }
    this.find(id, user);
    this.removeForms(({ form }) => form.id === id);
  }

  private removeForms(isMeant: (kept: KeptForm) => boolean): void {
    for (const { form } of remove(this.forms, isMeant)) badgesOf(this.world).forget(form.id);
  }

  draftsOf(templateId: string, user: DemoUser): FormInstance[] {
    return this.forms
      .filter(({ form, senderId }) => form.templateId === templateId && senderId === user.id)
      .filter(({ form }) => form.flowState === "INIT" && !form.multipleRefId)
      .map((kept) => this.formFor(kept, user));
  }

  waitingFor({ id }: DemoUser): KeptForm[] {
    return this.forms
      .filter(({ assigneeIds, form }) => assigneeIds.has(id) && !DONE.includes(form.flowState))
      .filter((kept) => !this.sendingOf(kept)?.sending.closed);
  }

  /** What waits for the person, the newest first. */
  assignedTo(user: DemoUser, type?: FormType, templateId?: string): FormInstance[] {
    return this.waitingFor(user)
      .filter(
        ({ form }) =>
          (!type || form.type === type) && (!templateId || form.templateId === templateId),
      )
      .map((kept) => this.formFor(kept, user))
      .sort(newestFirst);
  }

  /** What was sent with a template, as far as the person has to do with it. */
  ofTemplate(templateId: string, user: DemoUser): FormInstance[] {
    return this.forms
      .filter(({ form }) => form.templateId === templateId && form.flowState !== "INIT")
      .filter((kept) => !kept.form.config.multiple && this.mayRead(kept, user))
      .map((kept) => this.formFor(kept, user))
      .sort(newestFirst);
  }

  countAssigned(user: DemoUser): FormAssignmentCount {
    const of = (type: FormType) => this.assignedTo(user, type).map(({ templateId }) => templateId);
    const [forms, campaigns, surveys] = [of("form"), of("campaign"), of("survey")];
    return {
      formTemplateIds: [...new Set(forms)],
      campaignTemplateIds: [...new Set(campaigns)],
      surveyTemplateIds: [...new Set(surveys)],
      formCount: forms.length,
      campaignCount: campaigns.length,
      surveyCount: surveys.length,
    };
  }

  // Campaigns and surveys that were sent

  sendingsOf(templateId: string, user: DemoUser): FormSending[] {
    return this.sendings
      .filter(({ sending }) => sending.templateId === templateId)
      .filter((kept) => this.mayFollow(kept, user) || kept.states.has(user.id))
      .map((kept) => this.sendingFor(kept, user));
  }

  sendingFor(kept: KeptSending, user: DemoUser): FormSending {
    const mayFollow = this.mayFollow(kept, user);
    const inState = (state: string) =>
      [...kept.states].flatMap(([userId, one]) => (one.state === state ? userId : []));
    const statistic = {
      unread: inState("unread"),
      read: inState("read"),
      inWork: inState("inWork"),
      confirm: inState("confirm"),
      cancel: inState("cancel"),
    };
    return {
      ...kept.sending,
      ...(mayFollow && { statistic }),
      currentUserHasPermissionToExport: mayFollow,
    };
  }

  sending(refId: string): KeptSending {
    const found = this.sendings.find(({ sending }) => sending.refId.id === refId);
    if (!found) throw new Refusal(404);
    return found;
  }

  /** Only for whoever has sent it, and those who may send others like it. */
  sendingToChange(refId: string, user: DemoUser): KeptSending {
    const kept = this.sending(refId);
    const { template } = this.template(kept.sending.templateId, user);
    const mayChange = kept.senderId === user.id || this.reaches(template.startRestriction, user);
    if (!mayChange) throw new Refusal(403);
    return kept;
  }

  formsOfSending(refId: string, user: DemoUser): FormInstance[] {
    const mayFollow = this.mayFollow(this.sending(refId), user);
    return this.forms
      .filter(({ form }) => form.multipleRefId?.id === refId)
      .filter(({ assigneeIds }) => mayFollow || assigneeIds.has(user.id))
      .map((kept) => this.formFor(kept, user));
  }

  markAsRead(formId: string, user: DemoUser): void {
    const kept = this.forms.find(({ form }) => form.id === formId);
    if (kept) this.note(kept, user.id, "read");
  }

  /** Each recipient gets a form of his own, with what the sender has filled in. */
  sendToMany(
    kept: KeptForm,
    userIds: string[],
    sender: DemoUser,
    preview: boolean,
    sentAt = new Date().toISOString(),
  ): KeptSending {
    const { form } = kept;
    const refId = { id: this.newId("s") };
    const { id: formId, templateId, title, description, items, reminder, anonymous } = form;
    const sending: KeptSending = {
      tenantKey: sender.tenantKey,
      senderId: sender.id,
      followers: form.recipients?.CONFIRM?.[0]?.restriction,
      states: new Map(userIds.map((id) => [id, { state: "unread", times: { UNREAD: sentAt } }])),
      sending: {
        refId,
        formId,
        templateId,
        type: form.type as FormSending["type"],
        title,
        description,
        items,
        preview,
        reminder,
        closed: false,
        sentAt,
        sentBy: anonymous.INIT ? undefined : sender.id,
        anonymous,
      },
    };
    this.sendings.push(sending);
    remove(this.forms, (one) => one === kept);
    for (const userId of userIds) {
      this.forms.push({
        tenantKey: sender.tenantKey,
        senderId: sender.id,
        assigneeIds: new Set([userId]),
        form: {
          ...structuredClone(form),
          id: this.newId("f"),
          flowState: "L1",
          multipleRefId: refId,
          preview,
          histories: [
            ...form.histories,
            { from: "INIT", to: "L1", userId: sending.sending.sentBy, createdAt: sentAt },
          ],
        },
      });
    }
    return sending;
  }

  private sendByMail(
    kept: KeptForm,
    list: FormRecipient | undefined,
    to: string[],
    user?: DemoUser,
  ): void {
    if (!list) throw new Refusal(400);
    const { title } = kept.form;
    const text = `${title.en ?? Object.values(title)[0]}, sent by ${user?.username ?? "a visitor"}`;
    for (const address of list.restriction.emails ?? []) {
      this.world.mailbox.send({
        by: "Email",
        to: address,
        tenantKey: kept.tenantKey,
        subject: "A form for you",
        text,
        code: "",
      });
    }
    this.move(kept, "CONFIRM", to, user);
  }

  private move(kept: KeptForm, to: FlowState, userIds: string[], user?: DemoUser): void {
    const { form } = kept;
    const { flowState: from } = form;
    const isHidden = from !== "CONFIRM" && from !== "CANCEL" && form.anonymous[from];
    const createdAt = new Date().toISOString();
    form.histories = [
      ...form.histories,
      { from, to, createdAt, userId: isHidden ? undefined : user?.id },
    ];
    form.flowState = to;
    if (user) this.note(kept, user.id, to === "CANCEL" ? "cancel" : "confirm");
    if (!DONE.includes(to) || form.flowType === "LEVEL_ZERO") kept.assigneeIds = new Set(userIds);
    if (!DONE.includes(to)) this.tell(kept, "templateFormAssignment", user?.id, userIds);
    else if (kept.senderId && !form.config.multiple) {
      const type = to === "CONFIRM" ? "templateFormConfirm" : "templateFormCancel";
      this.tell(kept, type, user?.id, [kept.senderId]);
    }
  }

  /** Reminders come by themselves. */
  followClock(): void {
    const from = this.lastLook;
    this.lastLook = Date.now();
    for (const { sending, senderId } of this.sendings) {
      if (sending.closed || remindersDue(sending, from, this.lastLook).length === 0) continue;
      for (const kept of this.forms) {
        const { form, assigneeIds } = kept;
        const isWaiting =
          form.multipleRefId?.id === sending.refId.id && !DONE.includes(form.flowState);
        if (isWaiting) this.tell(kept, reminderType(kept), senderId, [...assigneeIds]);
      }
    }
  }

  private tell({ form }: KeptForm, type: FormBadgeKey, originator = "", userIds: string[]): void {
    const { id, templateId, flowState, notifications } = form;
    if (flowState !== "INIT" && !notifications[flowState].badge) return;
    badgesOf(this.world).raise(
      { type, id, topType: "form", topId: templateId },
      originator,
      userIds,
    );
  }

  private note(
    kept: KeptForm,
    userId: string,
    state: "read" | "inWork" | "confirm" | "cancel",
  ): void {
    const found = this.sendingOf(kept)?.states.get(userId);
    const order = ["unread", "read", "inWork", "confirm", "cancel"];
    if (!found || order.indexOf(state) <= order.indexOf(found.state)) return;
    found.state = state;
    found.times[state.toUpperCase()] = new Date().toISOString();
  }

  sendingOf({ form }: KeptForm): KeptSending | undefined {
    return this.sendings.find(({ sending }) => sending.refId.id === form.multipleRefId?.id);
  }

  private mayFollow({ senderId, followers }: KeptSending, user: DemoUser): boolean {
    return senderId === user.id || Boolean(followers && reaches(this.world, followers, user));
  }

  mayRead(kept: KeptForm, user: DemoUser): boolean {
    const { form, senderId, assigneeIds, tenantKey } = kept;
    if (tenantKey !== user.tenantKey) return false;
    if (senderId === user.id || assigneeIds.has(user.id)) return true;
    if (form.flowState === "INIT") return false;
    const lists = [...(form.recipients?.L1 ?? []), ...(form.recipients?.L2 ?? [])];
    return (
      !form.config.multiple &&
      lists.some(({ restriction }) => reaches(this.world, restriction, user))
    );
  }

  private maySee({ template }: KeptTemplate, user: DemoUser): boolean {
    return (
      this.reaches(template.selectRestriction, user) ||
      this.forms.some(
        ({ form, assigneeIds }) => form.templateId === template.id && assigneeIds.has(user.id),
      )
    );
  }

  private hasSentEnough({ id, config }: FormTemplate, user: DemoUser): boolean {
    const wait = (config.waitSecondsBeforeNextRunPerUser ?? 0) * 1000;
    if ((!config.oncePerUser && !wait) || config.multiple) return false;
    return this.forms
      .filter(({ form, senderId }) => form.templateId === id && senderId === user.id)
      .flatMap(({ form }) => form.histories.find(({ from }) => from === "INIT") ?? [])
      .some(({ createdAt }) => config.oncePerUser || Date.parse(createdAt) + wait > Date.now());
  }

  private reaches(restriction: StoredRestriction, user: DemoUser): boolean {
    if (!restriction?.userIds?.length && !restriction?.userGroupIds?.length) return !restriction;
    return reaches(this.world, complete(restriction), user);
  }

  peopleIn(restriction: StoredRestriction, tenantKey: string): string[] {
    if (!restriction) return [];
    return this.world.users
      .filter((user) => user.tenantKey === tenantKey && user.enabled)
      .filter((user) => reaches(this.world, complete(restriction), user))
      .map(({ id }) => id);
  }

  private ofCompany(tenantKey: string): KeptTemplate[] {
    return this.templates
      .filter((kept) => kept.tenantKey === tenantKey)
      .sort((a, b) => a.template.position - b.template.position);
  }
}

/** The app may send null in place of a list. */
const complete = ({ userIds, userGroupIds }: Partial<Restriction>) => ({
  userIds: userIds ?? [],
  userGroupIds: userGroupIds ?? [],
});

const sentAt = ({ histories }: FormInstance) => histories.at(-1)!.createdAt;
const newestFirst = (a: FormInstance, b: FormInstance) => sentAt(b).localeCompare(sentAt(a));

/** Answers what was taken out. */
function remove<T>(list: T[], isMeant: (one: T) => boolean): T[] {
  const removed = list.filter(isMeant);
  for (const one of removed) list.splice(list.indexOf(one), 1);
  return removed;
}
