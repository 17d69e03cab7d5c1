/*
 * Changes accounts in a fixed sequence: ask in a popup, send the request behind a spinner, write
 * the expected outcome into the user cache and, for some changes, tell the rest of the app by
 * event. Changes of state and role are rows of a table that one method works through; blocking has
 * a method of its own, and ending one's own account branches off to a lock followed by a sign-out.
 * A declined question and a failed request both answer false, so callers need not catch a refused
 * change.
 */
import { appEvents } from "@/base/events/app-events";
import { t, type TextKey, tMarkup } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { User } from "./user";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";

/**
 * Merged into the map of app events, so that these names and their payloads are checked at compile
 * time.
 */
declare module "@/base/events/app-events" {
  interface AppEvents {
    "user:deleted": { userId: string };
    /** The signed-in person no longer wants to hear from somebody. */
    "user:blocked": { userId: string };
  }
}

/**
 * `texts` is a suffix, `okText` a whole key: with "delete_user" the title is
 * "editprofile.popup.title.delete_user" and the body "editprofile.popup.body.delete_user". A new
 * row needs both of these texts.
 */
interface AccountChange {
  /** The end of the keys of its texts. */
  texts: string;
  okText: TextKey;
  /** What the record says afterwards. */
  outcome: Partial<User>;
}

/** By the call that makes the change. */
const CHANGES = {
  activateUser: {
    texts: "activate_user",
    okText: "editprofile.popup.oktext.activate_user",
    outcome: { enabled: true },
  },
  deactivateUser: {
    texts: "deactivate_user",
    okText: "editprofile.popup.oktext.deactivate_user",
    outcome: { enabled: false },
  },
  deleteUser: {
    texts: "delete_user",
    okText: "editprofile.popup.oktext.delete_user",
    outcome: { state: "DELETED" },
  },
  addRoleAppAdmin: {
    texts: "add_role_app_admin",
    okText: "common.button.yes_make",
    outcome: { admin: true },
  },
  removeRoleAppAdmin: {
    texts: "remove_role_app_admin",
    okText: "common.button.yes_withdraw",
    outcome: { admin: false },
  },
  addRoleAppSuperior: {
    texts: "add_role_app_superior",
    okText: "common.button.yes_make",
    outcome: { superior: true },
  },
  removeRoleAppSuperior: {
    texts: "remove_role_app_superior",
    okText: "common.button.yes_withdraw",
    outcome: { superior: false },
  },
} as const satisfies Record<string, AccountChange>;

/** What some may do with the accounts of others. Everything is asked first, and answers whether it was done. */
export class AccountChangesService {
  private readonly data = inject(UserDataService);
  private readonly user = inject(UserService);
  private readonly popups = inject(VlPopupService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);
  private get users() {
    return inject(UserCacheService);
  }

  /**
   * Arrow functions keep `this`, so these members can be handed over as bare callbacks.
   */
  activateUser = (userId: string) => this.change(userId, "activateUser");
  deactivateUser = (userId: string) => this.change(userId, "deactivateUser");
  deleteUser = (userId: string) => this.change(userId, "deleteUser");
  addRoleAppAdmin = (userId: string) => this.change(userId, "addRoleAppAdmin");
  removeRoleAppAdmin = (userId: string) => this.change(userId, "removeRoleAppAdmin");
  addRoleAppSuperior = (userId: string) => this.change(userId, "addRoleAppSuperior");
  removeRoleAppSuperior = (userId: string) => this.change(userId, "removeRoleAppSuperior");
  blockUser = (userId: string) => this.setBlocked(userId, true);
  unblockUser = (userId: string) => this.setBlocked(userId, false);

