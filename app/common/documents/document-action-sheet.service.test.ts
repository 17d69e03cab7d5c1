import { beforeEach, expect, test } from "vitest";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject, provide } from "@/registry";
import type { SheetButton } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { DocumentMetadata } from "./document";
import { type DocumentActions, DocumentActionSheetService } from "./document-action-sheet.service";
import { DocumentCacheService } from "./document-cache.service";
import { DocumentOpenerService } from "./document-opener.service";

const STATISTICS = "documents.asbutton.show_document_statistic";
const file = { galleryId: "d1", filename: "plan.docx", type: "", groupId: "g1" };

let company: TenantProperties;
let buttons: SheetButton[];
const textsOf = () => buttons.map(({ text }) => text);

beforeEach(() => {
  company = {} as TenantProperties;
  provide(UserService, { getUserId: () => "me", signInNumber: 1 });
  provide(TenantConfigurationService, { getTenantProperties: () => company });
  provide(VlActionSheetService, {
    show: async (sheet) => {
      buttons = sheet.buttons;
      return undefined;
    },
  });
});

test.each<[type: string, actions: DocumentActions, hasStatistics: boolean, isHidden?: boolean]>([
  ["", { isOwner: true }, true],
  ["", {}, false],
  ["event", { isOwner: true }, true],
  ["article", { isOwner: true }, true],
  ["article", { isOwner: true }, false, true],
  ["article", { isOwner: true, isForPublicArea: true }, false],
  ["task", { isOwner: true }, false],
  ["form", { isOwner: true }, false],
])("who has opened a file of type '%s' for %o: %s", (type, actions, hasStatistics, isHidden) => {
  company.hideArticleUserReadDetails = isHidden;
  const sheets = inject(DocumentActionSheetService);
  sheets.showDocumentActionSheet({ ...file, type } as DocumentMetadata, actions);
  expect(textsOf().includes(STATISTICS)).toBe(hasStatistics);
});

test("a file says that it is being deleted, and is gone from every list, or back when that fails", async () => {
  const answers: ((hasWorked: boolean) => void)[] = [];
  provide(VlPopupService, { confirmDelete: (async () => true) as never });
  provide(GroupCacheService, {
    getGroupWrapper: () => ({ isCurrentUserGroupOwner: true }) as never,
  });
  provide(DocumentCacheService, {
    getDocument: () => undefined,
    deleteDocument: () =>
      new Promise((resolve, reject) => {
        answers.push((hasWorked) => (hasWorked ? resolve() : reject(new Error("500"))));
      }),
  });
  const { states } = inject(DocumentOpenerService);
  const sheets = inject(DocumentActionSheetService);
  for (const [hasWorked, state] of [[false, undefined] as const, [true, "gone"] as const]) {
    sheets.showGenericDocumentActionSheet(file as DocumentMetadata, {});
    void buttons.at(-1)!.onTap!();
    await expect.poll(() => states.d1).toBe("deleting");
    answers.pop()!(hasWorked);
    await expect.poll(() => states.d1).toBe(state);
  }
});
