/*
 * Backs a dialog that shows the address of a calendar feed and two switches for what the feed
 * holds. For the public area the address is put together on the spot and nothing is loaded;
 * otherwise it comes from the back end, where a conflict on reading leads to a feed being set up.
 * Answers to reading and writing alike pass through take(), which sets the address, the stored
 * switches and the edited ones together, while failures end in fail(). Edited switches reach the
 * back end only through save().
 */
import { t } from "@/base/language/texts";
import { BaseUrl } from "@/base/requests/base-url";
import { isEqual } from "@/base/utils/is-equal";
import type { UserCalendarFeed } from "@/common/users/user";
import { UserDataService } from "@/common/users/user-data.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

type Sources = Pick<UserCalendarFeed, "groupEnabled" | "companyEnabled">;

/** The address under which another calendar program finds the dates of the app. */
export class SubscribeToEventsController extends DialogController<
  { showForPublicArea?: boolean },
  void
> {
  private readonly data = inject(UserDataService);
  private readonly notifications = inject(NotificationFactory);

  readonly isPublic = Boolean(this.parameters.showForPublicArea);
  /** Unknown until the back end has answered. */
  address = this.isPublic ? publicAddress() : undefined;
  private saved?: Sources;
  chosen?: Sources;
  hasFailed = false;

  constructor(parameters: { showForPublicArea?: boolean }, close: () => void) {
    super(parameters, close);
    // Not awaited, so load() has to deal with its own failures.
    if (!this.isPublic) void this.load();
  }

  get hasChanged(): boolean {
    // take() builds two objects with the same values, so they have to be compared by content.
    // Before the first answer both are undefined.
    return !isEqual(this.chosen, this.saved);
  }

  async save(): Promise<void> {
    await this.change({ ...this.chosen!, resetEnabled: false });
  }

  undo(): void {
    // A copy, so that editing the choice leaves the stored values alone and hasChanged can still
    // tell the two apart.
    this.chosen = { ...this.saved! };
  }

  /** What was not saved is dropped. */
  async renewAddress(): Promise<void> {
    const isSure = await inject(VlPopupService).confirm(
      t("subscribe_to_events.popup.title.invalidate_old_calendar_feed"),
      t("subscribe_to_events.popup.body.invalidate_old_calendar_feed"),
      t("common.button.yes_invalidate"),
    );
    if (isSure) await this.change({ ...this.saved!, resetEnabled: true });
  }

  private async load(): Promise<void> {
    try {
      this.take(await this.data.getUserCalendarFeed());
    } catch (error) {
      // Whoever opens this for the first time has none yet.
      if (!inject(ServerErrorService).conflict(error)) return this.fail(error, "getting");
      const all = { groupEnabled: true, companyEnabled: true, resetEnabled: true };
      // The second callback is needed because the try above does not cover its own catch block: a
      // rejection here would go unhandled.
      await this.data.setUserCalendarFeed(all).then(
        (feed) => this.take(feed),
        (failure) => this.fail(failure, "setting"),
      );
    }
  }

  private async change(feed: Sources & { resetEnabled: boolean }): Promise<void> {
    this.notifications.showWithSpinner();
    try {
      this.take(await this.data.setUserCalendarFeed(feed));
      this.notifications.success();
    } catch (error) {
      this.fail(error, "setting");
    }
  }

  private take({ url, groupEnabled, companyEnabled }: UserCalendarFeed): void {
    this.address = url;
    this.saved = { groupEnabled, companyEnabled };
    this.chosen = { groupEnabled, companyEnabled };
    this.hasFailed = false;
  }

  private fail(error: unknown, doing: string): void {
    this.hasFailed = true;
    // The spinner comes from change(). After load() none was shown by this dialog.
    this.notifications.hide();
    const text = `SubscribeToEventsController: Error ${doing} calendar feed`;
    inject(ServerErrorService).report(error, text);
  }
}

function publicAddress(): string {
  const { serverAppKey, serverTenantKey } = BASE_CONFIG.settings;
  const path = `calendar/public/ical/appkey/${serverAppKey}/tenantkey/${serverTenantKey}/all.ics`;
  // The page's own address serves as the base, so a relative content path also becomes a full
  // address that another program can use.
  return new URL(`${BaseUrl.content}${path}?language=de`, location.href).href;
}
