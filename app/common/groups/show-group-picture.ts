import { ImageUrlService } from "@/common/images/image-url.service";
import { type Photo, PhotoViewerService } from "@/common/images/photo-viewer/photo-viewer.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";
import { GalleryCacheService, type GalleryItem } from "./gallery-cache.service";

/** Fills the screen with a picture of a group; the others of the group are on both sides of it. */
export async function showGroupPicture(groupId: string, galleryId: string): Promise<void> {
  const gallery = inject(GalleryCacheService);
  const find = () => {
    const pictures = gallery.getImagesOfGroup(groupId);
    return { pictures, index: pictures.findIndex(({ id }) => id === galleryId) };
  };
  if (find().index < 0) await gallery.refreshGallery(groupId, true).catch(() => undefined);
  const { pictures, index } = find();
  const viewer = inject(PhotoViewerService);
  if (index >= 0) viewer.showSwiper(pictures.map(toPhoto), index);
  // It can be shown also where the others are out of reach.
  else viewer.showSwiper([addressesOf(groupId, galleryId)]);
}

function toPhoto({ id, groupId, userId, width, height, uploadAt }: GalleryItem): Photo {
  const uploader = inject(UserCacheService).getCachedUser(userId).smallProfile;
  return { ...addressesOf(groupId, id), width, height, uploader, uploadDate: uploadAt };
}

function addressesOf(groupId: string, galleryId: string): Photo {
  const urls = inject(ImageUrlService);
  return {
    address: urls.galleryPreview(groupId, galleryId),
    smallAddress: urls.galleryMediumPreview(groupId, galleryId),
  };
}
