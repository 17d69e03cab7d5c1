/*
 * Builds the two-button sheet for a web or mail link: one button opens it, the other copies it.
 * Both public methods end in the private show, which takes the link to open apart from the text to
 * copy, since these differ for mail.
 */
import { mdiContentCopy, mdiEmailOutline, mdiOpenInNew } from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import { VlActionSheetService } from "./vl-action-sheet.service";

/** What can be done with a link that is held down. */
export class LinkActionSheetService {
  private readonly sheets = inject(VlActionSheetService);
  private readonly urls = inject(VlOpenUrlService);

  showEmailActionSheet(link: string): void {
    // The prefix is cut off by its length and not checked, so the link must begin with it:
    // "mailto:info" gives "info".
    const address = link.slice("mailto:".length);
    this.show(link, address, t("common.linkaction.asbutton.new_email"), mdiEmailOutline);
  }

  showUrlActionSheet(link: string): void {
    this.show(link, link, t("common.linkaction.asbutton.open"), mdiOpenInNew);
  }

  private show(link: string, toCopy: string, openText: string, icon: string): void {
    void this.sheets.show({
      title: toCopy,
      buttons: [
        { text: openText, icon, onTap: () => this.urls.openUrl(link) },
        {
          text: t("common.linkaction.asbutton.copy"),
          icon: mdiContentCopy,
          onTap: () => copyTextToClipboard(toCopy),
        },
      ],
    });
  }
}
