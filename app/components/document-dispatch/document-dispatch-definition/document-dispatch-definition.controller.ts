/*
 * Drives the page of one dispatch definition, whose id it gets when it is made. It holds no
 * records itself: the getters look them up in the two services by that id at each access, so they
 * follow whatever a load has brought. Everything is fetched through refresh, which runs on entry
 * and again after the settings were changed, and which also sends the person home when the
 * definition turns out to be missing.
 */
import { SharedLoad } from "@/base/records/shared-load";
import { UserService } from "@/base/session/user.service";
import { succeeds } from "@/base/utils/succeeds";
import type {
  DocumentDispatchDefinition,
  DocumentDispatchMapping,
} from "@/common/document-dispatch/dispatch";
import { DispatchDefinitionsService } from "@/common/document-dispatch/dispatch-definitions.service";
import { DispatchMappingsService } from "@/common/document-dispatch/dispatch-mappings.service";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";

/** All dispatches of one kind, with how much of each has been delivered. */
export class DocumentDispatchDefinitionController extends Controller {
  private readonly definitions = inject(DispatchDefinitionsService);
  private readonly service = inject(DispatchMappingsService);
  /**
   * The mappings stay in the service, where the getter below finds them, so the load has no result
   * of its own to hand on.
   */
  private readonly load = new SharedLoad(async () => {
    await this.service.loadDocumentDispatchMappings(this.definitionId);
    return () => undefined;
  });
  readonly hasRoleAdmin = inject(UserService).hasRoleAdmin();

  constructor(private readonly definitionId: string) {
    super();
  }

  override beforeEnter(): void {
    void this.refresh();
  }

  get definition(): DocumentDispatchDefinition | undefined {
    return this.definitions.find(this.definitionId);
  }

  get name(): string {
    return this.definition ? this.definitions.nameOf(this.definition) : "";
  }

  /** None while they are loading. */
  get mappings(): readonly DocumentDispatchMapping[] | undefined {
    return this.service.of(this.definitionId);
  }

  /**
   * Failures of the load surface here, since refresh swallows them.
   */
  get hasFailed(): boolean {
    return this.load.state(!this.mappings).endsWith("error");
  }

  /** Answers when it is over, well or not. */
  async refresh(): Promise<void> {
    // Not awaited: the mappings need not wait for the definitions, and refresh is over as soon as
    // the mappings are.
    void this.goHomeWhereMissing();
    await this.load.runAgain().catch(() => undefined);
  }

  async openAddDispatchMapping(): Promise<void> {
    const created = await inject(VlModalService).showAddOrEditDocumentDispatchMapping({
      documentDispatchDefinition: this.definition!,
    });
    // Only an object has the id that the navigation needs; any other answer of the dialog leaves
    // the person here.
    if (created && typeof created === "object") this.openDispatch(created);
  }

  openDispatch({ id }: DocumentDispatchMapping): void {
    void inject(NavigationService).navigate("home.main.app.deliver-dispatch-mapping", {
      dispatchDefinitionId: this.definitionId,
      dispatchMappingId: id,
    });
  }

  markAsFavorite(): void {
    void this.definitions.markDocumentDispatchDefinitionAsFavorite(this.definition!);
  }

  async openSettings(): Promise<void> {
    const { definition: documentDispatchDefinition } = this;
    const modals = inject(VlModalService);
    const result = await modals.showAddOrEditDocumentDispatchDefinition({
      documentDispatchDefinition,
    });
    if (result) await this.refresh();
  }

  /** It is gone, or the person may no longer send it. */
  private async goHomeWhereMissing(): Promise<void> {
    if (this.definition) return;
    const isLoaded = await succeeds(this.definitions.load());
    // Looks again, because the load may have brought the definition. A failed load proves nothing
    // about it, so the person stays. Whether the page is still visited is read after the wait, as
    // that may have changed by then.
    if (isLoaded && !this.definition && this.isVisited) inject(NavigationService).replaceByHome();
  }
}
