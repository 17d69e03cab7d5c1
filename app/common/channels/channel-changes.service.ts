import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { createOnce } from "@/base/requests/create-once";
import { savedRecord } from "@/base/requests/saved-record";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { toggleFavorite } from "@/common/cache/toggle-favorite";
import { UploadService } from "@/common/files/upload.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { ArticleCacheService } from "./article-cache.service";
import { ArticleChangesService } from "./article-changes.service";
import type { Channel, NewChannel } from "./channel";
import { ChannelCacheService } from "./channel-cache.service";
import type { ChannelWrapper } from "./channel-wrapper";
import { ContentDataService } from "./content-data.service";

/** A picture that was chosen; null where it was taken away, nothing where it stays. */
type Change = Blob | null | undefined;

interface ChannelPictures {
  icon?: Change;
  hero?: Change;
}

/** A channel in its new place, with those below it in their order. */
interface ChannelPlace {
  channel: Channel;
  children: Channel[];
}

/**
 * What people do with channels. Whoever shows a channel follows at once. What fails rejects, and the
 * person has been told why.
 */
export class ChannelChangesService {
  private readonly data = inject(ContentDataService);
  private readonly channels = inject(ChannelCacheService);
  private readonly articles = inject(ArticleCacheService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  /** Whoever creates a channel owns it. */
  async createChannel(channel: NewChannel, pictures: ChannelPictures): Promise<ChannelWrapper> {
    this.notifications.showWithSpinner(t("common.notification.save_progress"));
    const content = { ...channel, ...pictureTimes(pictures) };
    const creation = createOnce<Channel>({
      place: "channels",
      wanted: channel,
      id: "id",
      known: this.channels.getChannelWrappers().map((wrapper) => wrapper.channel),
      load: () =>
        inject(UserService).hasRoleAdmin()
          ? this.data.loadChannelsForAdminRealm()
          : this.data.loadChannels(),
      create: () => savedRecord(this.data.createChannel(content), "id"),
    });
    const created = await this.serverErrors.told(
      "ChannelCacheService: Error creating channel",
      creation,
      [
        "createoreditchannel.notification.body.create_channel_error",
        "createoreditchannel.notification.title.create_channel_error",
      ],
    );
    // Whoever showed it before would ask for pictures that are not there yet.
    await this.upload(created.id, pictures);
    this.channels.take(created);
    try {
      const userId = inject(UserService).getUserId()!;
      this.channels.take(await this.data.addAuthorToChannel(created.id, userId, true));
      this.notifications.success(t("common.notification.save_success"));
    } catch (error) {
      vlRemoteLogger.error(
        "ChannelCacheService: Error adding current user as channel owner",
        error,
      );
      this.notifications.hide();
    }
    return this.channels.getChannelWrapper(created.id)!;
  }

  /** As it is now, for whoever is about to save it: others may have changed it since it was opened. */
  async loadPresent({ channel }: ChannelWrapper): Promise<Channel | undefined> {
    const present = await this.saved("loading", this.channels.loadChannelAnew(channel.id));
    if (present) return plain(present.channel);
    // Administrators also change channels that they may not read.
    const all = inject(UserService).hasRoleAdmin()
      ? await this.saved("loading", this.channels.loadChannelsForAdminRealm())
      : [];
    return all.find(({ id }) => id === channel.id);
  }

  async updateChannel(channel: Channel, pictures: ChannelPictures = {}): Promise<void> {
    this.notifications.showWithSpinner(t("common.notification.save_progress"));
    const request = this.data.updateChannel({ ...channel, ...pictureTimes(pictures) });
    const saved = await this.saved("updating", request);
    // The service has said why a picture did not arrive.
    const hasArrived = await this.upload(channel.id, pictures);
    const isOwn = this.channels.existsCachedChannel(channel.id);
    const wrapper = isOwn ? this.channels.take(saved) : this.channels.wrap(saved);
    // Somebody may have lost the right to read it, or got it.
    await this.channels.loadChannelList().catch(() => undefined);
    if (this.channels.existsCachedChannel(channel.id)) {
      await inject(ArticleChangesService).renumberStaticChannel(wrapper);
      await this.articles.ofChannel(channel.id).refresh();
    }
    if (hasArrived) this.notifications.success(t("common.notification.save_success"));
  }

  async deleteChannel({ channel }: ChannelWrapper): Promise<void> {
    this.notifications.showWithSpinner(t("common.notification.delete_progress"));
    await this.serverErrors.told(
      "ChannelCacheService: Error deleting channel",
      this.data.deleteChannel(channel.id),
      [
        "createoreditchannel.notification.body.delete_channel_error",
        "createoreditchannel.notification.title.delete_channel_error",
      ],
    );
    this.channels.remove(channel.id);
    this.channels.reload();
    this.notifications.success(t("common.notification.delete_success"));
  }

  /** All channels of the company, from the first to the last. */
  async reorderChannels(places: readonly ChannelPlace[]): Promise<void> {
    if (places.length === 0) return;
    const placed = places.flatMap(({ channel, children }, index) => [
      ...children.map((child, place) => ({ channel: child, parentId: channel.id, place })),
      { channel, parentId: undefined, place: index },
    ]);
    const orders = placed.map(({ channel, place }) => {
      return { channelId: channel.id, position: place + 1 };
    });
    const moved = placed.filter(({ channel, parentId }) => channel.parentId !== parentId);
    const send = async () => {
      // Others may have changed them since the page was loaded.
      const present = moved.length > 0 ? await this.data.loadChannelsForAdminRealm() : [];
      const presentOf = (known: Channel) => present.find(({ id }) => id === known.id) ?? known;
      await Promise.all([
        this.data.reorderChannels(orders),
        ...moved.map(({ channel, parentId, place }) =>
          this.data.updateChannel({ ...presentOf(channel), parentId, position: place + 1 }),
        ),
      ]);
    };
    await this.serverErrors.told("ChannelCacheService: Error reordering channels", send());
    this.channels.reload();
  }

  markChannelAsFavorite(wrapper: ChannelWrapper): Promise<void> {
    return toggleFavorite(
      () => wrapper.channel,
      async (isFavorite) => {
        const request = this.data.markChannelAsFavorite(wrapper.channel.id, isFavorite);
        const doing = "ChannelCacheService: Error marking channel as favorite";
        this.channels.take(await this.serverErrors.told(doing, request));
      },
    );
  }

  private saved<T>(doing: string, request: Promise<T>): Promise<T> {
    return this.serverErrors.told(`ChannelCacheService: Error ${doing} channel`, request, [
      "createoreditchannel.notification.body.update_channel_error",
      "createoreditchannel.notification.title.update_channel_error",
    ]);
  }

  /** Answers whether everything has arrived. */
  private async upload(channelId: string, { icon, hero }: ChannelPictures): Promise<boolean> {
    const urls = inject(ImageUrlService);
    const uploads = [
      hero && inject(UploadService).uploadImage(urls.channelHeroImageUpload(channelId), hero),
      icon && inject(UploadService).uploadImage(urls.channelIconImageUpload(channelId), icon),
    ];
    return (await Promise.all(uploads)).every((hasArrived) => hasArrived !== false);
  }
}

/** A changed picture has the time of its change, so that nobody shows the former one. */
function pictureTimes({ icon, hero }: ChannelPictures): Partial<Channel> {
  const timeOf = (picture: Change) => (picture ? new Date().toISOString() : undefined);
  return {
    ...(icon !== undefined && { imageIconUpdatedAt: timeOf(icon) }),
    ...(hero !== undefined && { imageHeroUpdatedAt: timeOf(hero) }),
  };
}
