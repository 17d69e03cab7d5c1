/*
 * Keeps the forms of a world in one list and applies the rules for creating, changing, handing on,
 * reading and deleting them. A form starts in INIT through draft; update and process both pass
 * through open, which refuses people the form is not with, and process ends in move or, for
 * campaigns and surveys, in a sending with forms of its own. Who has a form is held in assigneeIds
 * beside it, and the lists for people are filtered from that. Templates and Sendings hold a
 * reference back to this object.
 */
import type {
  FlowState,
  FormActionRequest,
  FormAssignmentCount,
  FormInstance,
  FormRecipient,
  FormType,
} from "../../app/common/forms/form";
import { badgesOf } from "../badge/badges";
import { remove } from "../lists";
import { ofWorld } from "../of-world";
import { reaches } from "../user/people";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { addFirstForms } from "./add-first-forms";
import { tell } from "./form-news";
import { isDone, type KeptForm, Refusal } from "./kept";
import { peopleIn } from "./recipients";
import { Sendings } from "./sendings";
import { Templates } from "./templates";

export const formsOf = ofWorld((world) => new Forms(world));

/** The forms that people fill in and hand on. */
export class Forms {
  readonly all: KeptForm[] = [];
  readonly templates: Templates;
  readonly sendings: Sendings;
  /**
   * Raised before use and shared by all prefixes: the first id ends in 101, and two prefixes do
   * not get the same number.
   */
  private count = 100;

  constructor(private readonly world: World) {
    this.templates = new Templates(this, world);
    this.sendings = new Sendings(this, world);
    // Is handed this object, so templates and sendings have to be set by now.
    addFirstForms(this, world);
  }

  newId = (prefix: string) => `${prefix}${++this.count}`;

  draft(form: Partial<FormInstance>, tenantKey: string, user?: DemoUser): KeptForm {
    const template = this.templates.get(form.templateId!, { tenantKey }).template;
    if (user && this.templates.hasSentEnough(template, user)) throw new Refusal(409);
    const createdAt = new Date().toISOString();
    // The id, state and history stand after the spread, so values for them in the request are
    // overwritten. For a visitor senderId stays undefined, which open relies on.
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
    this.all.push(kept);
    return kept;
  }

  update(formId: string, form: FormInstance, user?: DemoUser): KeptForm {
    const kept = this.open(formId, user);
    const { id, histories, flowState, multipleRefId, preview } = kept.form;
    // The content is taken from the request, but identity, progress and the link to a sending stay
    // as stored. Keeping the same multipleRefId object matters, because process compares it by
    // reference.
    kept.form = { ...form, id, histories, flowState, multipleRefId, preview };
    if (user) this.sendings.note(kept, user.id, "inWork");
    return kept;
  }

  /** Hands a form on, completes or rejects it. */
  process(action: FormActionRequest, user?: DemoUser): KeptForm {
    const kept = this.open(action.formId, user);
    const { form } = kept;
    const lists = form.recipients ?? {};
    // Looks through the lists of all levels, but for the first recipient id alone. If a list is
    // found, its restriction takes precedence over the one in the action.
    const chosen = Object.values(lists)
      .flat()
      .find(({ id }: FormRecipient) => id === action.recipientIds?.[0]);
    const to = peopleIn(this.world, chosen?.restriction ?? action.restriction, kept.tenantKey);
    // The order of the cases counts. ABORT cancels any open form; a LEVEL_ZERO form is mailed even
    // on ACCEPT; a campaign or survey that is accepted is an answer, and otherwise it is sent out.
    // What remains is handed on, from INIT to L1 and from any later state to L2.
    if (action.actionType === "ABORT") this.move(kept, "CANCEL", [], user);
    else if (form.flowType === "LEVEL_ZERO") this.sendByMail(kept, chosen, to, user);
    else if (action.actionType === "ACCEPT") this.move(kept, "CONFIRM", [], user);
    else if (form.config.multiple) {
      const { sending } = this.sendings.send(kept, to, user!, Boolean(action.preview));
      for (const one of this.all.filter((other) => other.form.multipleRefId === sending.refId)) {
        tell(this.world, one, "templateFormAssignment", user!.id, [...one.assigneeIds]);
      }
      // Answers with a copy that shows L1, so the sender sees it as sent without this line
      // changing the stored form.
      return { ...kept, form: { ...form, flowState: "L1" } };
    } else this.move(kept, form.flowState === "INIT" ? "L1" : "L2", to, user);
    return kept;
  }

  /** Fails where somebody else was faster, or the sending takes no more answers. */
  private open(formId: string, user?: DemoUser): KeptForm {
    const kept = this.all.find(({ form }) => form.id === formId);
    if (!kept || isDone(kept.form)) throw new Refusal(409);
    // A draft belongs to its sender, a form under way to its assignees. For a visitor's draft both
    // sides are undefined and match, so a visitor can fill it in and send it; after INIT, a
    // request without a user is refused.
    const isWith =
      kept.form.flowState === "INIT"
        ? kept.senderId === user?.id
        : user && kept.assigneeIds.has(user.id);
    if (!isWith) throw new Refusal(409);
    if (this.sendings.ofForm(kept)?.sending.closed) throw new Refusal(409);
    return kept;
  }

  find(formId: string, user: DemoUser): KeptForm {
    const kept = this.all.find(({ form }) => form.id === formId);
    if (!kept) throw new Refusal(404);
    // An unknown id gives 404, a form that the person may not read gives 400.
    if (!this.mayRead(kept, user)) throw new Refusal(400);
    return kept;
  }

  showTo({ form, senderId, assigneeIds }: KeptForm, user?: DemoUser): FormInstance {
    // Only the form itself goes out; sender and assignees are reduced to two flags. Without a user
    // both are false, even where senderId is undefined too.
    const createdByMe = Boolean(user && senderId === user.id);
    return { ...form, createdByMe, assignedToMe: Boolean(user && assigneeIds.has(user.id)) };
  }

