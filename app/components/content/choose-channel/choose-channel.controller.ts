import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

/** Asks into which of the channels a post goes in which the person may write. */
export class ChooseChannelController extends DialogController<object, ChannelWrapper> {
  private readonly channels = inject(ChannelCacheService);

  readonly channelWrappers = this.channels
    .getChannelWrappersWithChildren()
    .filter((wrapper) => this.channels.currentUserMayCreatePostOrArticle(wrapper));
}
