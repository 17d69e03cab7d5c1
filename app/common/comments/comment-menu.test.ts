/*
 * Checks the menu of a comment and the dialog that edits one. The menu is read from what reaches
 * the mocked action sheet, so nothing is drawn. The dialog's controller is built directly, with
 * `load` and `save` standing for the server; counting calls of the notifications, the question and
 * `save` shows which way an edit has gone.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { provide } from "@/registry";
import type { SheetButton } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { showCommentMenu } from "./comment-menu";
import { EditCommentController } from "./edit-comment.controller";

const COPY = "channel.asbutton.comment.copy_text";
const EDIT = "common.button.edit";
const TASK = "common.label.create_task";
const REPORT = "report-content.label.report";
const DELETE = "common.button.delete";

const show = vi.fn();
const success = vi.fn();
/**
 * Reporting needs both a support address and `reportUserEnabled`; without either of them REPORT
 * would be missing from the menus below.
 */
const company = {
  appKey: "corvane",
  tenantKey: "corvane",
  supportEmail: "help@corvane.example",
  reportUserEnabled: true,
};

beforeEach(() => {
  show.mockClear();
  success.mockClear();
  provide(UserService, { getUserId: () => "me" });
  provide(TenantConfigurationService, { getTenantProperties: () => company });
  provide(VlActionSheetService, { show });
  provide(NotificationFactory, { showWithSpinner: vi.fn(), success });
});

/**
 * Opens the menu for a comment by somebody else, changed by what the test passes in, and returns
 * what the action sheet was given.
 */
function menuOf(comment: Partial<Parameters<typeof showCommentMenu>[0]>) {
  showCommentMenu({
    id: "k1",
    userId: "other",
    text: "<p>Well done</p>",
    load: async () => undefined,
    save: async () => {},
    delete: async () => {},
    describe: () => "",
    ...comment,
  });
  const { title, buttons } = show.mock.lastCall![0] as { title: string; buttons: SheetButton[] };
  const tap = (text: string) => buttons.find((button) => button.text === text)!.onTap!();
  return { title, texts: buttons.map(({ text }) => text), tap };
}

// The lists are compared with their order, so they also fix where a button stands. The signed-in
// person is "me": the author gets EDIT and DELETE without `mayDelete`, and no REPORT.
test.each([
  { who: "a reader", comment: {}, texts: [COPY, REPORT] },
  { who: "a reader with tasks", comment: { createTask: vi.fn() }, texts: [COPY, TASK, REPORT] },
  { who: "an owner", comment: { mayDelete: true }, texts: [COPY, REPORT, DELETE] },
  { who: "its author", comment: { userId: "me" }, texts: [COPY, EDIT, DELETE] },
])("the menu of a comment offers $who what they may do", ({ comment, texts }) => {
  expect(menuOf(comment).texts).toEqual(texts);
});

// Both sides of the limit: 100 signs stay whole, 101 are cut to 100 and get three dots. The tags
// do not count.
test("a long comment is named by its first hundred signs, without its markup", () => {
  expect(menuOf({ text: `<p>${"a".repeat(100)}</p>` }).title).toBe("a".repeat(100));
  expect(menuOf({ text: `<p>${"a".repeat(101)}</p>` }).title).toBe(`${"a".repeat(100)}...`);
});

test("an edit that could not be saved stays in its dialog, and is not called a success", async () => {
  const close = vi.fn();
  // Fails once and then succeeds, so the same controller goes through both ways.
  const save = vi.fn().mockRejectedValueOnce(new Error("No network")).mockResolvedValue(undefined);
  // The same text as the dialog was opened with: nobody has changed the comment meanwhile, and
  // only `save` decides the outcome.
  const load = async () => ({ text: "<p>Old</p>", galleryIds: [] });
  const vm = new EditCommentController({ id: "k1", text: "<p>Old</p>", load, save }, close);
  await vm.save("<p>New</p>");
  // `save` of the controller resolves even though the server refused; that the dialog stays open
  // and no success is told are the signs of the failure.
  expect([success, close].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
  await vm.save("<p>New</p>");
  expect([success, close].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test("a comment that was rewritten or deleted in another window is not replaced without a question", async () => {
  const save = vi.fn();
  const gone = vi.fn(async () => undefined);
  // Declines unless a test step says otherwise.
  const confirm = vi.fn(async () => false);
  provide(NotificationFactory, {
    showWithSpinner: vi.fn(),
    success,
    gone,
    // Passes straight on to the question, so that the answer of `confirm` decides.
    interruptedBy: (question) => question(),
  });
  provide(VlPopupService, { confirm: confirm as never });
  const load = vi.fn().mockResolvedValue({ text: "Newer", galleryIds: [] });
  const vm = new EditCommentController({ id: "k1", text: "Old", load, save }, () => undefined);
  await vm.save("Mine");
  // The dialog was opened with "Old" and the server has "Newer": the person is asked, declines,
  // and nothing is saved.
  expect([confirm, gone, save].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 0]);
  // For one call the comment is deleted. That is told through `gone`, without another question, so
  // `confirm` stays at one call. Later calls find "Newer" again.
  load.mockResolvedValueOnce(undefined);
  await vm.save("Mine");
  expect([confirm, gone, save].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 0]);
  confirm.mockResolvedValueOnce(true);
  await vm.save("Mine");
  // Once the person agrees, their own text is saved in place of "Newer".
  expect(save.mock.lastCall).toEqual([{ text: "Mine", galleryIds: [] }]);
});

test("a comment can lose a file and keep its words, and files that are not known yet stay", async () => {
  const save = vi.fn();
  // Only "g1" is known; "g2" belongs to the comment, but its document has not come yet.
  const documents = [{ galleryId: "g1" }] as never;
  const load = async () => ({ text: "Plan", galleryIds: ["g1", "g2"] });
  const vm = new EditCommentController(
    { id: "k1", text: "Plan", galleryIds: ["g1", "g2"], documents, load, save },
    () => undefined,
  );
  expect(vm.hasUnsavedChanges()).toBe(false);
  // Takes the id out of the draft only. The list of documents is filtered by the draft, so it is
  // empty at once, while `save` has not been called.
  vm.remove("g1");
  expect(vm.documents).toEqual([]);
  expect(vm.hasUnsavedChanges()).toBe(true);
  await vm.save("Plan");
  // "g2" was not visible in the dialog and must still be sent, or saving would drop a file that
  // the person did not remove.
  expect(save).toHaveBeenCalledWith({ text: "Plan", galleryIds: ["g2"] });
});
