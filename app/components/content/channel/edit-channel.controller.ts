/*
 * Holds the state behind the dialog in which a channel is made or its settings are changed. On
 * construction the editable part of the channel is copied into a draft; type, post defaults and
 * colors are worked out from that draft, while the two pictures are kept beside it. save() either
 * creates a channel from the draft or lays the changes over the record as it is at that moment.
 * The dialog closes with a result only once ChannelChangesService has succeeded; after a failure
 * it stays open with the draft intact.
 */
import { t, type TextKey } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { omit } from "@/base/utils/omit";
import { SharedSettings } from "@/common/access/shared-settings";
import {
  articleDefaultsOf,
  type ArticleOptions,
  writeArticleDefaults,
} from "@/common/channels/article-options";
import {
  type Channel,
  channelTypeOf,
  type ChannelType,
  type NewChannel,
  setChannelType,
} from "@/common/channels/channel";
import { ChannelChangesService } from "@/common/channels/channel-changes.service";
import { channelColors } from "@/common/channels/channel-colors";
import type { ChannelWrapper } from "@/common/channels/channel-wrapper";
import { DEFAULT_COLOR } from "@/common/color-scheme/color-scheme";
import { PictureChoice } from "@/common/files/picture-choice";
import { isCleared } from "@/common/rich-text/title";
import { completeRestriction } from "@/common/users/restriction";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { getWebBaseUrl } from "@/ui/links/app-links";
import { DialogController } from "@/ui/modal/dialog";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

interface Parameters {
  /** Without it, the channel is a new one. */
  channelWrapper?: ChannelWrapper;
}

/** A new channel, or what has become of the one that was there. */
type End = ChannelWrapper | "saved" | "deleted";

/** A new channel, or the settings of one. */
export class EditChannelController extends DialogController<Parameters, End> {
  private readonly changes = inject(ChannelChangesService);

  /**
   * Undefined for a new channel. The fields below read it in their initialisers, so it has to stay
   * above them. delete(), toggleFavorite() and copyChannelCleanUrl() assert that it is there and
   * may be called only for an existing channel.
   */
  readonly stored = this.parameters.channelWrapper;
  readonly edited = new SharedSettings(
    this.stored ? settingsOf(this.stored.channel) : newChannel(),
  );
  /**
   * The key is "channel/c1" for a channel with the id c1; new channels share "channel/new".
   */
  readonly kept = keepChanges(`channel/${this.stored?.channel.id ?? "new"}`, this.edited);
  readonly icon = new PictureChoice(this.stored?.channelIconImageUrl, { cropAreaType: "square" });
  readonly hero = new PictureChoice(this.stored?.channelHeroImageUrl);
  isSaving = false;
  /** Hands over what was typed last. The view does it. */
  takeDescriptions = () => {};

  constructor(parameters: Parameters, closeModal: (end?: End) => void) {
    super(parameters, closeModal);
    // The field initialisers have run once super() returns, so both pictures exist here.
    this.untilEnd(
      () => this.icon.end(),
      () => this.hero.end(),
    );
  }

  get draft() {
    return this.edited.draft;
  }

  get type(): ChannelType {
    return channelTypeOf(this.draft);
  }

  /**
   * The type is not a field of its own but is read back from the draft: "static_content", for
   * instance, sets staticContentEnabled.
   */
  set type(type: ChannelType) {
    setChannelType(type, this.draft);
  }

  /** What new posts begin with. */
  get postDefaults(): ArticleOptions {
    return articleDefaultsOf(this.draft);
  }

  /**
   * Takes the whole set of options. Adding sendNotificationEmail to a channel with ["PUSH"] makes
   * its articleNotificationTypes ["PUSH", "EMAIL"].
   */
  set postDefaults(options: ArticleOptions) {
    writeArticleDefaults(this.draft, options);
  }

  /** How the channel will show. */
  get sign() {
    const { type: channelType, icon } = this;
    return { channelType, channelIconImageUrl: icon.url, ...channelColors(this.draft) };
  }

  /**
   * Not a mere question: it first brings the last typed descriptions into the draft, as they would
   * otherwise be missed by the comparison. save() relies on this too.
   */
  override hasUnsavedChanges(): boolean {
    this.takeDescriptions();
    return this.edited.hasChanges || this.icon.hasChanged || this.hero.hasChanged;
  }

  describe(language: string, text: string): void {
    // What was written last in a language may come when that is gone.
    if (!(language in this.draft.names)) return;
    // Whatever isCleared() accepts is stored as an empty string, so an emptied description has one
    // form only.
    this.draft.descriptions[language] = isCleared(text) ? "" : text;
  }

