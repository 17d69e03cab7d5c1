/*
 * Builds the address to which a new file is posted, from the kind of its target and the target's
 * id. Forms, tasks and dispatch mappings are answered first; the other kinds carry the id of the
 * signed-in user and end in multipart. Only for group messages does it matter whether the file is
 * a picture.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import type { FormReference, UploadTarget } from "./document-reference";
import { formUrl } from "./document-urls";

const ROOT = BaseUrl.document;

/** Where a new file is sent. Pictures of messages go to the group's gallery. */
export function getUploadUrl({ refType, refId }: UploadTarget, isImage: boolean): string {
  if (!refId) throw new Error(`DocumentDataService: ${refType} has no id`);
  if (refType === "refTypeForm") return getFormUploadUrl(refId);
  if (refType === "refTypeTask") return path`${ROOT}task/${refId}`;
  if (refType === "refTypeDispatchMapping") {
    return path`${BaseUrl.flow}dispatch/mapping/${refId}/document`;
  }

  const me = inject(UserService).getUserId();
  // There is no default: a further refType needs its own case, or the function ends without an
  // address.
  switch (refType) {
    case "refTypeGroupMessage":
      return isImage
        ? path`${BaseUrl.image}group/${refId}/gallery/user/${me}/multipart`
        : path`${ROOT}group/${refId}/message/gallery/user/${me}/multipart`;
    case "refTypeGroupEvent":
      return path`${ROOT}group/${refId}/event/user/${me}/multipart`;
    case "refTypeChannel":
      return path`${ROOT}channel/${refId}/article/user/${me}/multipart`;
    case "refTypeChannelArticleComment":
      return path`${ROOT}channel/${refId}/article/comment/user/${me}/multipart`;
    case "refTypeCalendarEntry": {
      const { calendarId, entryId } = refId;
      return path`${ROOT}calendar/${calendarId}/entry/${entryId}/user/${me}/multipart`;
    }
  }
}

/** Public forms take files from people who aren't signed in, too. */
function getFormUploadUrl(reference: FormReference): string {
  const user = inject(UserService);
  const form = formUrl(reference);
  const url = reference.formId ? form : path`${form}/user/${user.getUserId()}`;
  // With a formId and nobody signed in, the address is the form's own followed by
  // /multipart/public.
  return `${url}/multipart${user.signedIn() ? "" : "/public"}`;
}
