/*
 * Works out what a listed file belongs to, with a label, a name and mostly a way to get there. Ids
 * come from the level keys, or else from the fields for each kind. Without a usable id the list is
 * empty, except for a personal document, which is shown by its names and can't be opened.
 */
import { t } from "@/base/language/texts";
import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { inject } from "@/registry";
import { leaveDialogs } from "@/ui/modal/leave-dialogs";
import { NavigationService } from "@/ui/navigation/navigation.service";
import type { DocumentMetadata } from "../document";

/** What a file belongs to, in a list of files from everywhere. */
interface Owner {
  kind: string;
  name: string;
  /** Leads there. */
  open?: () => void;
}

/** The nearest comes first: an event, then its group. */
export function ownersOf(document: DocumentMetadata): Owner[] {
  const navigation = inject(NavigationService);
  const { type, groupId, channelId, articleId, templateId, formId } = document;
  const owner = document.firstLevelKey ?? groupId ?? channelId ?? templateId;
  const secondLevelKey = document.secondLevelKey ?? articleId ?? formId ?? "";
  const [first, second] = [document.firstLevelName, document.secondLevelName].map(nameFrom) as [
    string,
    string,
  ];
  // Needs no id, so it comes before the check for an owner. A missing name leaves no stray comma.
  if (type === "dispatch_mapping") {
    const name = [first, second].filter(Boolean).join(", ");
    return [{ kind: t("common.label.personal_document"), name }];
  }
  if (type === "task") {
    // Looked up separately, as owner leaves taskId out.
    const taskId = document.taskId ?? document.firstLevelKey;
    const open = leave(() => navigation.navigateToTask(taskId!));
    return taskId ? [{ kind: t("common.label.task"), name: first, open }] : [];
  }
  if (!owner) return [];

  // Without a name it is taken for a chat. Files of events list this entry second.
  const group = {
    kind: first ? t("common.label.group") : t("common.label.chat"),
    name: first,
    open: leave(() => navigation.navigateToGroup(owner)),
  };
  switch (type) {
    case "":
      return [group];
    case "event": {
      // Not wrapped in leave, so the dialogs aren't left first.
      const open = () => navigation.showEventDetailsModal(owner, secondLevelKey);
      return [{ kind: t("common.label.event"), name: second, open }, group];
    }
    case "article": {
      // Called with the post's id for the post, and with none for the channel itself.
      const open = (articleId?: string) =>
        leave(() => navigation.navigateToChannel(owner, { articleId }));
      return [
        { kind: t("common.label.post"), name: second, open: open(secondLevelKey) },
        { kind: t("common.label.channel"), name: first, open: open() },
      ];
    }
    // Forms, campaigns and surveys; a missing form id is passed on as an empty string.
    default: {
      const open = leave(() => navigation.navigateToFormTemplate(owner, secondLevelKey));
      return [{ kind: t(`common.label.${type}`), name: first, open }];
    }
  }
}

const nameFrom = (names?: LanguageContainer) =>
  inject(VlLanguageService).getLanguageContentViaContainer(names) ?? "";

/** Another page opens below the dialogs. */
function leave(navigate: () => Promise<void>): () => Promise<void> {
  return async () => {
    // If the dialogs aren't left, the page doesn't change either.
    if (await leaveDialogs()) await navigate();
  };
}
