/*
 * Turns events about grown badge counts into notices that lead to the place concerned. Each badge
 * event for a group, channel or form brings an id and the names of the counts that have grown; the
 * handler looks the item up in its cache, matches the names against a table and hands the
 * translated text to NoticesService. Items that are not in the cache are passed over. A group
 * gives at most one notice for an event, while a channel or a form may give several.
 */
import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t, type TextKey } from "@/base/language/texts";
import { ActiveItems } from "@/base/router/active-items";
import { isInFront } from "@/base/update/is-in-front";
import type { BadgeCounts } from "@/common/badges/badge-counts";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import type { FormType } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject } from "@/registry";
import { type Notice, NoticesService } from "./notices.service";

/** What the first loads bring is no news. */
const START_DELAY = 5000;

/**
 * A row of the table below, whose order is the order of precedence.
 */
interface GroupNews {
  /**
   * One of these counts is enough for the row to apply.
   */
  grown: (keyof BadgeCounts<"group">)[];
  /**
   * Also serves for chats where the row has no text of their own, as with new members.
   */
  text: TextKey;
  /** Where chats are called otherwise than groups. */
  textOfChat?: TextKey;
  /** A new chat begins with a message, which says enough. */
  ofGroupsOnly?: true;
  /**
   * Names the way to go when the notice is opened; the id of the group goes with it.
   */
  opens: Notice["opens"];
}

/** The first that has happened is told. */
const GROUP_NEWS: GroupNews[] = [
  {
    grown: ["newGroup"],
    text: "in-app-notification.new_group",
    ofGroupsOnly: true,
    opens: "navigateToGroup",
  },
  {
    grown: ["messageSum", "galleryDocumentSum"],
    text: "in-app-notification.new_message_in_group",
    textOfChat: "in-app-notification.new_message_in_rapid_group",
    opens: "navigateToGroup",
  },
  {
    grown: ["messageReactionSum"],
    text: "in-app-notification.new_message_reaction_in_group",
    textOfChat: "in-app-notification.new_message_reaction_in_rapid_group",
    opens: "navigateToGroup",
  },
  {
    grown: ["memberSum"],
    text: "in-app-notification.new_member_in_group",
    opens: "navigateToGroupMembersTab",
  },
  {
    grown: ["eventChangesSum"],
    text: "in-app-notification.new_event_changes_in_group",
    opens: "navigateToGroupEventTab",
  },
  {
    grown: ["eventVoteSum"],
    text: "in-app-notification.new_event_vote_in_group",
    opens: "navigateToGroupEventTab",
  },
  {
    grown: ["eventParticipateSum"],
    text: "in-app-notification.new_event_participation_in_group",
    opens: "navigateToGroupEventTab",
  },
];

/** Each of them is told. */
const CHANNEL_NEWS: [grown: keyof BadgeCounts<"channel">, text: TextKey][] = [
  ["articleSum", "in-app-notification.new_post_in_channel"],
  ["articleReactionSum", "in-app-notification.new_like_in_channel"],
  ["articleCommentSum", "in-app-notification.new_comment_in_channel"],
  ["articleCommentReactionSum", "in-app-notification.new_comment_reaction_in_channel"],
];

/** Each of them is told. */
const FORM_NEWS: [grown: keyof BadgeCounts<"form">, texts: Partial<Record<FormType, TextKey>>][] = [
  [
    "formAssignmentSum",
    {
      form: "in-app-notification.form.new_assignment",
      campaign: "in-app-notification.campaign.new_assignment",
      survey: "in-app-notification.survey.new_assignment",
    },
  ],
  [
    "formConfirmSum",
    {
      form: "in-app-notification.form.new_confirmation",
      campaign: "in-app-notification.campaign.new_confirmation",
      survey: "in-app-notification.survey.new_confirmation",
    },
  ],
  [
    "formCancelSum",
    {
      form: "in-app-notification.form.new_cancellation",
      campaign: "in-app-notification.campaign.new_cancellation",
      survey: "in-app-notification.survey.new_cancellation",
    },
  ],
  ["formReminderCampaignSum", { campaign: "in-app-notification.campaign.new_reminder" }],
  ["formReminderSurveySum", { survey: "in-app-notification.survey.new_reminder" }],
];

/** Puts into words what is new elsewhere in the app. */
export class InAppNotificationService {
  private readonly notices = inject(NoticesService);