  async save(): Promise<void> {
    // Must come before mayBeSaved(), which would otherwise check a draft without the last typed
    // text. That is why it is also called for a new channel, where the result is not used.
    const hasChanges = this.hasUnsavedChanges();
    if (!(await this.edited.mayBeSaved())) return;
    // Closes without an end, so the caller can tell this from "saved". A new channel goes on even
    // if nothing was changed.
    if (this.stored && !hasChanges) return this.closeModal();
    const pictures = { icon: this.icon.change, hero: this.hero.change };
    this.isSaving = true;
    try {
      if (!this.stored) {
        // The await belongs inside the try: a failed creation then lands in the catch, and the
        // dialog stays open.
        return this.closeModal(await this.changes.createChannel(plain(this.draft), pictures));
      }
      // The record is loaded afresh, since others may have changed it while the dialog was open.
      // If somebody moved the channel from position 3 to 1 and a German name was added here, both
      // are sent.
      const changed = await laidOver(this.edited, () => this.changes.loadPresent(this.stored!));
      await this.changes.updateChannel(changed, pictures);
      this.closeModal("saved");
    } catch {
      // It has been told, and what was typed is still here.
    } finally {
      // Also runs after the return in the branch for new channels.
      this.isSaving = false;
    }
  }

  async delete(): Promise<void> {
    // A channel with a truthy parent field gets texts of its own, so that the question fits what
    // is deleted.
    const [title, body]: [TextKey, TextKey] = this.stored!.channel.parent
      ? [
          "createoreditchannel.popup.title.delete_parent_channel",
          "createoreditchannel.popup.body.delete_parent_channel",
        ]
      : [
          "createoreditchannel.popup.title.delete_channel",
          "createoreditchannel.popup.body.delete_channel",
        ];
    const popups = inject(VlPopupService);
    // Without a yes nothing is deleted, and the dialog stays open.
    if (!(await popups.confirmDelete(t(title), t(body), t("common.button.yes_delete")))) return;
    try {
      await this.changes.deleteChannel(this.stored!);
      this.closeModal("deleted");
    } catch {
      // It has been told.
    }
  }

  /** Acts at once, whatever becomes of the rest. */
  toggleFavorite(): void {
    // The favorite mark is left out of the draft by settingsOf(), so it neither counts as an
    // unsaved change nor waits for save().
    void this.changes.markChannelAsFavorite(this.stored!);
  }

  /** The address shows the posts alone, for pages of others. */
  copyChannelCleanUrl(): void {
    const { serverTenantKey } = BASE_CONFIG.settings;
    // The id becomes one segment of the path; a slash in it would otherwise split it, so "a/b"
    // turns into "a%2Fb".
    const id = encodeURIComponent(this.stored!.channel.id);
    void copyTextToClipboard(
      `${getWebBaseUrl()}/content-clean/${id}?tenantKey=${serverTenantKey ?? ""}`,
    );
  }
}

/**
 * Short descriptions and options are required here, so the draft can be written to without asking
 * whether they exist.
 */
type Settings = NewChannel & Required<Pick<Channel, "shortDescriptions" | "options">>;

function settingsOf(channel: Channel): Settings {
  // The copy keeps edits away from the channel that the rest of the app shows. plain() comes first
  // because structuredClone() throws on a proxy.
  const { shortDescriptions = {}, options = {}, ...rest } = structuredClone(plain(channel));
  // These are not edited here. Left out of the draft, they can't show up as changes, and on saving
  // they come from the present record.
  const settings = omit(rest, "id", "lastModified", "position", "parentId", "parent", "favorite");
  const complete = {
    ...settings,
    shortDescriptions,
    options: { color: DEFAULT_COLOR, ...options },
  };
  // As they are written here: otherwise, to tick a box and untick it would be a change.
  writeArticleDefaults(complete, articleDefaultsOf(complete));
  return complete;
}

/**
 * Begins with one empty name in the current language, which has to be filled before save() gets
 * through. The person who makes the channel is its first owner, so a user id must be known by now.
 */
function newChannel(): Settings {
  return {
    names: { [inject(VlLanguageService).getLanguage()]: "" },
    descriptions: {},
    shortDescriptions: {},
    articleCreateForEveryoneEnabled: false,
    staticContentEnabled: false,
    articleNotificationTypes: ["PUSH"],
    articleCommentAllowed: true,
    articleReactionAllowed: true,
    articleShowAuthorEnabled: true,
    options: { color: DEFAULT_COLOR, dashboardDisabled: false },
    readerRestriction: completeRestriction(undefined),
    authorRestriction: completeRestriction(undefined),
    ownerRestriction: { userIds: [inject(UserService).getUserId()!], userGroupIds: [] },
  };
}
