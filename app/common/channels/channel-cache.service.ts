import { computed, reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import { LiveRecords } from "@/base/records/live-records";
import { SharedLoad } from "@/base/records/shared-load";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { cachedEntry } from "@/base/storage/stored-entry";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { badgeOwners } from "@/common/badges/badge-owners";
import { CacheService } from "@/common/cache/cache.service";
import { restrictionsOf } from "@/common/users/restriction";
import { loadUserVisibility } from "@/common/users/user-visibility";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Channel } from "./channel";
import { type ChannelWrapper, deriveChannelWrapper, isChannelEditor } from "./channel-wrapper";
import { ContentDataService } from "./content-data.service";

const channelCacheVersion = cachedEntry<string>("currentChannelCacheVersion");

/** Changes with what `deriveChannelWrapper` says: stored wrappers are derived again then. */
const CACHE_VERSION = "1.5";
/** What is stored serves the first screens. */
const REFRESH_DELAY = 15_000;

/** The channels that the signed-in person may read. */
export class ChannelCacheService {
  private readonly data = inject(ContentDataService);
  private readonly user = inject(UserService);
  private readonly activeItems = inject(ActiveItems);
  private readonly serverErrors = inject(ServerErrorService);

  private readonly channels = new LiveRecords<Channel, ChannelWrapper>(
    "cachedChannelWrappers",
    "channel",
    deriveChannelWrapper,
  );
  private readonly list = new SharedLoad(async () => {
    const asked = this.channels.ask();
    const channels = BASE_CONFIG.features.contentModule
      ? await this.serverErrors.logged(
          "ChannelCacheService: Error loading channels",
          this.data.loadChannels(),
        )
      : [];
    return () => {
      this.channels.merge(channels, asked).forEach((wrapper) => this.forget(wrapper));
      // The same record may come with a token that says something else.
      this.deriveAgain();
      appEvents.emit("refresh-badges");
    };
  });
  private readonly ordered = computed(() =>
    Object.values(this.channels.all).sort((a, b) => a.channel.position - b.channel.position),
  );

  constructor() {
    const update = inject(VlUpdateService);
    update.onStartup(() => this.start());
    update.onSignInAndSignOut(
      () => this.reload(),
      () => this.clear(),
    );
    update.onNewChannel(() => this.reload());
    appEvents.on("userprofile:changed-own-userprofile", () => this.reload());
    appEvents.on("usertoken:channels-have-changed", () => this.reload());
    appEvents.on("tenant-properties:updated", () => this.reload());
    appEvents.on("language:changed", () => this.deriveAgain());
    appEvents.on("tenant:dark-mode-changed", () => this.deriveAgain());
    const clear = () => this.refreshChannels();
    inject(CacheService).register({ name: "channels", turn: "groups", clear });
  }

  /** All of them, by their positions. */
  getChannelWrappers(): readonly ChannelWrapper[] {
    return this.ordered.value;
  }

  /** Each channel and, after it, those below it. */
  getChannelWrappersWithChildren(): ChannelWrapper[] {
    return this.getTopChannelWrappers().flatMap((wrapper) => [
      wrapper,
      ...this.getChildChannelWrappers(wrapper.channel.id),
    ]);
  }

  /** Also those below a channel that the person may not read. */
  getTopChannelWrappers(): ChannelWrapper[] {
    return this.getChannelWrappers().filter(
      ({ channel: { parentId } }) => !parentId || !this.existsCachedChannel(parentId),
    );
  }

  getChildChannelWrappers(channelId: string): ChannelWrapper[] {
    return this.getChannelWrappers().filter(({ channel }) => channel.parentId === channelId);
  }

  getChannelWrapper(channelId: string): ChannelWrapper | undefined {
    return this.channels.all[channelId];
  }

  existsCachedChannel(channelId: string): boolean {
    return this.getChannelWrapper(channelId) !== undefined;
  }

  /** Answers nothing where the person may not read such a channel. */
  async getOrLoadChannelWrapper(channelId: string): Promise<ChannelWrapper | undefined> {
    if (!this.existsCachedChannel(channelId)) await this.loadChannelList();
    return this.getChannelWrapper(channelId);
  }

