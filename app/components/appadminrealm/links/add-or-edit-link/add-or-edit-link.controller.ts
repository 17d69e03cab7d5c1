/*
 * Holds the draft of a quick link while its dialog is open, checks it and writes it to the link
 * cache. A stored link is copied into the draft without feed prefixes, a new one starts from
 * defaults; `target` and `mistake` then work on the language that is current. On saving,
 * `mayBeSaved` checks the languages and `write` puts the trimmed addresses, with their prefix for
 * feeds, back into the record. Pictures arrive on their own: a first one for a new link, and one
 * of a network whenever an address leads to it.
 */
import { t, type TextKey, tMarkup } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { LatestQuestion } from "@/base/requests/latest-question";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { toDataUrl } from "@/base/utils/data-url";
import { omit } from "@/base/utils/omit";
import { SharedSettings } from "@/common/access/shared-settings";
import { pickSquarePicture } from "@/common/files/pick-picture";
import { DefaultImageService } from "@/common/images/default-image.service";
import { loadPictureData } from "@/common/images/picture-data";
import { feedTarget, isFeed, withoutFeedPrefix } from "@/common/links/external-page";
import { LinkCacheService } from "@/common/links/link-cache.service";
import type { LinkRecord, NewLink } from "@/common/links/link-record";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { sayIncomplete } from "@/ui/language/incomplete-language";
import { isAbsoluteUrl, openableAddress } from "@/ui/links/addresses";
import { RecordDialogController } from "@/ui/modal/record-dialog";
import { networkImageFor } from "./network-image";

/** What opens within the app in a way of its own. A feed has a name in the place of an address. */
export type SocialLink = "facebook" | "twitter-x" | "juicer";

interface Parameters {
  link?: LinkRecord;
  /** Of a new link. */
  embedSocialLink?: SocialLink;
}

/** Everybody loads it with the list of all links, as a part of its record. */
const SMALL_PICTURE = { largestSide: 160, type: "image/webp" } as const;
const LONGEST_TARGET = 512;
const DEVICES = ["iosOnly", "androidOnly", "webOnly"] as const;

/** A new quick link, or the settings of one. */
export class AddOrEditLinkController extends RecordDialogController<
  Parameters,
  "link_updated_or_created" | "link_deleted"