  /**
   * Works through one row of CHANGES. The key also names the method of UserDataService that is
   * called, so a new row needs a method of the same name there that takes the user id.
   */
  private async change(userId: string, change: keyof typeof CHANGES): Promise<boolean> {
    const { user, smallProfile } = await this.users.getUser(userId);
    const isEnd = change === "deactivateUser" || change === "deleteUser";
    // Stands before the check for one's own account, so whoever is signed in with this account is
    // refused, too, instead of being asked whether to delete it.
    if (isEnd && user.username === BASE_CONFIG.settings.appReviewUserName) return this.refuse();
    if (isEnd && userId === this.user.getUserId()) return this.deleteOwnAccount();

    const { texts, okText, outcome } = CHANGES[change];
    const { userDisplayName } = smallProfile;
    const isConfirmed = await this.popups[change === "deleteUser" ? "confirmDelete" : "confirm"](
      tMarkup(`editprofile.popup.title.${texts}` satisfies TextKey, { userDisplayName }),
      t(`editprofile.popup.body.${texts}` satisfies TextKey, { userDisplayName }),
      t(okText),
    );
    if (!isConfirmed) return false;
    if (!(await this.send(() => this.data[change](userId)))) {
      // Somebody else may have changed the account meanwhile.
      this.refresh(userId);
      return false;
    }
    // The outcome is noted before the event goes out, so that listeners do not start from the old
    // state.
    this.show(userId, outcome);
    if (change === "deleteUser") appEvents.emit("user:deleted", { userId });
    return true;
  }

  /**
   * Needs no loaded person, as these texts carry no name. Both directions use the one call
   * blockUser, told apart by the flag, and just blocking sends an event. After a failure nothing
   * is reloaded, unlike in change().
   */
  private async setBlocked(userId: string, blockedByMe: boolean): Promise<boolean> {
    const texts = blockedByMe ? "block_user" : "unblock_user";
    const isConfirmed = await this.popups.confirm(
      t(`report-content.popup.title.${texts}` satisfies TextKey),
      t(`report-content.popup.body.${texts}` satisfies TextKey),
      t(blockedByMe ? "common.button.yes_block" : "common.button.yes_unblock"),
    );
    if (!isConfirmed) return false;
    if (!(await this.send(() => this.data.blockUser(userId, blockedByMe)))) return false;
    this.show(userId, { blockedByMe });
    if (blockedByMe) appEvents.emit("user:blocked", { userId });
    return true;
  }

  /** The app stores try every new version with this account. */
  private async refuse(): Promise<false> {
    await this.popups.alert(
      t("editprofile.popup.title.do_not_delete_or_deactivate_apple_review_user"),
      t("editprofile.popup.body.do_not_delete_or_deactivate_apple_review_user"),
      t("common.button.ok_got_it"),
    );
    return false;
  }

  private async deleteOwnAccount(): Promise<boolean> {
    const isConfirmed = await this.popups.confirmDelete(
      t("editprofile.popup.title.delete_your_account"),
      t("editprofile.popup.body.delete_your_account"),
      t("common.button.yes_delete"),
    );
    if (!isConfirmed || !(await this.send(() => this.lockMe()))) return false;
    appEvents.emit("close-all-modals");
    if (this.user.signedIn()) await this.user.signOut({ dropsWritten: true });
    this.notifications.success();
    return true;
  }

  /**
   * Has to catch inside the request: otherwise send() would report the error and answer false, and
   * the sign-out would be skipped.
   */
  private async lockMe(): Promise<void> {
    try {
      // The id is there: change() has found it equal to the one it was called with before coming
      // here.
      await this.data.lockMe(this.user.getUserId()!);
    } catch (error) {
      // The account may be gone before the back end has answered.
      if (!this.serverErrors.unauthorized(error)) throw error;
    }
  }

  /** Lets nothing else be done meanwhile, and tells of a failure. Answers whether there was none. */
  private async send(request: () => Promise<unknown>): Promise<boolean> {
    // Shown before request() is called, which is why send() takes a function and not a promise
    // that is already running.
    this.notifications.showWithSpinner();
    try {
      await this.serverErrors.told("AccountChangesService: Error changing an account", request());
      return true;
    } catch {
      return false;
    }
  }

  /** Everybody who shows the person shows the outcome at once, and soon what else the change has brought. */
  private show(userId: string, outcome: Partial<User>): void {
    this.users.noteChange(userId, outcome);
    this.notifications.success();
    // The back end may no longer know who is deleted, and screens would lose the person's name.
    if (outcome.state !== "DELETED") this.refresh(userId);
  }

  /**
   * Nobody awaits this, so a failed load is swallowed here; otherwise it would surface as an
   * unhandled rejection.
   */
  private refresh(userId: string): void {
    this.users.refreshUser(userId).catch(() => undefined);
  }
}
