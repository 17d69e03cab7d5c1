/*
 * Checks which choices forwardArticle offers once a channel is chosen, with stubs for the channel
 * dialog and the popup.
 */
import { expect, test, vi } from "vitest";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { forwardArticle } from "./forward-article";

/**
 * These are keys, not texts: the comparison relies on `t` answering with the key itself in this
 * test.
 */
const CANCEL = "common.button.cancel";
const AS_DRAFT = "channel.popup.choice_create_as_draft.publish_or_edit_forwarded_article";
const PUBLISH = "channel.popup.choice_publish.publish_or_edit_forwarded_article";

test("whoever only writes in the other channel may forward a post as a draft, too", async () => {
  // Undefined means that no choice was made. forwardArticle then returns before it reads anything
  // from the controller, which is why an empty object will do for it below.
  const show = vi.fn(async () => undefined);
  provide(VlPopupService, { show: show as never });
  const target = { isCurrentUserChannelAuthor: false } as ChannelWrapper;
  provide(VlModalService, { showChooseChannel: async () => target });
  await forwardArticle({} as never);
  // The buttons are the third argument of show, after title and body.
  const buttons = show.mock.lastCall!.at(2) as unknown as { text: string }[];
  expect(buttons.map(({ text }) => text)).toEqual([CANCEL, AS_DRAFT, PUBLISH]);
});
