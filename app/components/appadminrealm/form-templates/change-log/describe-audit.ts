/*
 * Turns one audit of a form template into sentences. Title and description give a fixed sentence
 * if the audit has them; restrictions and recipients are first brought to a Change with united
 * ids, from which describePeople works out who came and who went. The order is title, description,
 * people, and a general sentence stands in when nothing else can be told.
 */
import type { Markup, Wording } from "@/base/language/markup";
import { t, type TextKey } from "@/base/language/texts";
import type { FormRecipients, FormTemplateAudit } from "@/common/forms/form";
import { generateUserInfo } from "@/common/users/change-sentences";
import { type Restriction, type StoredRestriction, unite } from "@/common/users/restriction";

type Change = { previous?: Restriction; current?: Restriction };

/** What somebody has changed of a template, in words: a sentence without its subject for each. */
export async function describeAudit(audit: FormTemplateAudit): Promise<Wording[]> {
  const { title, description, recipients } = audit;
  // The four run side by side, yet Promise.all keeps their order. If one fails, the whole
  // description fails.
  const people = await Promise.all([
    describePeople("select-restriction", ofRestriction(audit.selectRestriction)),
    describePeople("start-restriction", ofRestriction(audit.startRestriction)),
    describePeople("recipients", ofStep("L1", recipients), "_in_step_1"),
    describePeople("recipients", ofStep("L2", recipients), "_in_step_2"),
  ]);
  const sentences = [
    ...(title ? [t("form-templates.audit.changed-title")] : []),
    ...(description ? [t("form-templates.audit.changed-description")] : []),
    ...people.flat(),
  ];
  return sentences.length > 0 ? sentences : [t("form-templates.audit.form_template_changed")];
}

/** Of the first restriction of a template there is nothing to tell. */
function ofRestriction(change: FormTemplateAudit["selectRestriction"]): Change {
  const { previous, current } = change ?? {};
  const one = (restriction: StoredRestriction) => unite([restriction]);
  // With an empty Change, describePeople compares nobody with nobody. This also covers a
  // restriction that was taken away altogether.
  return previous && current ? { previous: one(previous), current: one(current) } : {};
}

function ofStep(step: "L1" | "L2", change: FormTemplateAudit["recipients"]): Change {
  // Only the restrictions go on, so a new title of a list is not told. A missing step counts as
  // nobody.
  const all = (recipients?: FormRecipients | null) =>
    unite((recipients?.[step] ?? []).map(({ restriction }) => restriction));
  return { previous: all(change?.previous), current: all(change?.current) };
}

function describePeople(what: string, change: Change, ending = ""): Promise<Markup[]> {
  const { previous = unite([]), current = unite([]) } = change;
  // For example "recipients", "users_added" and "_in_step_1" give
  // form-templates.audit.recipients.users_added_in_step_1. The cast keeps the compiler from
  // checking the key, so a renamed text has to be followed up here by hand.
  const text = (done: string) => `form-templates.audit.${what}.${done}${ending}` as TextKey;
  return generateUserInfo(
    {
      addedUserIds: missingIn(previous.userIds, current.userIds),
      removedUserIds: missingIn(current.userIds, previous.userIds),
      addedUserGroupIds: missingIn(previous.userGroupIds, current.userGroupIds),
      removedUserGroupIds: missingIn(current.userGroupIds, previous.userGroupIds),
    },
    {
      usersAdded: text("users_added"),
      usersRemoved: text("users_removed"),
      userGroupsAdded: text("user_groups_added"),
      userGroupsRemoved: text("user_groups_removed"),
    },
  );
}

/**
 * Gives those of the second list that the first lacks: ["ann"] and ["ann", "bob"] give ["bob"].
 * With the sides swapped it finds who was removed.
 */
const missingIn = (ids: string[], others: string[]) => others.filter((id) => !ids.includes(id));
