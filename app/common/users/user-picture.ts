import { HttpClient } from "@/base/requests/http-client";
import { toDataUrl } from "@/base/utils/data-url";
import { inject } from "@/registry";
import { UserCacheService } from "./user-cache.service";

/** Somebody's picture as a data address, for documents that bring along all that they show. */
export async function getUserBase64Image(userId: string): Promise<string> {
  const { smallProfile } = await inject(UserCacheService).getUser(userId);
  const picture = await inject(HttpClient).get<Blob>(smallProfile.profileAvatarImageUrl!, {
    responseType: "blob",
  });
  return toDataUrl(picture);
}
