/*
 * Puts together addresses as plain strings and sends no request itself. Longer addresses grow out
 * of shorter ones: an article's begins with its channel's, a gallery's with its group's. Where a
 * picture can change, the token of its time comes last. Only the company's icon depends on state,
 * which is read anew at each call.
 */
import dayjs from "dayjs";
import { BaseUrl } from "@/base/requests/base-url";
import { path } from "@/base/requests/path";
import { isAppReviewActive } from "@/base/tenant/app-review-tenant";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { Config } from "@/config";
import { inject } from "@/registry";
import { addressOfPublicPicture } from "./public-picture";

type Id = string;
/**
 * Undefined, 0 and an empty text all give last_modified=unknown. Such an address stays the same
 * when the picture changes, so pass the time wherever it is known.
 */
type Time = string | number | undefined;

const user = (userId: Id) => path`${BaseUrl.image}user/${userId}`;
const group = (groupId: Id) => path`${BaseUrl.image}group/${groupId}`;
const gallery = (groupId: Id, galleryId: Id) => path`${group(groupId)}/gallery/${galleryId}`;
const channel = (channelId: Id) => path`${BaseUrl.image}channel/${channelId}`;
const article = (channelId: Id, articleId: Id) => path`${channel(channelId)}/article/${articleId}`;

/** The back end ignores the time. It makes a new address of a new picture, for every cache. */
const changed = (time: Time) => `?last_modified=${time ? dayjs(time).valueOf() : "unknown"}`;

/** The addresses of the pictures that the back end keeps. */
export class ImageUrlService {
  private readonly tenant = inject(TenantConfigurationService);

  /**
   * Uploads go to the bare address of the person, without a token; the preview and the avatar lie
   * below it.
   */
  profileUpload = (userId: Id) => user(userId);
  profilePreview = (userId: Id, time: Time) => `${user(userId)}/preview${changed(time)}`;
  profileAvatar = (userId: Id, time: Time) => `${user(userId)}/avatar${changed(time)}`;

  groupUpload = (groupId: Id) => group(groupId);
  groupSmallSquare = (groupId: Id, time: Time) => `${group(groupId)}/avatar${changed(time)}`;
  groupPreview = (groupId: Id, time: Time) => `${group(groupId)}/preview${changed(time)}`;
  eventUpload = (groupId: Id, eventId: Id) => path`${group(groupId)}/event/${eventId}`;
  /**
   * The token is joined on after the path template and is not one of its values, so it stays a
   * query.
   */
  eventPreview = (groupId: Id, eventId: Id, time: Time) =>
    path`${group(groupId)}/event/${eventId}/preview` + changed(time);

  /**
   * The three sizes of a gallery picture carry no time: their addresses change only with the ids.
   */
  gallerySmallPreview = (groupId: Id, galleryId: Id) => `${gallery(groupId, galleryId)}/small`;
  galleryMediumPreview = (groupId: Id, galleryId: Id) => `${gallery(groupId, galleryId)}/medium`;
  galleryPreview = (groupId: Id, galleryId: Id) => `${gallery(groupId, galleryId)}/preview`;

  channelArticlePreview = (channelId: Id, articleId: Id, time: Time) =>
    `${article(channelId, articleId)}/preview${changed(time)}`;
  /**
   * Ends in /public instead of /preview. The image root is handed over because that function does
   * not read BaseUrl itself.
   */
  channelArticlePreviewForPublicArea = (channelId: Id, articleId: Id, time: Time) =>
    addressOfPublicPicture(BaseUrl.image, channelId, articleId, time);
  channelArticlePreviewUpload = (channelId: Id, articleId: Id) =>
    `${article(channelId, articleId)}/multipart`;

  channelIconImageUpload = (channelId: Id) => `${channel(channelId)}/icon`;
  channelIconImageAvatar = (channelId: Id, time: Time) =>
    `${channel(channelId)}/icon/avatar${changed(time)}`;
  channelHeroImageUpload = (channelId: Id) => `${channel(channelId)}/hero`;
  channelHeroImage = (channelId: Id, time: Time) =>
    `${channel(channelId)}/hero/preview${changed(time)}`;

  multiAttributeImageUpload = () => `${BaseUrl.image}app/field/attribute/image`;
  tenantAppIconUpload = () => `${BaseUrl.image}app/icon`;

  /** The company's own icon, or the app's. A screen that shows it follows when it changes. */
  tenantAppIconSmall = (forceBuiltIn = false) => this.tenantAppIcon("logo.png", forceBuiltIn);
  tenantAppIconBig = (forceBuiltIn = false) => this.tenantAppIcon("logo--splash.png", forceBuiltIn);

  private tenantAppIcon(builtIn: string, forceBuiltIn: boolean): string {
    // Read here and not in a field, so that a later change of the company's properties counts.
    const { iconURL } = this.tenant.getTenantProperties();
    // The company's icon needs all three: an address, no wish for the built-in one, and no running
    // app review. With an iconURL and forceBuiltIn true, the small icon is still logo.png.
    const isOwn = iconURL && !forceBuiltIn && !isAppReviewActive();
    // The company's address goes out untouched. The built-in file keeps its name from one version
    // to the next, so the app version in the query makes caches fetch it again after an update.
    return isOwn ? iconURL : `${Config.imagePath}${builtIn}?cache=${Config.AppVersion}`;
  }
}
