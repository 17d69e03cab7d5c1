import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { BadgeTotalsService } from "@/common/badges/badge-totals.service";
import { EntryWritesService } from "@/common/calendars/entry-writes.service";
import { markGroupsWithUnsaved } from "@/common/messages/unsaved-messages";
import { inject } from "@/registry";
import { InAppNotificationService } from "./in-app-notification.service";

export function startNews(): void {
  for (const service of [BadgeResetService, BadgeTotalsService, InAppNotificationService]) {
    inject<object>(service);
  }
  void markGroupsWithUnsaved();
  // It finishes what a dropped line has left half done, whatever the person looks at.
  inject(EntryWritesService);
}
