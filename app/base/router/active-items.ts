import { Live } from "@/live";

interface Items {
  groupId?: string;
  channelId?: string;
  linkId?: string;
  mapId?: string;
  formTemplateId?: string;
}

/**
 * The group, channel, quick link, map or form that is open, of which there is one at most. The navigation names
 * it, and their caches follow.
 */
export class ActiveItems extends Live implements Readonly<Items> {
  groupId?: string;
  channelId?: string;
  linkId?: string;
  mapId?: string;
  formTemplateId?: string;
  /** The group, channel or form template that a tapped push notification is about to open. */
  switchingVerySoonToAnotherEntity?: string;

  /** Makes this item the active one; without any, none is. */
  open({ groupId, channelId, linkId, mapId, formTemplateId }: Items = {}): void {
    this.groupId = groupId;
    this.channelId = channelId;
    this.linkId = linkId;
    this.mapId = mapId;
    this.formTemplateId = formTemplateId;
  }
}
