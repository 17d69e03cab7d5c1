/*
 * Keeps the admin's list of definitions, with the number of possible senders for each. Entering
 * the page starts a load, and a successful edit or a new order loads again, so what is shown comes
 * from the service. Every load also records the order of ids, which saveOrder compares with the
 * list as it was rearranged on the screen. Sender counts arrive later, one by one.
 */
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { SharedLoad } from "@/base/records/shared-load";
import type { DocumentDispatchDefinition } from "@/common/document-dispatch/dispatch";
import { DispatchDefinitionsService } from "@/common/document-dispatch/dispatch-definitions.service";
import { loadUserVisibility } from "@/common/users/user-visibility";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** All kinds of documents that are sent one by one, in their order. */
export class DocumentDispatchAdminController extends Controller {
  private readonly service = inject(DispatchDefinitionsService);
  private readonly notifications = inject(NotificationFactory);
  private readonly load = new SharedLoad(async () => {
    const definitions = await this.service.loadDocumentDispatchDefinitionsForAdminRealm();
    // The loader returns a function instead of assigning at once, so that list, order and counts
    // change together when SharedLoad applies the result.
    return () => {
      this.definitions = definitions;
      this.loadedOrder = definitions.map(({ id }) => id);
      // Not awaited: the list can appear while the counts are still loading, and a slow count
      // holds up nothing else.
      for (const definition of definitions) void this.countSenders(definition);
    };
  });

  /**
   * Undefined until the first load has succeeded, which tells "not loaded" from an empty list.
   */
  definitions?: DocumentDispatchDefinition[];
  /** How many people may send each, or "?". */
  userCounts: Record<string, number | "?"> = {};
  /**
   * A separate list of ids, because definitions itself is rearranged and could not serve as its
   * own comparison.
   */
  private loadedOrder: string[] = [];

  override beforeEnter(): void {
    void this.refresh();
  }

  get hasFailed(): boolean {
    return this.load.state(!this.definitions).endsWith("error");
  }

  nameOf = (definition: DocumentDispatchDefinition) => this.service.nameOf(definition);
  descriptionOf = ({ description }: DocumentDispatchDefinition) =>
    inject(VlLanguageService).getLanguageContentViaContainer(description);

  /** Answers when it is over, well or not. */
  async refresh(): Promise<void> {
    // The rejection ends here, so callers can await or ignore this without a catch. The failure
    // can still be read through hasFailed, which asks the same load.
    await this.load.runAgain().catch(() => undefined);
  }

  /** Without a definition, a new one begins. */
  async edit(documentDispatchDefinition?: DocumentDispatchDefinition): Promise<void> {
    const modals = inject(VlModalService);
    const result = await modals.showAddOrEditDocumentDispatchDefinition({
      documentDispatchDefinition,
    });
    // A dialog closed without a result has changed nothing, so there is no need to load again.
    if (result) await this.refresh();
  }

  async saveOrder(): Promise<void> {
    const order = this.definitions!.map(({ id }) => id);
    // Loaded as a, b, c and moved to a, c, b, the texts "a,b,c" and "a,c,b" differ and the order
    // is sent. Moved back again they match, and this returns before any spinner shows.
    if (order.join() === this.loadedOrder.join()) return;
    this.notifications.showWithSpinner();
    try {
      await this.service.reorderDocumentDispatchDefinitions(this.definitions!);
      // Loading again also renews loadedOrder, so the next saveOrder compares with what has just
      // been stored.
      await this.refresh();
      this.notifications.success();
    } catch {
      // The person has been told.
    }
  }

  /** Only who may send such documents sees them there. */
  async jumpToUserArea({ id }: DocumentDispatchDefinition): Promise<void> {
    const navigation = inject(NavigationService);
    // Checked before leaving: without an entry for this id the admin stays here and gets a
    // message.
    if (!this.service.find(id)) {
      return this.notifications.error(
        t("common.notification.body.no_read_permission"),
        t("common.notification.title.no_read_permission"),
      );
    }
    await navigation.navigateToDocumentDispatchDefinition(id);
    navigation.broadcastAppAdminConsoleOpenedOrClosed(false);
  }

  private async countSenders({ id, ownerRestriction }: DocumentDispatchDefinition): Promise<void> {
    try {
      // Errors are caught per definition, as nobody awaits this method. One failed count shows "?"
      // while the others keep their numbers.
      this.userCounts[id] = (await loadUserVisibility([ownerRestriction])).length;
    } catch (error) {
      vlRemoteLogger.error("DocumentDispatchAdminController: Error loading user visibility", error);
      this.userCounts[id] = "?";
    }
  }
}
