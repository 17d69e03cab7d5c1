/*
 * Opens the nearest owner of files of several kinds and checks which navigation is called with
 * which ids. Level keys and plain ids must lead to the same place.
 */
import { expect, test, vi } from "vitest";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import type { DocumentMetadata } from "../document";
import { ownersOf } from "./owners-of";

test.each<[Partial<DocumentMetadata>, string, unknown[]]>([
  [{ type: "", groupId: "g" }, "navigateToGroup", ["g"]],
  [{ type: "event", groupId: "g", secondLevelKey: "e" }, "showEventDetailsModal", ["g", "e"]],
  [{ type: "article", firstLevelKey: "c", secondLevelKey: "a" }, "navigateToChannel", ["c", "a"]],
  [{ type: "article", channelId: "c", articleId: "a" }, "navigateToChannel", ["c", "a"]],
  [{ type: "task", taskId: "t" }, "navigateToTask", ["t"]],
  [{ type: "survey", templateId: "t", formId: "f" }, "navigateToFormTemplate", ["t", "f"]],
])("the file %j leads to what it belongs to", async (document, operation, ids) => {
  // The names come out empty; the ids are what matters here.
  provide(VlLanguageService, { getLanguageContentViaContainer: () => undefined });
  const went = vi.fn();
  // Flattens the second argument, a string or an object, into the list of ids: "c" with {
  // articleId: "a" } is noted as ["c", "a"].
  const go = (name: string) => async (id: string, more?: string | object) =>
    went(name, [id, ...Object.values(typeof more === "string" ? { more } : (more ?? {}))]);
  provide(NavigationService, {
    navigateToGroup: go("navigateToGroup"),
    showEventDetailsModal: go("showEventDetailsModal"),
    navigateToChannel: go("navigateToChannel"),
    navigateToTask: go("navigateToTask"),
    navigateToFormTemplate: go("navigateToFormTemplate"),
  });
  ownersOf(document as DocumentMetadata)[0]!.open!();
  // An opener may first wait for the dialogs to be left, so the call can come after open has
  // returned.
  await vi.waitFor(() => expect(went).toHaveBeenCalledWith(operation, ids));
});