  /** Also where it is known: others may have changed it. Rejects where there is no answer. */
  async loadChannelAnew(channelId: string): Promise<ChannelWrapper | undefined> {
    await this.list.runAgain();
    return this.getChannelWrapper(channelId);
  }

  async loadChannelList(): Promise<readonly ChannelWrapper[]> {
    await this.list.run();
    return this.getChannelWrappers();
  }

  /** Forgets everything, and loads it again. */
  refreshChannels(): Promise<readonly ChannelWrapper[]> {
    this.clear();
    return this.loadChannelList();
  }

  /** In the background: whoever looks at the channels sees whether it has failed. */
  reload(): void {
    if (this.user.signedIn()) this.list.runAgain().catch(() => undefined);
  }

  /** In some channels everybody may. */
  currentUserMayCreatePostOrArticle(wrapper: ChannelWrapper): boolean {
    return isChannelEditor(wrapper) || wrapper.channelType === "channel_for_everyone";
  }

  currentUserMayCreatePostOrArticleInAtLeastOneChannel(): boolean {
    return this.getChannelWrappers().some((one) => this.currentUserMayCreatePostOrArticle(one));
  }

  /** Everybody who can see the channel. */
  loadUserVisibilityForChannel({ channel }: ChannelWrapper): Promise<UserWrapper[]> {
    return loadUserVisibility(restrictionsOf(channel));
  }

  /** Takes over what the person has just created or changed. */
  take(channel: Channel): ChannelWrapper {
    const wrapper = this.channels.take(channel);
    this.deriveAgain();
    return wrapper;
  }

  /** For a channel that is gone. Those below it stay. */
  remove(channelId: string): void {
    const wrapper = this.getChannelWrapper(channelId);
    if (!wrapper) return;
    this.channels.remove(channelId);
    this.forget(wrapper);
  }

  /** For a channel that is not one of the person's own, such as one that an administrator looks after. */
  wrap(channel: Channel): ChannelWrapper {
    const wrapper = reactive({ channel }) as ChannelWrapper;
    deriveChannelWrapper(wrapper);
    return wrapper;
  }

  loadChannelsForAdminRealm(): Promise<Channel[]> {
    return this.serverErrors.logged(
      "ChannelCacheService: Error loading Channels",
      this.data.loadChannelsForAdminRealm(),
    );
  }

  private start(): void {
    if (!this.user.signedIn()) return;
    if (channelCacheVersion.value !== CACHE_VERSION) {
      channelCacheVersion.value = CACHE_VERSION;
      this.deriveAgain();
    }
    if (this.getChannelWrappers().length === 0) return this.reload();
    const load = () => this.loadChannelList();
    void inject(DelayedCallsService).callWithDelayAndLowPrio(
      "channels_load_channels",
      REFRESH_DELAY,
      load,
    );
  }

  private clear(): void {
    this.channels.clear();
    this.list.drop();
  }

  private deriveAgain(): void {
    for (const wrapper of this.getChannelWrappers()) {
      deriveChannelWrapper(wrapper);
      const { id, parentId } = wrapper.channel;
      const siblings = parentId ? this.getChildChannelWrappers(parentId) : [];
      wrapper.isFirstChildChannel = siblings[0]?.channel.id === id;
      wrapper.isLastChildChannel = siblings.at(-1)?.channel.id === id;
    }
  }

  /** Whoever looks at a channel that is gone goes home, before its data go. */
  private forget({ channel }: ChannelWrapper): void {
    if (channel.id === this.activeItems.channelId) appEvents.emit("navigate-request:home");
    appEvents.emit("channel:clearcache", { channelId: channel.id });
  }
}

badgeOwners.channel = {
  find: (id) => inject(ChannelCacheService).getChannelWrapper(id),
  all: () =>
    inject(ChannelCacheService)
      .getChannelWrappers()
      .map((wrapper) => [wrapper.channel.id, wrapper]),
};
