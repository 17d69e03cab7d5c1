/*
 * Adds a link to the bar of a PhotoSwipe viewer and keeps it pointed at the slide on show. Call it
 * before the viewer starts, because uiRegister fires while the bar is being built.
 */
import { mdiDownload } from "@quasar/extras/mdi-v7";
import type PhotoSwipe from "photoswipe";
import { t } from "@/base/language/texts";

/** In a browser people keep pictures with this button; on a phone they share them. */
export function addDownloadButton(viewer: PhotoSwipe): void {
  viewer.on("uiRegister", () => {
    viewer.ui?.registerElement({
      name: "download-button",
      order: 8,
      isButton: true,
      tagName: "a",
      title: t("common.button.download"),
      ariaLabel: t("common.button.download"),
      html: `<svg aria-hidden="true" viewBox="-4 -4 32 32" class="pswp__icn"><path d="${mdiDownload}"/></svg>`,
      onInit(element) {
        const link = element as HTMLAnchorElement;
        link.download = "image";
        // Without a current slide the address becomes empty instead of keeping that of an earlier
        // picture.
        const follow = () => (link.href = viewer.currSlide?.data.src ?? "");
        viewer.on("change", follow);
        viewer.on("contentActivate", follow);
      },
    });
  });
}
