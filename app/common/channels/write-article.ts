import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { type ChannelWrapper, isChannelEditor } from "./channel-wrapper";

/** Opens an empty sheet for a channel. */
export async function writeArticle(channelWrapper: ChannelWrapper): Promise<void> {
  const modals = inject(VlModalService);
  if (isChannelEditor(channelWrapper)) await modals.showEditChannelArticle({ channelWrapper });
  else await modals.showEditSimplePost({ channelWrapper, simplePost: true });
}

/** As `writeArticle`, for whoever has yet to say where the post is to go. */
export async function createPostWithDialog(): Promise<void> {
  const channelWrapper = await inject(VlModalService).showChooseChannel();
  if (channelWrapper) await writeArticle(channelWrapper);
}
