/*
 * Builds the action sheet for an open post and shows it at the event that asked for it. Four
 * helpers each return a list of entries, in which an entry gives way to a falsy value where its
 * condition fails; the lists are joined in a fixed order and handed to `offered` once. Conditions
 * are settled while the sheet is being built, whereas the work itself starts in onTap. Much of
 * that work goes to ArticleActionsService, with the wrapper the controller had when the sheet was
 * built.
 */
import {
  mdiAlertCircleOutline,
  mdiBellOffOutline,
  mdiBellOutline,
  mdiDownload,
  mdiEarth,
  mdiEarthOff,
  mdiEyeOffOutline,
  mdiLinkVariant,
  mdiMarker,
  mdiPinOffOutline,
  mdiPinOutline,
  mdiPrinterOutline,
  mdiSendOutline,
  mdiShareOutline,
  mdiShareVariantOutline,
  mdiStarOffOutline,
  mdiStarOutline,
  mdiTrashCanOutline,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { printPageOrModal } from "@/base/utils/print";
import { ArticleActionsService } from "@/common/channels/article-actions.service";
import { getArticleLink, shareArticle } from "@/common/channels/article-text";
import { mayManageChannel } from "@/common/channels/channel-rights";
import { type ChannelWrapper, isChannelEditor } from "@/common/channels/channel-wrapper";
import { DocumentOpenerService } from "@/common/documents/document-opener.service";
import { BASE_CONFIG, Config } from "@/config";
import { inject } from "@/registry";
import { type Offer, offered } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import { forwardArticle } from "./forward-article";
import type { ShowChannelArticleController } from "./show-channel-article.controller";

/** Offers what can be done with the post that is open. */
export function showArticleMenu(vm: ShowChannelArticleController, event: Event): void {
  const { channelWrapper } = vm;
  // Holds the channel wrapper itself rather than true, or a falsy value in the public area and
  // where the channel is unknown. That is why it can be handed on to waysToEnd as the channel.
  const isMember = !vm.isForPublicArea && channelWrapper;
  // `isMember || undefined` turns false into undefined, which is what the optional parameter of
  // waysToEnd takes. In the public area only waysToTake and waysToEnd add entries, the latter
  // without the one for unpublishing.
  const buttons = offered([
    ...(isMember ? [...waysToChange(vm, channelWrapper), ...waysToFollow(vm)] : []),
    ...waysToTake(vm),
    ...waysToEnd(vm, isMember || undefined),
  ]);
  void inject(VlActionSheetService).show({ buttons, position: "down-left" }, event);
}

/**
 * Entries that change the post for its readers. Publishing depends on vm.mayEdit, everything else
 * on the right to manage the channel, so a person with just one of these rights sees just that
 * part.
 */
function waysToChange(vm: ShowChannelArticleController, channel: ChannelWrapper): Offer[] {
  const actions = inject(ArticleActionsService);
  const { wrapper, article } = vm;
  const { published, scheduledEnabled, publishedScheduledStart: start } = article;
  const isForEveryone = channel.channelType === "channel_for_everyone";
  const isManager = mayManageChannel(channel);
  // In a channel of the type "static_content" a manager gets no entries for highlighting,
  // importance or pinning. The entry for the public area asks for isManager alone and stays.
  const canStandOut = isManager && channel.channelType !== "static_content";
  // Publishing is offered only while the post is neither published nor scheduled. A start date
  // without scheduledEnabled doesn't hide the entry, it changes the text: with a start it reads
  // "publish_scheduled", without one "publish_now".
  return [
    vm.mayEdit &&
      !isForEveryone &&
      !published &&
      !scheduledEnabled && {
        text: start ? t("common.button.publish_scheduled") : t("common.button.publish_now"),
        icon: mdiSendOutline,
        onTap: () => void actions.publish(channel, wrapper),
      },
    canStandOut && {
      text: article.accentuateEnabled
        ? t("channel.label.remove_highlight_article")
        : t("channel.label.highlight_article"),
      icon: article.accentuateEnabled ? mdiStarOffOutline : mdiStarOutline,
      // The toggles hand over the wrapper alone and not the state that is wanted. Text and icon
      // show how the post stood when the sheet was built; which way it goes is settled in the
      // service.
      onTap: () => void actions.toggleHighlight(wrapper),
    },
    canStandOut && {
      text: article.importantEnabled
        ? t("channel.label.remove_important_article")
        : t("channel.label.important_article"),
      icon: mdiMarker,
      onTap: () => void actions.toggleImportant(wrapper),
    },
    canStandOut &&
      published && {
        text: article.pinEnabled ? t("channel.label.unpin") : t("channel.label.pin_to_top"),
        icon: article.pinEnabled ? mdiPinOffOutline : mdiPinOutline,
        // Pinning also needs a published post; highlighting and importance can be set on a draft
        // already.
        onTap: () => void actions.togglePin(wrapper),
      },
    isManager &&
      BASE_CONFIG.switches.enablePublicArea && {
        text: article.publicEnabled
          ? t("channel.label.dont_show_post_in_public_area")
          : t("channel.label.show_post_in_public_area"),
        icon: article.publicEnabled ? mdiEarthOff : mdiEarth,
        onTap: () => void actions.togglePublic(wrapper),
      },
  ];
}

/**
 * Entries for members that need no right in the channel. Forwarding has no condition at all;
 * following the post is tied to comments being allowed.
 */
function waysToFollow(vm: ShowChannelArticleController): Offer[] {
  const { notificationActive, commentAllowed } = vm.article;
  return [
    commentAllowed && {
      text: notificationActive
        ? t("channel.label.unsubscribe_post")
        : t("channel.label.subscribe_post"),
      icon: notificationActive ? mdiBellOffOutline : mdiBellOutline,
      onTap: () => vm.toggleSubscription(),
    },
    {
      text: t("common.label.forward"),
      icon: mdiShareOutline,
      // Gets the whole controller and not just the wrapper, because it closes the open post after
      // a draft was made.
      onTap: () => void forwardArticle(vm),
    },
  ];
}

/** What also visitors who aren't signed in can do. */
function waysToTake({ article, documents, isForPublicArea }: ShowChannelArticleController) {
  const { channelId, id } = article;
  const download = async () => {
    const opener = inject(DocumentOpenerService);
    // One file after the other: each save is awaited before the next begins, and if one fails,
    // those after it are not tried.
    for (const document of documents) await opener.saveFileInBrowser(document, isForPublicArea);
  };
  // Copying the link is the one entry here without a condition. Sharing needs a post that is
  // public, printing a browser build, and downloading a browser build with at least one document.
  const offers: Offer[] = [
    {
      text: t("channel.label.copy_post_link"),
      icon: mdiLinkVariant,
      onTap: () => void copyTextToClipboard(getArticleLink(channelId, id, isForPublicArea)),
    },
    article.publicEnabled && {
      text: t("common.label.share"),
      icon: mdiShareVariantOutline,
      onTap: () => void shareArticle(article),
    },
    Config.IsBuildTargetBrowser &&
      documents.length > 0 && {
        text: t("channel.label.download_documents"),
        icon: mdiDownload,
        onTap: () => void download(),
      },
    Config.IsBuildTargetBrowser && {
      text: t("common.button.print"),
      icon: mdiPrinterOutline,
      onTap: () => printPageOrModal(),
    },
  ];
  return offers;
}

/**
 * The entries marked as negative, which come last in the sheet. Without a channel, unpublishing
 * drops out, while reporting depends on the settings of the tenant and deleting on vm.mayEdit.
 */
function waysToEnd(vm: ShowChannelArticleController, channel?: ChannelWrapper): Offer[] {
  const actions = inject(ArticleActionsService);
  const { wrapper, article } = vm;
  const { published, scheduledEnabled, publishedScheduledStart: start } = article;
  const company = inject(TenantConfigurationService).getTenantProperties();
  const remove = async () => {
    // The dialog stays open unless deleteArticle answers with a truthy value, so a deletion that
    // didn't take place leaves the post on the screen.
    if (await actions.deleteArticle(channel!, wrapper)) vm.closeModal();
  };
  // The counterpart of the publish entry in waysToChange: this one needs published or
  // scheduledEnabled, that one needs both to be false, so the two never stand in one sheet.
  // Example: unpublished, scheduled and with a start reads "unpublish_scheduled"; once published
  // it reads "unpublish", even if the start is still set.
  return [
    channel &&
      isChannelEditor(channel) &&
      (published || scheduledEnabled) && {
        text:
          !published && start
            ? t("common.button.unpublish_scheduled")
            : t("common.button.unpublish"),
        icon: mdiEyeOffOutline,
        isNegative: true,
        onTap: () => void actions.unpublish(channel, wrapper),
      },
    Boolean(company.supportEmail && company.reportUserEnabled) && {
      text: t("report-content.label.report"),
      icon: mdiAlertCircleOutline,
      isNegative: true,
      onTap: () => void actions.reportArticle(wrapper),
    },
    vm.mayEdit && {
      text: t("common.button.delete"),
      icon: mdiTrashCanOutline,
      isNegative: true,
      onTap: () => void remove(),
    },
  ];
}
