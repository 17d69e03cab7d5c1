import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { LinkCacheService } from "@/common/links/link-cache.service";
import { MapCacheService } from "@/common/maps/map-cache.service";
import { inject } from "@/registry";

/** Loads anew what the side menu lists, in the background: each list says itself where that fails. */
export function reloadAreas(): void {
  inject(GroupCacheService).reload();
  inject(EventCacheService).refreshEvents();
  inject(ChannelCacheService).reload();
  const others = [
    inject(FormTemplatesService).refreshFormTemplates(),
    inject(LinkCacheService).refreshLinks(),
    inject(CalendarCacheService).refreshCalendars(),
    inject(MapCacheService).refreshMaps(),
  ];
  for (const load of others) load.catch(() => undefined);
}
