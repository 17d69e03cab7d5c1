import type { Markup, Wording } from "@/base/language/markup";
import { t } from "@/base/language/texts";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { Live } from "@/live";
import { inject } from "@/registry";
import { OpenPopup, type PopupButton, type PopupContent } from "./open-popup";

declare module "@/base/events/app-events" {
  interface AppEvents {
    "close-all-popups": void;
  }
}

/** What a caller may add to a popup. */
type PopupOptions = Partial<
  Omit<PopupContent, "title" | "body" | "buttons" | "checkbox" | "input">
> & { cancelText?: string };

/** Settles when the popup closes, and can close it. */
export type Popup<T> = Promise<T | undefined> & { close(): void; readonly content: PopupContent };

/** A popup that its reader does not want to see again, and how it was answered then. */
interface DoNotShowAgainSetting {
  doNotShowThisDialogAnymore: true;
  callCallback: boolean;
}

interface DoNotShowAgainOptions extends PopupOptions {
  /** Remembers the answer OK also when the box is not ticked. */
  rememberOnOk?: boolean;
}

/** Puts questions and messages over the current screen. Titles and bodies are plain text or markup of our own. */
export class VlPopupService extends Live {
  private readonly settings = inject(VlLocalSettings);

  /** Lowest first. */
  popups: OpenPopup[] = [];

  /** Resolves with what the tapped button gives. */
  show<T>(
    title: Wording,
    body: Wording,
    buttons: PopupButton<T>[],
    options?: PopupOptions,
  ): Popup<T> {
    return this.open<T>({ ...options, title, body, buttons });
  }

  confirm(title: Wording, body: Wording, okText: string, options?: PopupOptions): Popup<boolean> {
    return this.show(title, body, confirmButtons(okText, "main", options), options);
  }

  confirmDelete(
    title: Wording,
    body: Wording,
    okText: string,
    options?: PopupOptions,
  ): Popup<boolean> {
    const buttons = confirmButtons(okText, "delete", options);
    return this.show(title, body, buttons, { ...options, isCaution: true });
  }

  alert(title: Wording, body: Wording, okText: string, options?: PopupOptions): Popup<true> {
    return this.show(title, body, [{ text: okText, type: "main", onTap: () => true }], options);
  }

  /**
   * Asks with a box against asking again. Answers what was answered, also when that was long ago, and
   * `wasAsked`.
   */
  async confirmWithDoNotShowAgainOption(
    title: Wording,
    body: Wording,
    okText: string,
    settingKey: string,
    { rememberOnOk, ...options }: DoNotShowAgainOptions = {},
  ): Promise<{ answer: boolean; wasAsked: boolean }> {
    const buttons = confirmButtons(okText, "main", options);
    return this.askUnlessSuppressed({ ...options, title, body, buttons }, settingKey, rememberOnOk);
  }

  /** Tells something, with a box against telling it again. Answers whether it has shown. */
  async showWithDoNotShowAgainOption(
    title: Wording,
    body: Wording,
    settingKey: string,
  ): Promise<boolean> {
    const ok = t("common.button.ok_understand");
    const buttons: PopupButton[] = [{ text: ok, type: "main", onTap: () => true }];
    return (await this.askUnlessSuppressed({ title, body, buttons }, settingKey)).wasAsked;
  }

  /** Asks for a line of text. Resolves with what was entered, also when it is empty. */
  showWithInputField(
    title: Wording,
    body: Wording,
    okText: string,
    input: { type: "text" | "password"; label: string; value?: string; after?: Markup },
    options?: PopupOptions,
  ): Popup<string> {
    const popup: Popup<string> = this.open({
      ...options,
      title,
      body,
      input: { value: "", ...input },
      buttons: [
        { text: options?.cancelText ?? t("common.button.cancel") },
        { text: okText, type: "main", onTap: () => popup.content.input?.value },
      ],
    });
    return popup;
  }

  showReallyLeavePageQuestion(): Popup<boolean> {
    return this.confirm(
      t("common.notification.title.really_leave_page"),
      t("common.notification.body.really_leave_page"),
      t("common.button.yes_leave_page"),
    );
  }

  showReallyDeleteQuestion(): Popup<boolean> {
    return this.confirmDelete(
      t("common.notification.title.really_delete"),
      t("common.notification.body.really_delete"),
      t("common.button.yes_delete"),
    );
  }

  private open<T>(content: PopupContent): Popup<T> {
    let settle: (value: unknown) => void;
    const result = new Promise<T | undefined>((resolve) => (settle = resolve as typeof settle));
    const popup = new OpenPopup(content, (value) => {
      this.popups = this.popups.filter((open) => open !== popup);
      settle(value);
    });
    this.popups.push(popup);
    return Object.assign(result, { close: () => popup.close(), content: popup.content });
  }

  private async askUnlessSuppressed(
    content: PopupContent,
    settingKey: string,
    rememberOnOk = false,
  ): Promise<{ answer: boolean; wasAsked: boolean }> {
    const stored = this.settings.getProperty<DoNotShowAgainSetting>(settingKey);
    if (stored?.doNotShowThisDialogAnymore) return { answer: stored.callCallback, wasAsked: false };

    const checkbox = { label: t("common.label.do_not_show_this_dialog_again"), isTicked: false };
    const popup = this.open<boolean>({ ...content, checkbox });
    const answer = Boolean(await popup);
    if (popup.content.checkbox?.isTicked || (rememberOnOk && answer)) {
      const setting = { doNotShowThisDialogAnymore: true, callCallback: answer };
      this.settings.setProperty(settingKey, setting);
    }
    return { answer, wasAsked: true };
  }
}

function confirmButtons(
  okText: string,
  type: "main" | "delete",
  options?: PopupOptions,
): PopupButton<boolean>[] {
  return [
    { text: options?.cancelText ?? t("common.button.cancel"), onTap: () => false },
    { text: okText, type, onTap: () => true },
  ];
}
