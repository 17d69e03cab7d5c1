import { EditedRecord } from "@/base/records/edited-record";
import { plain } from "@/base/storage/stored-entry";
import { omit } from "@/base/utils/omit";
import type {
  DesignedTemplate,
  FormFieldConfig,
  FormRecipient,
  FormTemplate,
  Identified,
} from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { newClientId, newQuestion } from "@/common/forms/new-template";
import type { EditedText } from "@/common/rich-text-editor/edited-text";
import type { StoredRestriction } from "@/common/users/restriction";
import { inject } from "@/registry";
import { EditedLanguages } from "@/ui/language/edited-languages";

/** A template while its author works on it. Others may answer it meanwhile, or work on it, too. */
export class EditedTemplate extends EditedRecord<DesignedTemplate> {
  readonly languages = new EditedLanguages(() => {
    const { title, description, languagesDocumentEmbeddedGalleryIds, items } = this.draft;
    const texts = items.flatMap((item) => [
      item.title,
      item.leftLabel,
      item.rightLabel,
      ...partsOf(item).map((part) => part.title),
    ]);
    return [title, description, languagesDocumentEmbeddedGalleryIds, ...texts];
  });

  constructor(template: DesignedTemplate) {
    const { description, languagesDocumentEmbeddedGalleryIds } = template;
    super({
      ...template,
      description: description ?? {},
      languagesDocumentEmbeddedGalleryIds: languagesDocumentEmbeddedGalleryIds ?? {},
    });
  }

  /** A text may come when its language is gone. */
  write(language: string, { content, embeddedGalleryIds }: EditedText): void {
    const { title, description, languagesDocumentEmbeddedGalleryIds } = this.draft;
    if (!(language in title)) return;
    description[language] = content;
    languagesDocumentEmbeddedGalleryIds[language] = embeddedGalleryIds;
  }

  // Questions

  get questions(): FormFieldConfig[] {
    return this.draft.items;
  }

  set questions(questions: FormFieldConfig[]) {
    this.draft.items = numbered(questions);
  }

  addQuestion(after?: FormFieldConfig): FormFieldConfig {
    const { type, flowType } = this.draft;
    return this.insert(newQuestion(type, flowType), after);
  }

  copyQuestion(question: FormFieldConfig): FormFieldConfig {
    const copy = this.takeCopy().items[this.questions.indexOf(question)]!;
    for (const entry of [copy, ...partsOf(copy)]) rename(entry);
    return this.insert(copy, question);
  }

  removeQuestion(question: FormFieldConfig): void {
    this.questions = this.questions.filter((other) => other !== question);
  }

  // Saving

  /**
   * Stores a template that the back end does not know, as it was when it was begun: a second attempt says the
   * same as the first. What was written since then is saved later.
   */
  async create(): Promise<void> {
    const created = await inject(FormTemplatesService).createFormTemplate(plain(this.before));
    const ids = idsOf(plain(this.before), created);
    for (const record of [this.draft, this.before]) {
      for (const entry of entriesOf(record)) {
        const id = ids.get(entry.notPersistedClientId);
        if (!id) continue;
        entry.id = id;
        delete entry.notPersistedClientId;
      }
      Object.assign(record, { ...created, ...record });
    }
  }

  /** A template of its own, with the same questions. */
  makeCopy(mark: string): EditedTemplate {
    const copy = omit(
      this.takeCopy(),
      "id",
      "position",
      "version",
      "audits",
      "favorite",
      "disabledForUser",
      "currentUserHasPermissionToStartProcess",
      "currentUserHasPermissionToStartPreview",
    ) as DesignedTemplate;
    copy.published = false;
    for (const [language, title] of Object.entries(copy.title)) {
      copy.title[language] = `[${mark}] ${title}`;
    }
    for (const entry of entriesOf(copy)) rename(entry);
    return new EditedTemplate(copy);
  }

  /** What somebody has set elsewhere. The questions stay the same objects: one may be open. */
  takeSettings({ items, ...settings }: DesignedTemplate): void {
    Object.assign(this.draft, settings);
    this.questions.forEach((question, index) => (question.readable = items[index]!.readable));
  }

  /** Where two have each let go of somebody, nobody would be left, and that means everybody. */
  override layOver<R extends object>(present: R): R {
    const merged = super.layOver(present) as DesignedTemplate;
    const own = this.takeCopy();
    for (const name of ["selectRestriction", "startRestriction"] as const) {
      if (isOpen(merged[name])) merged[name] = own[name];
    }
    const ownLists = new Map(listsOf(own).map((list) => [list.id, list]));
    for (const list of listsOf(merged)) {
      if (isOpen(list.restriction)) {
        list.restriction = ownLists.get(list.id)?.restriction ?? list.restriction;
      }
    }
    return merged as R;
  }

  private insert(question: FormFieldConfig, after?: FormFieldConfig): FormFieldConfig {
    const place = after ? this.questions.indexOf(after) + 1 : this.questions.length;
    this.questions = this.questions.toSpliced(place, 0, question);
    return this.questions[place]!;
  }
}

/** Questions and what they offer know their places. */
export function numbered<T extends { index: number }>(entries: T[]): T[] {
  entries.forEach((entry, index) => (entry.index = index));
  return entries;
}

const keys = new WeakMap<object, number>();

/** Tells entries apart on the screen, also when the back end gives them their ids. */
export function keyOf(entry: object): number {
  const data = plain(entry);
  if (!keys.has(data)) keys.set(data, newClientId());
  return keys.get(data)!;
}

const partsOf = ({ choices = [], rows = [], columns = [] }: FormFieldConfig) => [
  ...choices,
  ...rows,
  ...columns,
];

const listsOf = ({ recipients }: DesignedTemplate): FormRecipient[] =>
  (["L1", "L2", "CONFIRM"] as const).flatMap((step) => recipients?.[step] ?? []);

const entriesOf = (template: DesignedTemplate): Identified[] => [
  ...listsOf(template),
  ...template.items.flatMap((item) => [item, ...partsOf(item)]),
];

/** The ids that the back end has given, by those that the app had until then. */
function idsOf(sent: DesignedTemplate, created: FormTemplate): Map<number | undefined, string> {
  const named = entriesOf(created);
  const entries = entriesOf(sent);
  if (named.length !== entries.length) return new Map();
  return new Map(entries.map((entry, index) => [entry.notPersistedClientId, named[index]!.id!]));
}

function rename(entry: Identified): void {
  delete entry.id;
  entry.notPersistedClientId = newClientId();
}

function isOpen(restriction: StoredRestriction): boolean {
  const { userIds, userGroupIds, emails } = restriction ?? {};
  return !userIds?.length && !userGroupIds?.length && !emails?.length;
}
