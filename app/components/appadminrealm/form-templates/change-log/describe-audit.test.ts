/*
 * Feeds describeAudit with small audits and compares the text keys of its sentences, in their
 * order. The caches for users and groups are replaced by stubs, so names need no back end.
 */
import { expect, test } from "vitest";
import type { FormTemplateAudit } from "@/common/forms/form";
import { UserCacheService } from "@/common/users/user-cache.service";
import { UserGroupCacheService } from "@/common/users/user-group-cache.service";
import { provide } from "@/registry";
import { describeAudit } from "./describe-audit";

const people = (...userIds: string[]) => ({ userIds });
const list = (...userIds: string[]) => [{ restriction: people(...userIds) }];

// A restriction without a previous value yields the general sentence. Recipients have no such
// rule: without a previous value, all current ones count as added.
test.each<[Partial<FormTemplateAudit>, string[]]>([
  [{}, ["form_template_changed"]],
  [{ selectRestriction: { current: people("ann") } }, ["form_template_changed"]],
  [{ title: {}, description: {} }, ["changed-title", "changed-description"]],
  [
    { selectRestriction: { previous: people("ann"), current: people("bob") } },
    ["select-restriction.users_added", "select-restriction.users_removed"],
  ],
  [
    { title: {}, recipients: { current: { L1: list("ann"), L2: list("bob") } } },
    ["changed-title", "recipients.users_added_in_step_1", "recipients.users_added_in_step_2"],
  ],
])("tells what has changed: %j", async (changes, expected) => {
  provide(UserGroupCacheService, { getUserGroups: async () => [] });
  provide(UserCacheService, {
    getUser: async (userId) =>
      ({ smallProfile: { userId, userDisplayNameShort: userId } }) as never,
  });
  const sentences = await describeAudit({ userId: "ada", createdAt: "", ...changes });
  // Sentences about people are markup and carry their key in html, while the others are plain
  // strings.
  const keys = sentences.map((sentence) =>
    typeof sentence === "string" ? sentence : sentence.html,
  );
  expect(keys.map((key) => key.replace("form-templates.audit.", ""))).toEqual(expected);
});