  constructor() {
    // Events that come before this are not made up for later. The listeners stay for good, so a
    // second instance would tell everything twice.
    setTimeout(() => this.listen(), START_DELAY);
  }

  private listen(): void {
    appEvents.on("badges:groups", ({ id, grown }) => this.tellOfGroup(id, grown));
    appEvents.on("badges:channels", ({ id, grown }) => this.tellOfChannel(id, grown));
    appEvents.on("badges:forms", ({ id, grown }) => this.tellOfForm(id, grown));
    appEvents.on("message:new-reaction", ({ groupId: id }) => {
      // Anywhere else, the badges tell of it.
      if (id !== inject(ActiveItems).groupId || !isInFront()) return;
      // Needs no name of the group, as the person is looking at it.
      const text = t("in-app-notification.new_message_reaction_in_this_group");
      // The mark isHere sets this apart from news of a message in the open group, which is not
      // shown while that group is in front.
      void this.notices.tell({ text, opens: "navigateToGroup", id, isHere: true });
    });
    appEvents.on("badges:new-document-dispatch-entries", () => {
      const text = t("in-app-notification.new_dispatch_document");
      // The one notice here without an id, as it is not about a single group, channel or form.
      void this.notices.tell({ text, opens: "navigateToMyDocuments" });
    });
  }

  private tellOfGroup(id: string, grown: (keyof BadgeCounts<"group">)[]): void {
    const wrapper = inject(GroupCacheService).getGroupWrapper(id);
    if (!wrapper) return;
    const { rapid } = wrapper.group;
    // Rows for groups only are dropped before the search, so a new chat with newGroup and
    // messageSum grown falls through to the message row, while a group with the same counts is
    // told as new. The order within the grown counts plays no part.
    const news = GROUP_NEWS.filter(({ ofGroupsOnly }) => !(rapid && ofGroupsOnly)).find((one) =>
      one.grown.some((name) => grown.includes(name)),
    );
    // Counts that no row names, such as sum alone, are not told.
    if (!news) return;
    // Kept as a function because it may run later: the display name is read only then, when the
    // people of a chat are known.
    const tell = () => {
      // A chat takes its own text if the row has one; groups, and chats without one, take the
      // general text.
      const text = t((rapid && news.textOfChat) || news.text, { groupName: wrapper.displayName });
      void this.notices.tell({ text, opens: news.opens, id });
    };
    // A chat without a name yet is told as soon as its member count is there, and once only,
    // however often the count changes afterwards. If the count doesn't come, the news isn't told.
    if (isNamed(wrapper)) tell();
    else watch(() => isNamed(wrapper), tell, { once: true });
  }

  private tellOfChannel(id: string, grown: (keyof BadgeCounts<"channel">)[]): void {
    const wrapper = inject(ChannelCacheService).getChannelWrapper(id);
    if (!wrapper) return;
    // Goes on after a match, unlike the search for groups: with articleSum and articleCommentSum
    // grown, two notices follow, in the order of the table.
    for (const [name, key] of CHANNEL_NEWS) {
      if (!grown.includes(name)) continue;
      const text = t(key, { channelName: wrapper.name });
      void this.notices.tell({ text, opens: "navigateToChannel", id });
    }
  }

  /**
   * The type of the template chooses the words, so the same count reads differently for a form, a
   * campaign and a survey.
   */
  private tellOfForm(id: string, grown: (keyof BadgeCounts<"form">)[]): void {
    const templates = inject(FormTemplatesService);
    const template = templates.getCachedFormTemplateWrapper(id)?.formTemplate;
    if (!template) return;
    for (const [name, texts] of FORM_NEWS) {
      const key = texts[template.type];
      // A type without a text in the row is passed over even if the count has grown:
      // formReminderSurveySum is told for a survey, but not for a campaign.
      if (!key || !grown.includes(name)) continue;
      const text = t(key, { formName: templates.nameOf(template) });
      void this.notices.tell({ text, opens: "navigateToFormTemplate", id });
    }
  }
}

/** A chat is called after its people, whom the app may still have to load. */
function isNamed({ group, rapidGroupMemberCount }: GroupWrapper): boolean {
  // Only undefined means that the people are still to be loaded; a count of 0 is an answer and
  // doesn't hold the news back.
  return !group.rapid || rapidGroupMemberCount !== undefined;
}
