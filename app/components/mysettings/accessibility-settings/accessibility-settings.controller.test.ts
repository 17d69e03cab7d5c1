/*
 * Makes two changes in a row, of which the first fails to save, and checks what is shown and what
 * is sent. The failed setting has to return to its stored value, and the second save must not
 * carry the failed value with it.
 */
import { expect, test, vi } from "vitest";
import { reactive } from "vue";
import { ProfileEditsService } from "@/common/users/profile-edits.service";
import type { FrontendProperties } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { AccessibilitySettingsController } from "./accessibility-settings.controller";

const [RICH, CHAT] = [
  "showTextToSpeechForRichContent",
  "showTextToSpeechForChatAndComments",
] as const;

test("a setting that was not saved goes back, and does not come along with the next one", async () => {
  const me = reactive({ user: { frontendProperties: { accessibility: { [RICH]: true } } } });
  // The first call is rejected and stores nothing. Later calls write the properties into the user,
  // as a successful save would.
  const updateFrontendProperties = vi
    .fn(async (properties: FrontendProperties) => {
      Object.assign(me.user, { frontendProperties: properties });
    })
    .mockRejectedValueOnce(new Error("500"));
  const error = vi.fn();
  provide(NotificationFactory, { error });
  const currentUser = me as unknown as UserWrapper;
  provide(UserCacheService, { currentUser, getCurrentUser: async () => currentUser });
  provide(ProfileEditsService, { updateFrontendProperties });

  const settings = new AccessibilitySettingsController({}, vi.fn());
  // Neither change is awaited, so the second is made before the first has failed.
  settings.change(RICH, false);
  settings.change(CHAT, true);
  // Both new values show at once, before any save is over.
  expect([settings.isOn(RICH), settings.isOn(CHAT)]).toEqual([false, true]);
  await vi.waitFor(() => expect(settings.isSaving(CHAT)).toBe(false));

  // RICH is back at true, its stored value, while CHAT keeps the change.
  expect([settings.isOn(RICH), settings.isOn(CHAT)]).toEqual([true, true]);
  expect(error).toHaveBeenCalledOnce();
  // The properties are sent as a whole: had the failed change come along, RICH would be false
  // here.
  expect(updateFrontendProperties).toHaveBeenLastCalledWith({
    accessibility: { [RICH]: true, [CHAT]: true },
  });
});
