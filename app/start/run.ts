/*
 * Sets going the services, listeners and checks that accompany the app, as one list of named steps
 * for `runSteps`. The steps are called in the order of the list but not awaited, so one that
 * returns a promise goes on while the next begins. A step can therefore rely on what an earlier
 * one did synchronously, not on what it still waits for.
 */
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { VlScreenDimensionsService } from "@/base/screen/vl-screen-dimensions.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { watchPrinting } from "@/base/utils/print";
import { CacheService } from "@/common/cache/cache.service";
import { ArticleOpenerService } from "@/common/channels/article-opener.service";
import { PushNotificationService } from "@/common/push/push-notification.service";
import { ActiveDirectoryService } from "@/common/sign-in/active-directory.service";
import { DeeplinkService } from "@/components/external-links/deeplink.service";
import { readDeviceFacts } from "@/device/device-facts";
import { deleteKeptDocuments } from "@/device/documents";
import { leaveFullScreen } from "@/device/full-screen";
import { statusBar } from "@/device/status-bar";
import { inject } from "@/registry";
import { watchSignIns } from "@/routes/first-state";
import { guardClicks } from "@/ui/controls/click-guard";
import { watchLinks } from "@/ui/links/link-taps";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { checkDeviceVersion } from "./check-device-version";
import { checkWebVersion } from "./check-web-version";
import { followNews } from "./follow-news";
import { handleBackButton } from "./handle-back-button";
import { offerAutoStart } from "./offer-auto-start";
import { preloadScreens } from "./preload-screens";
import {
  letFingersPullLinks,
  markPage,
  protectNumberFields,
  refitGrowingFields,
} from "./prepare-page";
import { runSteps } from "./run-steps";
import { saveLastWords } from "./save-last-words";
import { showTenant } from "./show-tenant";
import { warnOfMaintenance } from "./warn-of-maintenance";

/** What happens once at every start, in this order, before the first screen opens. */
export function runStartSteps(): void {
  // The key of an entry is its name in the error log: a failing `showTenant` is reported as
  // "AppConfig, showTenant: error". Renaming a function that is listed by its name alone changes
  // that text, too. Both version checks are listed, and the build target decides which of them
  // does anything.
  runSteps({
    // Before anything changes the page, which would be laid out for it.
    measureScreen: () => inject(VlScreenDimensionsService),
    // Stands ahead of `followNews`, `saveLastWords` and `offerAutoStart`, which hang their
    // start-up callbacks on this service.
    watchOwnLife: () => inject(VlUpdateService),
    rememberPlaces: () => inject(NavigationService),
    endCompanyAccounts: () => inject(ActiveDirectoryService),
    watchCaches: () => inject(CacheService),
    watchSignIns,
    guardClicks,
    watchLinks,
    watchPrinting,
    warnOfMaintenance,
    showTenant,
    checkWebVersion,
    checkDeviceVersion,
    protectNumberFields,
    letFingersPullLinks,
    refitGrowingFields,
    // Injecting inside the arrow function makes an error in it the failure of this step. Outside,
    // it would keep the whole list from being built.
    configureKeyboard: () => inject(VlKeyboardService).config(),
    readDeviceFacts,
    deleteKeptDocuments,
    handleBackButton,
    followNews,
    saveLastWords,
    receivePushNotifications: () => inject(PushNotificationService),
    followAddressesOfArticles: () => inject(ArticleOpenerService),
    // The result of `init` is returned, so if it is a promise that rejects, that is reported under
    // this name as well.
    followDeepLinks: () => inject(DeeplinkService).init(),
    leaveFullScreen,
    refreshStatusBar: () => statusBar.refreshOnOldAndroid(),
    markPage,
    offerAutoStart,
    preloadScreens,
  });
}
