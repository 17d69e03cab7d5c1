import { loadPictureData } from "@/common/images/picture-data";
import { inject } from "@/registry";
import { UserCacheService } from "./user-cache.service";

/** Somebody's picture as a data address, for documents that bring along all that they show. */
export async function getUserBase64Image(userId: string): Promise<string> {
  const { smallProfile } = await inject(UserCacheService).getUser(userId);
  return loadPictureData(smallProfile.profileAvatarImageUrl!);
}
