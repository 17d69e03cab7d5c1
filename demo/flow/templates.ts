/*
 * Keeps the templates of all companies in one list and works out what a person may see, start and
 * mark. Lookups go through `ofCompany`, so a template of another tenant counts as not found.
 * `showTo` adds what depends on the viewer to a copy and leaves the stored template as it is.
 * Deleting a template also clears the forms and sendings made from it, which live in the shared
 * `forms`.
 */
import type { FormTemplate } from "../../app/common/forms/form";
import { remove, setIn } from "../lists";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { auditOf } from "./audits";
import type { Forms } from "./forms";
import { type KeptTemplate, Refusal } from "./kept";
import { isOpenTo } from "./recipients";
import { withIds } from "./with-ids";

/** The forms, campaigns and surveys that companies have designed, and who may do what with them. */
export class Templates {
  readonly all: KeptTemplate[] = [];

  constructor(
    private readonly forms: Forms,
    private readonly world: World,
  ) {}

  visibleTo(user: DemoUser): FormTemplate[] {
    return this.ofCompany(user.tenantKey)
      .filter(({ template }) => template.published && template.config.activeInInternalArea)
      .filter((kept) => this.maySee(kept, user))
      .map((kept) => this.showTo(kept, user));
  }

  /**
   * There is no user to hold against a restriction here, so the public flag alone decides, and the
   * audits, which carry user ids, are left out.
   */
  openToVisitors(tenantKey: string): FormTemplate[] {
    return this.ofCompany(tenantKey)
      .filter(({ template }) => template.published && template.config.activeInPublicArea)
      .map(({ template }) => ({
        ...template,
        currentUserHasPermissionToStartProcess: true,
        audits: undefined,
      }));
  }

  allFor(user: DemoUser): FormTemplate[] {
    return this.ofCompany(user.tenantKey).map((kept) => this.showTo(kept, user));
  }

  add(template: Partial<FormTemplate>, { id, tenantKey }: DemoUser): KeptTemplate {
    // The ids come first, so that the audit and the kept template speak of the same parts.
    const added = withIds(template as FormTemplate, this.forms.newId);
    const kept: KeptTemplate = {
      tenantKey,
      template: { ...added, id: this.forms.newId("t"), version: 1, audits: auditOf({}, added, id) },
      favoriteOf: new Set(),
    };
    this.all.push(kept);
    return kept;
  }

  update(templateId: string, changed: FormTemplate, user: DemoUser): FormTemplate {
    const kept = this.get(templateId, user);
    const { id, version, audits = [] } = kept.template;
    // `id` and `version` stand last to win over whatever `changed` brings along: version 3 becomes
    // 4 even if the caller sent 1.
    const template = { ...withIds(changed, this.forms.newId), id, version: version + 1 };
    // The right side is worked out before the assignment, so `auditOf` still compares with the old
    // template. Earlier audits are taken from there too, not from `changed`.
    kept.template = {
      ...template,
      audits: [...audits, ...auditOf(kept.template, template, user.id)],
    };
    return this.showTo(kept, user);
  }

  delete(templateId: string, user: DemoUser): void {
    // Called for its refusal: with an unknown id it throws 404 before anything is removed.
    this.get(templateId, user);
    remove(this.all, ({ template }) => template.id === templateId);
    this.forms.remove(({ form }) => form.templateId === templateId);
    remove(this.forms.sendings.all, ({ sending }) => sending.templateId === templateId);
  }

  mark(templateId: string, user: DemoUser, favorite: boolean): FormTemplate {
    const kept = this.get(templateId, user);
    setIn(kept.favoriteOf, user.id, favorite);
    return this.showTo(kept, user);
  }

  get(templateId: string, user: Pick<DemoUser, "tenantKey">): KeptTemplate {
    const found = this.ofCompany(user.tenantKey).find(({ template }) => template.id === templateId);
    if (!found) throw new Refusal(404);
    return found;
  }

  showTo({ template, favoriteOf }: KeptTemplate, user: DemoUser): FormTemplate {
    const mayStart = isOpenTo(this.world, template.startRestriction, user);
    // The set of those who favour a template stays inside; the viewer learns only about
    // themselves. Admins may try a preview even where they may not start.
    return {
      ...template,
      favorite: favoriteOf.has(user.id),
      currentUserHasPermissionToStartProcess: mayStart,
      currentUserHasPermissionToStartPreview: mayStart || Boolean(user.admin),
      disabledForUser: this.hasSentEnough(template, user),
    };
  }

  /**
   * Whoever has a form of this template in hand sees it even if `selectRestriction` leaves them
   * out.
   */
  private maySee({ template }: KeptTemplate, user: DemoUser): boolean {
    return (
      isOpenTo(this.world, template.selectRestriction, user) ||
      this.forms.all.some(
        ({ form, assigneeIds }) => form.templateId === template.id && assigneeIds.has(user.id),
      )
    );
  }

  hasSentEnough({ id, config }: FormTemplate, user: DemoUser): boolean {
    // Seconds become milliseconds: with 3600, a form sent at 10:00 blocks the next one until
    // 11:00. `oncePerUser` blocks for as long as the earlier form is kept, and `multiple` lifts
    // both limits.
    const wait = (config.waitSecondsBeforeNextRunPerUser ?? 0) * 1000;
    if ((!config.oncePerUser && !wait) || config.multiple) return false;
    // A form without a step away from INIT has not been sent and does not count.
    return this.forms.all
      .filter(({ form, senderId }) => form.templateId === id && senderId === user.id)
      .flatMap(({ form }) => form.histories.find(({ from }) => from === "INIT") ?? [])
      .some(({ createdAt }) => config.oncePerUser || Date.parse(createdAt) + wait > Date.now());
  }

  private ofCompany(tenantKey: string): KeptTemplate[] {
    // `filter` has made a new array, so sorting it leaves the order of `all` alone.
    return this.all
      .filter((kept) => kept.tenantKey === tenantKey)
      .sort((a, b) => a.template.position - b.template.position);
  }
}
