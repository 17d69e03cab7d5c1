/*
 * Opens the article preview with a made-up channel and post, so that a colour can be judged
 * without either being stored. The channel is built first because both the wrapper and the post
 * draw on it. Colours derived from the given look are then laid over the wrapper, and the preview
 * gets both wrappers.
 */
import { reactive } from "vue";
import { t } from "@/base/language/texts";
import { deriveColors, type Look } from "@/base/tenant/derived-colors";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import type { Article } from "@/common/channels/article";
import { ArticleCacheService } from "@/common/channels/article-cache.service";
import type { Channel } from "@/common/channels/channel";
import { channelColors } from "@/common/channels/channel-colors";
import { type ChannelWrapper, deriveChannelWrapper } from "@/common/channels/channel-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

/** Shows what a post looks like in a channel of this colour, which the company need not have yet. */
export async function showExamplePost(colorIndex: number, look: Look): Promise<void> {
  const channel = {
    id: "dummy",
    names: { en: t("appconfiguration-design.label.dummy-article.name") },
    options: { color: String(colorIndex) },
  } as unknown as Channel;
  // The derived fields have to be on the wrapper before the colours are assigned below:
  // Object.assign comes last, so the example's colours win wherever both set the same field.
  const channelWrapper = reactive({ channel }) as ChannelWrapper;
  deriveChannelWrapper(channelWrapper);
  const { theme } = inject(TenantConfigurationService);
  // Derived colours come second in the spread and replace entries of the same name in the look
  // that was passed in.
  const colors = { ...look, ...deriveColors(look, theme.isDarkModeEnabled()) };
  Object.assign(channelWrapper, channelColors(channel, colors as TenantProperties));

  const contentText = `<p>${t("appconfiguration-design.label.dummy-article.text")}</p>`;
  const articleWrapper = inject(ArticleCacheService).wrap({
    id: "dummy",
    channelId: channel.id,
    channelNames: channel.names,
    authorUserId: "SYSTEM_USER",
    languages: { en: { contentText } },
    userReactionTypes: [],
    userReactionTypesDetails: {},
    countUserReads: 0,
    published: true,
  } as unknown as Article);
  await inject(VlModalService).showArticlePreview({
    channelWrapper,
    articleWrapper,
    isPreview: true,
  });
}
