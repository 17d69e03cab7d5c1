/*
 * Puts written addresses into the link dialog's controller and checks what it closes with. The
 * checks of the field and the completing of an address run for real; only the closing is a mock.
 */
import { expect, test, vi } from "vitest";
import { EditLinkController } from "./edit-link.controller";

const ENTITY = "group-id=g1;message-id=m1";

test.each([
  ["corvane.example:8080/a", "https://corvane.example:8080/a"],
  ["intranet:8080", "https://intranet:8080"],
  ["ada@corvane.example", "mailto:ada@corvane.example"],
  ["corvane.example/@ada", "https://corvane.example/@ada"],
  ["+49 (40) 12-34", "tel:+49401234"],
  ["112", "tel:112"],
  ["tel:112", "tel:112"],
  [" mailto:ada@corvane.example ", "mailto:ada@corvane.example"],
  ["#/tasks", "#/tasks"],
  [ENTITY, ENTITY],
  ["our page", undefined],
  ["javascript:alert(1)", undefined],
  ["C:\\plans\\2027.docx", undefined],
  ["https://", undefined],
])("%s leads to %s", (written, address) => {
  const closeModal = vi.fn();
  const vm = new EditLinkController({ title: "Link", address: ENTITY }, closeModal);
  vm.address.put(written);
  vm.done();
  // No address expected means that the check failed and the dialog stayed open, so the mock has no
  // calls.
  expect(closeModal.mock.calls).toEqual(address ? [[address]] : []);
});
