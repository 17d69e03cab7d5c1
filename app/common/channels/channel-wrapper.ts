import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import type { BadgeOwner } from "@/common/badges/badge-owners";
import type { NewestEntry } from "@/common/badges/newest-entry";
import { ImageUrlService } from "@/common/images/image-url.service";
import { inject } from "@/registry";
import { type Channel, type ChannelType, channelTypeOf } from "./channel";
import { type ChannelColors, channelColors } from "./channel-colors";

/** One channel as the app hands it out: everybody who shows it shares this one object. */
export interface ChannelWrapper extends ChannelColors, BadgeOwner<"channel"> {
  channel: Channel;
  channelType: ChannelType;
  name: string;
  shortDescription?: string;
  isCurrentUserChannelAuthor: boolean;
  isCurrentUserChannelOwner: boolean;
  channelIconImageUrl?: string;
  /** The picture above its posts. */
  channelHeroImageUrl?: string;
  /** The person has put away what it is for. */
  hideTeaser?: boolean;
  /** Of the channels below another one. */
  isFirstChildChannel?: boolean;
  isLastChildChannel?: boolean;
  /** How many may read it, and when that was asked last. */
  userReachCount?: number;
  userReachCountRequestDate?: number;
  /** Missing where nobody has written anything yet. */
  newestEntry?: NewestEntry;
}

/** Says anew what follows from the record. */
export function deriveChannelWrapper(wrapper: ChannelWrapper): void {
  const channel = plain(wrapper.channel);
  const { id, names, shortDescriptions, imageIconUpdatedAt, imageHeroUpdatedAt } = channel;
  const language = inject(VlLanguageService);
  const user = inject(UserService);
  const urls = inject(ImageUrlService);
  Object.assign(wrapper, channelColors(channel), {
    channelType: channelTypeOf(channel),
    name: language.getLanguageContentViaContainer(names) ?? "",
    shortDescription: language.getLanguageContentViaContainer(shortDescriptions),
    isCurrentUserChannelAuthor: user.isChannelAuthor(id),
    isCurrentUserChannelOwner: user.isChannelOwner(id),
    channelIconImageUrl: imageIconUpdatedAt && urls.channelIconImageAvatar(id, imageIconUpdatedAt),
    channelHeroImageUrl: imageHeroUpdatedAt && urls.channelHeroImage(id, imageHeroUpdatedAt),
  });
}

/** Whoever may write posts of every kind, and see drafts. */
export function isChannelEditor(wrapper?: ChannelWrapper): boolean {
  return Boolean(wrapper?.isCurrentUserChannelOwner || wrapper?.isCurrentUserChannelAuthor);
}
