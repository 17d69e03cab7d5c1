/*
 * Checks in which order the choices open another dialog and close their own. The stubs and the
 * close callback write into one shared list, so a single comparison finds wrong order, omissions
 * and extras.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { RegistrationService } from "@/common/registration/registration.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { SwitchController } from "./switch.controller";

const done: string[] = [];
const closes = (name: string) => async () => {
  done.push(name);
  return null;
};
let agrees: boolean;
let dialog: SwitchController;

beforeEach(() => {
  // Emptied in place, since the stubs hold on to this very array.
  done.length = 0;
  // The constructor subscribes to the tenant properties, so it needs this stub, though the
  // listener is never called here.
  provide(TenantConfigurationService, { getAndNotifyTenantProperties: vi.fn() });
  provide(RegistrationService, { showExplicitConfirmationPopup: async () => agrees });
  provide(VlModalService, {
    showSignin: closes("sign-in"),
    showRegister: closes("register"),
    showForgotpassword: closes("forgotten password"),
    showRequestCode: closes("request"),
  });
  dialog = new SwitchController({}, () => void done.push("closed"));
});

test.each([
  { choice: () => dialog.openSigninModal(), then: ["sign-in", "closed"] },
  { choice: () => dialog.openForgotpasswordModal(), then: ["closed", "forgotten password"] },
  { choice: () => dialog.openRequestCodeModal(), then: ["request", "closed"] },
  { choice: () => dialog.openRegisterModal(), then: ["register", "closed"] },
  { choice: () => dialog.openRegisterModal(), disagrees: true, then: [] },
])("a choice does, in this order: $then", async ({ choice, disagrees, then }) => {
  // Takes effect although the stub is already registered, because that reads `agrees` only when
  // asked. Declining must leave the list empty: nothing opens and nothing closes.
  agrees = !disagrees;
  await choice();
  expect(done).toEqual(then);
});