> {
  private readonly cache = inject(LinkCacheService);

  /**
   * The initialisers run from top to bottom once `super` has set `parameters`. Those below read
   * `stored` and `kind`, so these two must stay ahead of them.
   */
  private readonly stored = this.parameters.link;
  private readonly kind = this.parameters.embedSocialLink;
  readonly isNew = !this.stored;
  readonly isSocial = Boolean(this.kind);
  /**
   * Taken from the stored addresses, as the draft has lost the prefix that marks a feed.
   */
  readonly isFeed =
    this.kind === "juicer" || Object.values(this.stored?.urls ?? {}).some((url) => isFeed(url));
  readonly edited = new SharedSettings<NewLink>(
    this.stored ? settingsOf(this.stored) : newLink(this.isSocial),
    ["readerRestriction"],
  );
  /**
   * The key differs for each stored link and each kind of new one, such as "link/l1",
   * "link/new-juicer" or "link/new-page".
   */
  readonly kept = keepChanges(
    `link/${this.stored?.id ?? `new-${this.kind ?? "page"}`}`,
    this.edited,
  );
  readonly draft = this.edited.draft;
  private readonly languages = this.edited.languages;
  /**
   * Read from the flags once. After that it is a value of its own, which the two methods below set
   * along with the flags.
   */
  isForSomeDevices = DEVICES.some((device) => this.draft[device]);

  /** A new link has one that nobody has chosen: it is no reason to ask whoever closes the dialog. */
  private firstImage?: string;
  /**
   * Shared by all requests for a network's picture, so that a later address or a chosen file can
   * put an end to an earlier one.
   */
  private readonly networkImage = new LatestQuestion();

  constructor(parameters: Parameters, closeModal: () => void) {
    super(parameters, closeModal);
    if (this.isNew) void this.loadFirstImage();
    this.untilEnd(() => this.networkImage.drop());
  }

  /**
   * A picture in the draft comes before the first one, even if the first one finishes loading
   * later.
   */
  get image(): string | undefined {
    return this.draft.imageBase64 ?? this.firstImage;
  }

  get target(): string {
    return this.draft.urls[this.languages.current] ?? "";
  }

  /** The address of a network brings its picture. */
  set target(target: string) {
    // Stored as typed, spaces included; trimming waits until the check and the save.
    this.draft.urls[this.languages.current] = target;
    // Looks at the addresses of all languages, so one that leads to a network in another language
    // still counts. The name of a feed, such as "harbour", is no URL and brings no picture.
    const name = networkImageFor(Object.values(this.draft.urls));
    if (name) void this.takeImageOf(name);
    else this.networkImage.drop();
  }

  get mistake(): string | undefined {
    const mistake = this.mistakeIn(this.languages.current);
    return mistake && t(mistake);
  }

  async chooseImage(): Promise<void> {
    const picture = await pickSquarePicture(SMALL_PICTURE);
    if (!picture) return;
    // Comes before the conversion is awaited: a network picture still on its way would otherwise
    // replace the chosen one.
    this.networkImage.drop();
    this.draft.imageBase64 = await toDataUrl(picture);
  }

  showOnSomeDevices(): void {
    this.isForSomeDevices = true;
    // Starts with every device switched on, so that choosing means taking some away.
    for (const device of DEVICES) this.draft[device] = true;
  }

  showOnAllDevices(): void {
    this.isForSomeDevices = false;
    // The flags are removed, not set to false, so the saved record has none of them.
    for (const device of DEVICES) delete this.draft[device];
  }

  /**
   * Needs a stored link, since a new one has no id to delete.
   */
  async delete(): Promise<void> {
    await this.deleteWith(
      t("add-or-edit-link.popup.title.delete_link"),
      tMarkup("add-or-edit-link.popup.body.delete_link"),
      () => this.cache.deleteLink(this.stored!.id),
      "link_deleted",
    );
  }

  protected async mayBeSaved(): Promise<boolean> {
    const isFine = (language: string) =>
      Boolean(this.draft.names[language]?.trim()) && !this.mistakeIn(language);
    // The language on show stops the save without a dialog, as whoever edits it is already looking
    // at it.
    if (!isFine(this.languages.current)) return false;
    // With names in "en" and "de" but an address for "en" alone, this finds "de"; the dialog then
    // names it, and the form switches to it once the dialog is done.
    const incomplete = this.languages.all.find((language) => !isFine(language));
    if (!incomplete) return this.edited.mayBeSaved();
    await sayIncomplete(incomplete);
    this.languages.current = incomplete;
    return false;
  }

  protected async write(): Promise<"link_updated_or_created"> {
    const { stored, edited, image } = this;
    if (stored) {
      // The changes are laid over the record as it is now, not as it was when the dialog opened,
      // so that what others have changed meanwhile is kept. Its feed prefixes are taken off first,
      // because the draft has none either and the two must be alike to be compared.
      const changed = await laidOver(edited, async () => {
        const present = await this.cache.loadPresent(stored.id);
        return present && withoutFeeds(present);
      });
      await this.cache.updateLink(this.withTargets(changed));
    } else {
      // Uses `image` instead of the draft's own picture, so the first picture is saved too if
      // nobody has chosen another.
      await this.cache.createLink(this.withTargets({ ...plain(edited.draft), imageBase64: image }));
    }
    return "link_updated_or_created";
  }

  /** Whatever shows within the app must be a web page: no other address may run there. */
  private mistakeIn(language: string): TextKey | undefined {
    // The order decides the message: blank, then too long, then not an address. 512 characters
    // still pass, 513 don't. A feed skips the last check, and its length is measured without the
    // prefix.
    const target = this.draft.urls[language]?.trim() ?? "";
    if (!target) return "common.error.required";
    if (target.length > LONGEST_TARGET) return "common.error.maxlength";
    const opens = this.draft.embedded ? isAbsoluteUrl : openableAddress;
    return this.isFeed || opens(target) ? undefined : "common.error.url";
  }

  private withTargets<L extends NewLink>(link: L): L {
    // Turns " port " into "port" for a page, and into the prefixed address for a feed.
    return withUrls(link, (url) => (this.isFeed ? feedTarget(url.trim()) : url.trim()));
  }

  private async loadFirstImage(): Promise<void> {
    const images = inject(DefaultImageService);
    // The network's image goes by a shorter name than the kind of link. Without a kind, the
    // default picture is used.
    const name = this.kind === "twitter-x" ? "x" : this.kind;
    const address = name ? images.getImageForNetwork(name) : images.getDefaultImageForLink();
    // Nobody awaits this method, so a failure ends here; the link then simply has no first
    // picture.
    this.firstImage = await loadPictureData(address).catch(() => undefined);
  }

  private async takeImageOf(name: NonNullable<ReturnType<typeof networkImageFor>>): Promise<void> {
    const address = inject(DefaultImageService).getImageForNetwork(name);
    const image = await this.networkImage.ask(() => loadPictureData(address));
    // No answer, because of a newer question or a failure, leaves the picture as it was. Unlike
    // the first picture, this one goes into the draft and is thus a change.
    if (image) this.draft.imageBase64 = image;
  }
}

function withUrls<L extends NewLink>(link: L, change: (url: string) => string): L {
  const urls = Object.entries(link.urls).map(([language, url]) => [language, change(url ?? "")]);
  return { ...link, urls: Object.fromEntries(urls) };
}

const withoutFeeds = <L extends NewLink>(link: L) => withUrls(link, withoutFeedPrefix);

function settingsOf(link: LinkRecord): NewLink {
  // Id, position and favorite are no settings of this dialog. The clone keeps edits of the nested
  // names and addresses away from the record that was passed in.
  return withoutFeeds(structuredClone(omit(plain(link), "id", "position", "favorite")));
}

function newLink(embedded: boolean): NewLink {
  return {
    names: { [inject(VlLanguageService).getLanguage()]: "" },
    urls: {},
    embedded,
    activeInInternalArea: true,
    readerRestriction: { userIds: [inject(UserService).getUserId()!], userGroupIds: [] },
  };
}
