import { appEvents } from "@/base/events/app-events";
import { sortedByName } from "@/base/language/sort-names";
import { t } from "@/base/language/texts";
import { LatestQuestion } from "@/base/requests/latest-question";
import { whilePageStays } from "@/base/utils/leave-page";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { AdminList, WithOthers } from "./admin-list";
import { moveEntries, type Places, placesOf } from "./entry-places";

/** A list of the administration: everything of one kind that the company has. */
export class AdminListController<T extends object> extends Controller {
  private readonly notifications = inject(NotificationFactory);

  readonly loading = new LatestQuestion();
  entries?: WithOthers<T>[];
  /** The entry that was just made here: it may stand far below. */
  added?: T;
  private stored: Places = new Map();

  constructor(private readonly list: AdminList<T>) {
    super();
    this.untilEnd(
      () => this.loading.drop(),
      appEvents.on("language:changed", () => void this.load()),
    );
  }

  override beforeEnter(): void {
    void this.load();
  }

  /** Answers when it is over, well or not. */
  async load(): Promise<void> {
    const entries = await this.loading.ask(() => this.list.load());
    if (!entries) return;
    this.entries = this.list.reorder ? entries : this.byName(entries);
    this.stored = this.places;
  }

  /** Without an entry, a new one begins. */
  edit = (entry?: T) => this.change(() => this.list.edit(entry));

  /** For a dialog that answers whether anything may have changed. */
  change = async (dialog: () => Promise<unknown>): Promise<void> => {
    const known = new Set(this.all.map(this.list.idOf));
    if (!(await dialog())) return;
    await this.load();
    this.added = this.all.find((entry) => !known.has(this.list.idOf(entry)));
  };

  async putBelow(above: WithOthers<T>, entry: T): Promise<void> {
    this.entries = this.entries!.filter((other) => other !== entry);
    above.below = [...(above.below ?? []), entry];
    await this.saveOrder();
  }

  async saveOrder(): Promise<void> {
    const { places, stored } = this;
    if ([...places].join("|") === [...stored].join("|")) return;
    // An answer from before would put the entries back for a moment.
    this.loading.drop();
    this.notifications.showWithSpinner();
    try {
      // Without an answer, what is known has to do.
      const present = await whilePageStays(this.list.load().catch(() => undefined));
      await this.list.reorder!(
        present ? moveEntries(present, stored, places, this.list) : this.entries!,
      );
    } catch {
      return;
    }
    await this.load();
    this.notifications.success();
  }

  async view(entry: T): Promise<void> {
    const { isReadable, refresh, open } = this.list.view!;
    // Somebody else may have made it a moment ago.
    if (!isReadable(entry)) {
      const text = "AdminListController: Error loading what may be read";
      try {
        await inject(ServerErrorService).told(text, refresh());
      } catch {
        return;
      }
    }
    if (!isReadable(entry)) {
      return this.notifications.error(
        t("common.notification.body.no_read_permission"),
        t("common.notification.title.no_read_permission"),
      );
    }
    await open(entry);
    inject(NavigationService).broadcastAppAdminConsoleOpenedOrClosed();
  }

  private get all(): T[] {
    return (this.entries ?? []).flatMap((entry) => [entry, ...(entry.below ?? [])]);
  }

  private get places(): Places {
    return placesOf(this.entries!, this.list);
  }

  private byName(entries: T[]): T[] {
    return sortedByName(entries, (entry) => this.list.describe(entry).name);
  }
}
