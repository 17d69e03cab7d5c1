/*
 * Decides how people get to choose files and always answers with a list, which is empty when they
 * choose none. The Android app shows an action sheet with camera and libraries, other phones and
 * tablets go straight to the system's chooser, and computers get the upload dialog.
 */
import {
  mdiCameraOutline,
  mdiFileDocumentOutline,
  mdiImageMultipleOutline,
  mdiVideoOutline,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { untilDrawn } from "@/base/utils/until-drawn";
import { PICTURE_TYPES } from "@/common/images/usable-pictures";
import { SecurityService } from "@/common/security/security.service";
import { Config } from "@/config";
import { takePhoto } from "@/device/camera";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { sayCameraRefused } from "@/ui/notification/camera-refused";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { type FileWish, openFileChooser } from "./file-chooser";

/**
 * Lets people choose files of theirs: on phones in the way of the phone, with its camera, else in a
 * dialog that takes what is dropped or pasted, too.
 */
export async function chooseFiles(wish: FileWish): Promise<File[]> {
  // Has to come before the next check, which would otherwise send the Android app to the chooser
  // without a camera.
  if (Config.OS.isAndroid && !Config.IsBuildTargetBrowser) return chooseSource(wish);
  if (Config.isMobileOrTablet) return openFileChooser(wish);
  const files = await inject(VlModalService).showBrowserUploadDialog(wish);
  // The dialog leaves at once, whatever is then done with hundreds of files.
  await untilDrawn();
  return files ?? [];
}

/** The chooser of Android offers no camera to an app. */
async function chooseSource(wish: FileWish): Promise<File[]> {
  const buttons = [
    {
      text: t("common.imageupload.asbutton.take_photo"),
      icon: mdiCameraOutline,
      onTap: () => photograph(wish),
    },
    {
      text: t("common.imageupload.asbutton.image_library"),
      icon: mdiImageMultipleOutline,
      // The types only narrow what the chooser offers. What comes back is still checked against
      // the wish alone.
      onTap: () => openFileChooser(wish, PICTURE_TYPES),
    },
  ];
  const others = [
    {
      text: t("common.imageupload.asbutton.video_library"),
      icon: mdiVideoOutline,
      onTap: () => openFileChooser(wish, ["video/*"]),
    },
    {
      text: t("common.documentupload.asbutton.pick_a_document"),
      icon: mdiFileDocumentOutline,
      onTap: () => openFileChooser(wish),
    },
  ];
  // With onlyImages two buttons remain, else there are four, the camera first.
  if (!wish.onlyImages) buttons.push(...others);
  // A sheet that is closed without a choice gives no list, hence the empty one.
  return (await inject(VlActionSheetService).show({ buttons })) ?? [];
}

/**
 * Gives one file at most, even where several are wanted. Errors end here, so callers needn't catch
 * any.
 */
async function photograph({ onlyImages, isOfOneself }: FileWish): Promise<File[]> {
  // openFileChooser does this by itself; the camera doesn't go through it.
  inject(SecurityService).setAndroidExternalPluginActive(true, true);
  try {
    const photo = await takePhoto({ isFront: Boolean(isOfOneself), mayBeVideo: !onlyImages });
    return photo ? [photo] : [];
  } catch (error) {
    // When this answers yes, the person has been told already, so neither the log nor the general
    // error follows.
    if (await sayCameraRefused()) return [];
    vlRemoteLogger.error("ChooseFiles: Error taking a photo", error);
    void inject(NotificationFactory).unexpectedError();
    return [];
  }
}
