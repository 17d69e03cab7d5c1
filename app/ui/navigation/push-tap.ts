/*
 * Turns the ids of a tapped push into at most one navigation. The first id that fits decides, in
 * the order group, channel, form template, form, dispatch mapping, and the type only matters
 * within a group. A push without any of these five ids opens nothing.
 */
import { appRouter } from "@/base/router/app-router";
import type { PushNotificationRecord } from "@/base/update/vl-update.service";
import type { NavigationService } from "./navigation.service";

declare module "@/base/update/vl-update.service" {
  interface PushNotificationRecord {
    type?: string;
    groupId?: string;
    eventId?: string;
    memberId?: string;
    galleryId?: string;
    channelId?: string;
    articleId?: string;
    formTemplateId?: string;
    formId?: string;
    dispatchMappingId?: string;
  }
}

/** Opens what a tapped push notification is about. */
export function openPushed(navigation: NavigationService, push: PushNotificationRecord): void {
  const { type, groupId, eventId, memberId, galleryId, channelId, articleId } = push;
  if (groupId) {
    // A deleted event has no tab to open: its push goes on to the checks below and, with no other
    // id, ends at the group itself.
    if (eventId && type !== "EVENT_DELETED") {
      navigation.navigateToGroupEventTab(groupId, eventId);
    } else if (memberId && type !== "GROUP_MEMBER_REMOVED" && type !== "MESSAGE_REACTION_NEW") {
      // The member's id only chooses the tab and is not handed on.
      navigation.navigateToGroupMembersTab(groupId);
    } else if (galleryId && type === "MESSAGE_DOCUMENT") {
      navigation.navigateToGroupDocumentsTab(groupId);
    } else {
      navigation.navigateToGroup(groupId);
    }
  } else if (channelId) {
    navigation.navigateToChannel(channelId, { articleId });
  } else if (push.formTemplateId) {
    // The form may be undefined here. A push with both ids must end in this branch, so the
    // template is asked for first.
    navigation.navigateToFormTemplate(push.formTemplateId, push.formId);
  } else if (push.formId) {
    // As links in mails do: whoever knows the form alone learns there which template it is of.
    void appRouter.push({ path: "/external/form", query: { formId: push.formId } });
  } else if (push.dispatchMappingId) {
    navigation.navigateToMyDocuments();
  }
}
