import { path } from "@/base/requests/path";

/** Of a post that visitors may read. The host page shows it, too. */
export function addressOfPublicPicture(
  imageRoot: string,
  channelId: string,
  articleId: string,
  time: string | number | undefined,
): string {
  const address = path`${imageRoot}channel/${channelId}/article/${articleId}/public`;
  return `${address}?last_modified=${time ? new Date(time).getTime() : "unknown"}`;
}