  /** A draft, a form, or a whole sending. Of a preview, there is one form alone. */
  delete(id: string, user: DemoUser): void {
    // The id may name a preview, a sending or a single form. A preview is first traced to its
    // sending; any other id is tried as a sending and then as a form. The right to change the
    // sending is checked before its forms are removed.
    const preview = this.all.find(({ form }) => form.id === id && form.preview);
    const refId = preview?.form.multipleRefId?.id ?? id;
    if (this.sendings.all.some(({ sending }) => sending.refId.id === refId)) {
      this.sendings.getToChange(refId, user);
      this.remove(({ form }) => form.multipleRefId?.id === refId);
      remove(this.sendings.all, ({ sending }) => sending.refId.id === refId);
      return;
    }
    this.find(id, user);
    this.remove(({ form }) => form.id === id);
  }

  /**
   * Takes the badges of the removed forms along, so that no news points to a form that is gone.
   */
  remove(isMeant: (kept: KeptForm) => boolean): void {
    for (const { form } of remove(this.all, isMeant)) badgesOf(this.world).forget(form.id);
  }

  draftsOf(templateId: string, user: DemoUser): FormInstance[] {
    return this.all
      .filter(({ form, senderId }) => form.templateId === templateId && senderId === user.id)
      .filter(({ form }) => form.flowState === "INIT" && !form.multipleRefId)
      .map((kept) => this.showTo(kept, user));
  }

  waitingFor({ id }: DemoUser): KeptForm[] {
    return this.all
      .filter(({ assigneeIds, form }) => assigneeIds.has(id) && !isDone(form))
      .filter((kept) => !this.sendings.ofForm(kept)?.sending.closed);
  }

  /** What waits for the person, the newest first. */
  assignedTo(user: DemoUser, type?: FormType, templateId?: string): FormInstance[] {
    return this.waitingFor(user)
      .filter(
        ({ form }) =>
          (!type || form.type === type) && (!templateId || form.templateId === templateId),
      )
      .map((kept) => this.showTo(kept, user))
      .sort(newestFirst);
  }

  /** What was sent with a template, as far as the person has to do with it. */
  ofTemplate(templateId: string, user: DemoUser): FormInstance[] {
    return this.all
      .filter(({ form }) => form.templateId === templateId && form.flowState !== "INIT")
      .filter((kept) => !kept.form.config.multiple && this.mayRead(kept, user))
      .map((kept) => this.showTo(kept, user))
      .sort(newestFirst);
  }

  /** Of a campaign or survey that was sent. Those who may not follow it see their own. */
  ofSending(refId: string, user: DemoUser): FormInstance[] {
    const mayFollow = this.sendings.mayFollow(this.sendings.get(refId), user);
    return this.all
      .filter(({ form }) => form.multipleRefId?.id === refId)
      .filter(({ assigneeIds }) => mayFollow || assigneeIds.has(user.id))
      .map((kept) => this.showTo(kept, user));
  }

  countAssigned(user: DemoUser): FormAssignmentCount {
    // The counts are of forms, the id lists of distinct templates: three waiting forms from two
    // templates give a formCount of 3 and two formTemplateIds.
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

  markAsRead(formId: string, user: DemoUser): void {
    const kept = this.all.find(({ form }) => form.id === formId);
    // An unknown id is passed over without an error.
    if (kept) this.sendings.note(kept, user.id, "read");
  }

  private sendByMail(
    kept: KeptForm,
    list: FormRecipient | undefined,
    to: string[],
    user?: DemoUser,
  ): void {
    // Without a list there are no addresses, so this fails before any mail is sent or the state
    // changes.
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
    // Whether a name is hidden depends on the state the form is leaving: if L1 is anonymous, the
    // step from L1 to L2 is recorded without a userId.
    const isHidden = from !== "CONFIRM" && from !== "CANCEL" && form.anonymous[from];
    const createdAt = new Date().toISOString();
    // Builds a new array instead of pushing, so that copies of the form handed out earlier keep
    // the history they had.
    form.histories = [
      ...form.histories,
      { from, to, createdAt, userId: isHidden ? undefined : user?.id },
    ];
    form.flowState = to;
    if (user) this.sendings.note(kept, user.id, to === "CANCEL" ? "cancel" : "confirm");
    // A finished form keeps its last assignees, who can therefore still read it. LEVEL_ZERO is the
    // exception: it is finished by being sent, so its recipients are entered at this point.
    if (!isDone(form) || form.flowType === "LEVEL_ZERO") kept.assigneeIds = new Set(userIds);
    // An open form is news for its new assignees, a finished one for its sender. Visitors have no
    // senderId and are not told, nor are the senders of campaigns and surveys.
    if (!isDone(form)) tell(this.world, kept, "templateFormAssignment", user?.id, userIds);
    else if (kept.senderId && !form.config.multiple) {
      const type = to === "CONFIRM" ? "templateFormConfirm" : "templateFormCancel";
      tell(this.world, kept, type, user?.id, [kept.senderId]);
    }
  }

  /**
   * Another tenant is shut out first, before any other rule. Sender and assignees may read in
   * every state; once the form has left INIT, so may people in its L1 and L2 lists, even if it was
   * never assigned to them. Campaigns and surveys are excepted from that.
   */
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
}

const sentAt = ({ histories }: FormInstance) => histories.at(-1)!.createdAt;
/**
 * Times written by toISOString have the same length and zone, so comparing them as text puts them
 * in order of time; b before a gives the newest first.
 */
const newestFirst = (a: FormInstance, b: FormInstance) => sentAt(b).localeCompare(sentAt(a));
