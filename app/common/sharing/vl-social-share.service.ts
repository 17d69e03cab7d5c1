/*
 * Passes content to other apps in two ways: through the system's or browser's own share list, or
 * on phones through a menu of channels with a text for each. For the menu, the given texts become
 * channels that know how to check for their app and how to share with it; those whose check
 * succeeds become buttons, and the tapped one shares. In a browser the menu is skipped and the
 * e-mail text goes to the general way. Failed sharing through the list or a channel is logged, not
 * thrown.
 */
import { escapeHtml } from "@/base/language/markup";
import { t, type TextKey } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { HttpClient } from "@/base/requests/http-client";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BASE_CONFIG, Config } from "@/config";
import { deviceEmail } from "@/device/email";
import { deviceSharing, type Shared, type SharedMessage } from "@/device/sharing";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** What to say in each channel. One without a text is not offered. */
interface SocialTexts {
  email?: { subject: string; body: string };
  whatsapp?: string;
  sms?: string;
  twitter?: string;
  /** Takes nothing but the link to the page about the app. */
  facebook?: true;
}

interface Channel {
  /** For the log. */
  name: string;
  label: TextKey;
  isOffered: () => Promise<boolean>;
  share: () => Promise<unknown>;
}

/** Hands texts and pictures to other apps. Whoever shares need not care how that went. */
export class VlSocialShareService {
  /** With an app that the person picks; where the browser has no list of them, by e-mail. */
  async share(content: Shared): Promise<void> {
    if (deviceSharing.hasShareSheet()) {
      await deviceSharing.share(content).catch((error) => logFailure("general_sharing", error));
    } else {
      const { text, subject } = content;
      await inject(VlOpenUrlService).sendEmailTo({ subject, plainBody: text });
    }
  }

  /** The address is one of our own back end or any other. */
  async shareImage(address: string): Promise<void> {
    try {
      const picture = await inject(HttpClient).get<Blob>(address, { responseType: "blob" });
      const name = `${BASE_CONFIG.settings.appName}_Shared_Image.png`;
      // The file needs an image type to be treated as a picture: `image/jpeg` stays, while an
      // empty type or `null` becomes `image/png`.
      const type = picture.type.startsWith("image/") ? picture.type : "image/png";
      await this.share({ text: "", subject: "", file: new File([picture], name, { type }) });
    } catch (error) {
      vlRemoteLogger.error("VlSocialShareService: Error loading the image", error);
      void inject(NotificationFactory).unexpectedError();
    }
  }

  /** Lets the person choose among the channels that the phone has. */
  async openShareSocial(texts: SocialTexts): Promise<void> {
    if (Config.IsBuildTargetBrowser) {
      // Browsers get one text for whatever app is picked, so the texts of the other channels are
      // not used here.
      const { subject = "", body = "" } = texts.email ?? {};
      return this.share({ subject, text: body });
    }
    const offered: Channel[] = [];
    // The checks run side by side, so the buttons stand in the order in which the answers arrive,
    // not in that of `channelsFor`.
    await Promise.all(
      channelsFor(texts).map(async (channel) => {
        // A check that fails counts as a no. Without the catch, one rejection would end
        // `Promise.all` and no menu would open.
        if (await channel.isOffered().catch(() => false)) offered.push(channel);
      }),
    );
    const buttons = offered.map((channel) => ({
      text: t(channel.label),
      // The tap just hands back the channel, which `show` then resolves to; sharing starts below.
      onTap: () => channel,
    }));
    const chosen = await inject(VlActionSheetService).show({ buttons });
    // Without a choice `chosen` is undefined, and the whole chain, including the catch, is
    // skipped.
    await chosen?.share().catch((error) => logFailure(chosen.name, error));
  }
}

function channelsFor({ email, whatsapp, sms, twitter, facebook }: SocialTexts): Channel[] {
  const { appInfosUrl: link } = inject(TenantConfigurationService).getTenantProperties();
  const { isIOS } = Config.OS;
  const channels: Channel[] = [];
  if (email) {
    const { subject, body } = email;
    channels.push({
      name: "email",
      label: "common.label.email",
      isOffered: () => deviceEmail.canSend(),
      // The mail takes HTML, so the plain text is escaped first; otherwise a `<` in it would be
      // read as markup.
      share: () => deviceEmail.compose({ to: "", subject, htmlBody: escapeHtml(body), files: [] }),
    });
  }
  // The check and the sharing get the same app and message, so the phone's answer holds for
  // exactly what is sent.
  const add = (name: string, label: TextKey, app: string, message: SharedMessage) =>
    channels.push({
      name,
      label,
      isOffered: () => deviceSharing.canShareWith(app, message),
      share: () => deviceSharing.shareWith(app, message),
    });
  if (whatsapp) add("WhatsApp", "common.label.whatsapp", "whatsapp", { text: whatsapp, link });
  if (sms) add("SMS", "common.label.text_message", "sms", { text: sms });
  if (twitter) {
    // The two systems know the app by different names, and a wrong one would make the check fail
    // and hide the channel.
    const app = isIOS ? "com.apple.social.twitter" : "twitter";
    add("Twitter", "common.label.twitter", app, { text: twitter, link });
  }
  if (facebook) {
    const app = isIOS ? "com.apple.social.facebook" : "com.facebook.katana";
    add("Facebook", "common.label.facebook", app, { link });
  }
  return channels;
}

function logFailure(channel: string, error: unknown): void {
  // A rejection without a reason, such as undefined, leaves no entry in the log.
  if (error) vlRemoteLogger.error(`VlSocialShareService: Error sharing via ${channel}`, error);
}
