import dayjs from "dayjs";
import { labelled } from "@/base/language/colon";
import type { Wording } from "@/base/language/markup";
import { t } from "@/base/language/texts";
import { onSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { isReplaced } from "@/base/update/is-replaced";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { isEqual } from "@/base/utils/is-equal";
import { describeVersion } from "@/config";
import { Live } from "@/live";
import { inject } from "@/registry";
import { overlayStack } from "@/ui/overlay/overlay-stack";
import type { PopupButton, PopupContent } from "@/ui/popup/open-popup";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { sayServiceOffline } from "./no-answer";
import { isCodeMissing, offerReload } from "./replaced-app";

interface Toast {
  id: number;
  kind: "success" | "info" | "warning" | "spinner" | "back" | "forward" | "celebration";
  message?: Wording;
  subject?: Wording;
  link?: { text: string; href: string };
  /** Taps go through to the screen beneath. */
  isClickThrough: boolean;
}

interface ToastOptions {
  /** Milliseconds. */
  showTime?: number;
  clickThrough?: boolean;
}

export interface ErrorOptions extends Pick<PopupContent, "level"> {
  offersSignOut?: boolean;
}

/** An error popup that nobody closes goes after a minute. */
const ERROR_SHOW_TIME = 60_000;

/** Tells people what came of what they did: in passing by a toast, of errors by a popup. */
export class NotificationFactory extends Live {
  private readonly popups = inject(VlPopupService);

  /** The one that shows: a new toast replaces it. */
  toast?: Toast;
  private toastCount = 0;
  private hiding?: ReturnType<typeof setTimeout>;
  private unblock?: () => void;

  constructor() {
    super();
    onSignOut(() => this.hide());
  }

  success(
    message?: Wording,
    subject?: Wording,
    { showTime, clickThrough = true }: ToastOptions = {},
  ): void {
    this.show(
      { kind: "success", message, subject, isClickThrough: clickThrough },
      showTime || 1000,
    );
  }

  successWithLongShowTime(message: Wording, subject?: Wording, clickThrough = true): void {
    this.success(message, subject, { showTime: 3000, clickThrough });
  }

  /** The link is an address of the app, such as "#/dashboard". */
  successWithLink(
    message: Wording,
    subject: Wording | undefined,
    text: string,
    href: string,
  ): void {
    const link = { text, href };
    this.show({ kind: "success", message, subject, link, isClickThrough: true }, 4000);
  }

  info(
    message: Wording,
    subject?: Wording,
    { showTime, clickThrough = true }: ToastOptions = {},
  ): void {
    this.show({ kind: "info", message, subject, isClickThrough: clickThrough }, showTime || 4000);
  }

  warning(
    message: Wording,
    subject?: Wording,
    { showTime, clickThrough = true }: ToastOptions = {},
  ): void {
    this.show(
      { kind: "warning", message, subject, isClickThrough: clickThrough },
      showTime || 3000,
    );
  }

  celebrate(message: string): void {
    this.show({ kind: "celebration", message, isClickThrough: true }, 5000);
  }

  /** Stays until it is hidden or replaced, and keeps the page from being used meanwhile. */
  showWithSpinner(message?: Wording, { showTime, clickThrough = false }: ToastOptions = {}): void {
    this.show({ kind: "spinner", message, isClickThrough: clickThrough }, showTime);
  }

  back(): void {
    this.show({ kind: "back", isClickThrough: true }, 1000);
  }

  forward(): void {
    this.show({ kind: "forward", isClickThrough: true }, 1000);
  }

  hide(): void {
    clearTimeout(this.hiding);
    this.unblock?.();
    this.unblock = undefined;
    this.toast = undefined;
  }

  /** Resolves when the popup closes. What several files or requests have in common is said once. */
  async error(
    message: Wording,
    title: Wording,
    { offersSignOut = false, level }: ErrorOptions = {},
  ): Promise<void> {
    this.hide();
    const isSaid = this.popups.popups.some(({ content: { title: other, body } }) =>
      isEqual([other, body], [title, message]),
    );
    if (isSaid) return;
    const user = inject(UserService);
    const buttons: PopupButton[] = [{ text: t("common.button.close"), type: "main" }];
    if (offersSignOut && user.signedIn()) {
      buttons.unshift({ text: t("common.button.sign_out"), onTap: () => void user.signOut() });
    }
    const popup = this.popups.show(title, message, buttons, {
      isCaution: true,
      details: whenAndWhere(),
      level,
    });
    const closing = setTimeout(() => popup.close(), ERROR_SHOW_TIME);
    await popup;
    clearTimeout(closing);
  }

  /** For everything that should not have happened. Without a line, code and pictures that come late are missing. */
  async unexpectedError(): Promise<void> {
    this.hide();
    if (!inject(VlUpdateService).isOnline()) return this.offline();
    if (isCodeMissing()) {
      const isOld = await isReplaced();
      if (isOld === undefined) return sayServiceOffline();
      if (isOld) return offerReload();
    }
    await this.error(
      t("common.notification.body.unexpected_error"),
      t("common.notification.title.unexpected_error"),
      { offersSignOut: true },
    );
  }

  offline(): Promise<void> {
    return this.error(
      t("common.servererror.notification.body.offline"),
      t("common.servererror.notification.title.offline"),
    );
  }

  /** For what somebody else has deleted, while it still shows or stands open here. */
  gone(): Promise<void> {
    return this.error(
      t("mynotifications.popup.body.does_not_exist_anymore"),
      t("mynotifications.popup.title.does_not_exist_anymore"),
    );
  }

  /** A question in the middle of work: the spinner is back when the answer is yes. */
  async interruptedBy(question: () => Promise<boolean>): Promise<boolean> {
    const { toast } = this;
    this.hide();
    const isYes = await question();
    if (isYes && toast?.kind === "spinner") this.showWithSpinner(toast.message);
    return isYes;
  }

  private show(toast: Omit<Toast, "id">, showTime?: number): void {
    this.hide();
    this.toast = { ...toast, id: this.toastCount++ };
    // Neither a key nor a tap reaches what is being worked on.
    if (!toast.isClickThrough) {
      this.unblock = overlayStack.add({ level: "popups", dismiss() {} });
    }
    if (showTime) this.hiding = setTimeout(() => this.hide(), showTime);
  }
}

/** What support needs to know of an error. */
function whenAndWhere(): string {
  const version = labelled(t("mysettings.text.app_version"), describeVersion());
  return `${labelled(t("common.label.date"), dayjs().format())}\n${version}`;
}
