import { appEvents } from "@/base/events/app-events";
import { SharedLoad } from "@/base/records/shared-load";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { DocumentMetadata } from "@/common/documents/document";
import { shouldBeOpened } from "@/common/documents/document-facts";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { Live } from "@/live";
import { inject } from "@/registry";

/** Important documents that were sent to the person alone. Those of groups are known anyway. */
export class PersonalDocuments extends Live {
  private documents: DocumentMetadata[] = [];
  private readonly list = new SharedLoad(async () => {
    const documents = await inject(DocumentLookupService).loadImportantUnreadDocuments();
    return () => {
      this.documents = documents.filter(({ type }) => type === "dispatch_mapping");
    };
  });

  get toRead(): DocumentMetadata[] {
    return this.documents.filter(shouldBeOpened);
  }

  /** The answered function ends it. */
  follow(): () => void {
    this.load();
    return appEvents.on("badges:new-document-dispatch-entries", () => this.load());
  }

  /** What was there stays where that fails. */
  load(): void {
    const company = inject(TenantConfigurationService).getTenantProperties();
    if (company.documentDispatchEnabled) this.list.runAgain().catch(() => undefined);
  }
}
