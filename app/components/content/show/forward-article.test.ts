import { expect, test, vi } from "vitest";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { forwardArticle } from "./forward-article";

const CANCEL = "common.button.cancel";
const AS_DRAFT = "channel.popup.choice_create_as_draft.publish_or_edit_forwarded_article";
const PUBLISH = "channel.popup.choice_publish.publish_or_edit_forwarded_article";

test.each([
  [true, [CANCEL, AS_DRAFT, PUBLISH]],
  [false, [CANCEL, PUBLISH]],
])("who sees drafts of the other channel (%s) may forward a post as one", async (sees, choices) => {
  const show = vi.fn(async () => undefined);
  provide(VlPopupService, { show: show as never });
  const target = { isCurrentUserChannelAuthor: sees } as ChannelWrapper;
  provide(VlModalService, { showChooseChannel: async () => target });
  await forwardArticle({} as never);
  const buttons = show.mock.lastCall!.at(2) as unknown as { text: string }[];
  expect(buttons.map(({ text }) => text)).toEqual(choices);
});
