import { markRaw } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t, type TextKey } from "@/base/language/texts";
import { PacedReport } from "@/base/utils/paced-report";
import type { FormReference } from "@/common/documents/document-reference";
import { type EmbeddedType, replaceImageWithPlaceholder } from "@/common/rich-text/embedded-images";
import { hasText } from "@/common/rich-text/has-text";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { getWebOrigin } from "@/ui/links/app-links";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { type EarlyWords, withEarlyWords } from "./early-text";
import { edited, type EditedText, toEdit, typesOf } from "./edited-text";
import { holdsPictures, insertPicture, isPicture, sendPicture } from "./insert-pictures";
import { fileFromData } from "./paste/file-from-data";
import { isCopyOfEditor } from "./paste/foreign-text";
import { imageAddressIn, loadForeignImage } from "./paste/image-address";
import { withoutTables } from "./paste/without-tables";
import { RichText } from "./rich-text";
import type { ToolbarOptions } from "./toolbar/tool-groups";
import { isSentBy } from "./typing/is-sent-by";

export interface RichTextEditorProps extends ToolbarOptions {
  /** As it is stored. */
  content?: string;
  /** A new content replaces what is being written. An empty one always does. */
  doOverrideData?: boolean;
  /** Its change loads the content once more. */
  contextId?: string | number;
  showToolbar?: boolean;
  /** Fills its dialog. */
  fullScreenEditor?: boolean;
  noEmbeddedEditorMaxHeight?: boolean;
  withoutBorders?: boolean;
  setFocusOnStart?: boolean;
  placeholderTextTranslationKey?: TextKey;
  /** Names the text where the placeholder doesn't. */
  labelTranslationKey?: TextKey;
  placeholderTitleTranslationKey?: TextKey;
  /** The first line is the title, which is handed over apart. */
  showTitleInEditor?: boolean;
  pasteAsPlainText?: boolean;
  /** Files go to the host, and not into the text. */
  delegateFileDropAndClipboardInput?: boolean;
  /** In browsers the Enter key sends: alone, or with Ctrl while the toolbar is open. */
  disableEnter?: boolean;
  /** In browsers the Enter key sends in the title, and with Ctrl everywhere. */
  enterInTitleSends?: boolean;
  /** Whose pictures the text holds. */
  embeddedType?: EmbeddedType;
  /** Others whose pictures may stand in it. */
  embeddedTypeAdditionalForDisplay?: EmbeddedType;
  channelId?: string;
  formRefIdAsJson?: FormReference;
}

export interface EditorListeners {
  onContentDirty(): void;
  onContentChanged(text: EditedText): void;
  onEnterPressed(): void;
  onFileDropAndClipboardInput(files: File[]): void;
  onUploading(isUploading: boolean): void;
  onFocus(): void;
}

/** One text that is being written, between its host and the editor. */
export class RichTextEditorController extends Controller {
  text?: RichText;
  private reports = new PacedReport(() => this.report());
  private uploads = 0;
  private wasEntered = false;

  constructor(
    private readonly props: RichTextEditorProps,
    private readonly listeners: EditorListeners,
  ) {
    super();
    this.untilEnd(
      appEvents.on("storage:last-chance", () => this.reports.flush()),
      appEvents.on("changes:wanted", () => this.reports.flush()),
      appEvents.on("language:changed", () => this.text?.translate()),
      () => this.close(),
    );
  }

  override beforeLeave(): void {
    this.reports.flush();
  }

  open(element: HTMLElement): void {
    const { placeholderTextTranslationKey: textKey, placeholderTitleTranslationKey: titleKey } =
      this.props;
    const label = () =>
      t(this.props.labelTranslationKey ?? textKey ?? "rich-text-editor.label.text");
    const options = {
      hasTitle: this.props.showTitleInEditor,
      ownAddress: getWebOrigin(),
      placeholder: textKey && (() => t(textKey)),
      titlePlaceholder: titleKey && (() => t(titleKey)),
      // Whoever begins to write is in the title.
      label: titleKey ? () => `${t(titleKey)}, ${label()}` : label,
    };
    this.text = markRaw(
      new RichText(element, this.prepared(), options, {
        onChange: () => this.changed(),
        onKey: (event) => this.isSubmitted(event),
        onPaste: (event) => this.isPasted(event),
        onPastedHtml: (html) =>
          this.withOwnPictures(this.props.reducedToolbar ? withoutTables(html) : html),
        onDrop: ({ dataTransfer }) => this.isTaken([...(dataTransfer?.files ?? [])]),
        onFocus: () => {
          this.wasEntered = true;
          this.listeners.onFocus();
        },
      }),
    );
  }

  focus(): void {
    if (!this.text) return;
    this.enter();
    // The editor's own command would take the focus once more in the next frame, and the cursor back with it.
    const { editor } = this.text;
    editor.view.focus();
    editor.commands.scrollIntoView();
  }

  insertText(words: string): void {
    if (!this.text) return;
    this.enter();
    this.text.insertText(words);
  }

  /** Takes over the text that was begun without it. Hosts may have asked meanwhile, and got one without that. */
  goOn(early: EarlyWords): void {
    if (!this.text) return;
    const { before, words, start, end, isUntouched } = early;
    const { showTitleInEditor } = this.props;
    const countUntil = (place?: number) => {
      if (before) return Infinity;
      const behind = words.slice(0, place);
      // However many lines lie between a title and its text.
      return (showTitleInEditor ? behind.replace(/\n+/, "\n\n") : behind).length;
    };
    const select = () => this.text!.select(countUntil(start), countUntil(end));
    if (isUntouched) {
      // Empty lines at its start were not shown.
      if (this.text.wordsUntil().startsWith(words)) select();
      return;
    }
    this.text.load(toEdit(withEarlyWords(early, showTitleInEditor), this.props));
    select();
    this.report();
  }

  /** The text as it stands now. Whoever sends, saves or changes the language asks for it. */
  getText(): EditedText {
    const { showTitleInEditor, content = "" } = this.props;
    if (!this.text) return { content, embeddedGalleryIds: [] };
    if (!showTitleInEditor) return edited(this.text.html, this.props);
    const { title, body } = this.text.parts;
    return edited(body, this.props, title);
  }

  /** The host has another text. */
  contentChanged(): void {
    const { content, doOverrideData } = this.props;
    // What the person has deleted comes back when he undoes that.
    const isCleared = !content && hasText(this.text?.html ?? "");
    if (isCleared || doOverrideData) this.reload();
  }

  /** Shows the text of the host in the place of what was written. */
  reload(): void {
    this.reports.forget();
    this.text?.load(this.prepared());
    this.wasEntered = false;
  }

  /** What was written is sent. */
  clear(): void {
    this.reports.forget();
    this.text?.load("");
  }

  async upload(files: readonly File[]): Promise<void> {
    if (files.length === 0 || !this.text) return;
    const notifications = inject(NotificationFactory);
    if (!holdsPictures(this.props)) {
      return notifications.info(t("rich-text-editor.notification.no_images"));
    }
    const pictures = files.filter(isPicture);
    if (pictures.length < files.length) {
      notifications.info(t("rich-text-editor.notification.only_images"));
    }
    await this.untilSent(pictures.map((file) => insertPicture(this.text!, file, this.props)));
  }

  private async untilSent(pictures: Promise<void>[]): Promise<void> {
    if (this.uploads++ === 0) this.listeners.onUploading(true);
    await Promise.all(pictures);
    if (--this.uploads === 0) this.listeners.onUploading(false);
  }

  /** Whoever comes back, or writes already, goes on where he was. */
  private enter(): void {
    if (!this.wasEntered) this.text!.editor.commands.setTextSelection(this.endOfText);
    this.wasEntered = true;
  }

  /** Where somebody goes on writing. */
  private get endOfText(): number {
    const { text } = this;
    return this.props.showTitleInEditor ? text!.titleEnd : text!.editor.state.doc.content.size;
  }

  private prepared(): string {
    return toEdit(this.props.content ?? "", this.props);
  }

  private changed(): void {
    this.listeners.onContentDirty();
    this.reports.note();
  }

  private report(): void {
    this.listeners.onContentChanged(this.getText());
  }

  private isSubmitted(event: KeyboardEvent): boolean {
    if (!isSentBy(event, this.props, this.text!.isInTitle)) return false;
    event.preventDefault();
    this.report();
    this.listeners.onEnterPressed();
    return true;
  }

  private isPasted({ clipboardData }: ClipboardEvent): boolean {
    const plain = clipboardData?.getData("text/plain") ?? "";
    if (!plain) return this.isTaken([...(clipboardData?.files ?? [])]);
    const address = this.props.delegateFileDropAndClipboardInput && imageAddressIn(plain);
    if (address) {
      void this.takeForeignImage(address);
      return true;
    }
    // Also the cell of a spreadsheet, which would become a table below the title.
    const isLineOfTitle = this.text!.isInTitle && !plain.trim().includes("\n");
    if (!this.props.pasteAsPlainText && !isLineOfTitle) return false;
    // Browsers and spreadsheets end the last line, too, of which their markup knows nothing.
    const html = clipboardData!.getData("text/html");
    const words = html && !isCopyOfEditor(html) ? plain.replace(/[\r\n]+$/, "") : plain;
    return this.text!.editor.view.pasteText(words);
  }

  /**
   * Leaves out pictures that the stored text could not hold, so that everybody sees what others will. Those
   * that come as data are sent like chosen ones.
   */
  private withOwnPictures(html: string): string {
    const { htmlWithPlaceholder } = replaceImageWithPlaceholder(html, typesOf(this.props));
    const known = toEdit(htmlWithPlaceholder, this.props);
    const canSend = holdsPictures(this.props) && !this.props.pasteAsPlainText;
    return known.replace(
      /<img\b(?:[^<>"]|"[^"]*")*? src="(data:[^"]*)"[^<>]*>/g,
      (_, data: string) => {
        const file = canSend && fileFromData(data);
        if (!file) return "";
        const preview = URL.createObjectURL(file);
        void this.untilSent([sendPicture(this.text!, file, preview, this.props)]);
        return `<img src="${preview}">`;
      },
    );
  }

  private isTaken(files: File[]): boolean {
    if (files.length === 0) return false;
    if (this.props.delegateFileDropAndClipboardInput) {
      this.listeners.onFileDropAndClipboardInput(files);
    } else void this.upload(files);
    return true;
  }

  private async takeForeignImage(address: string): Promise<void> {
    const image = await loadForeignImage(address);
    if (image) this.listeners.onFileDropAndClipboardInput([image]);
    else this.insertText(address);
  }

  private close(): void {
    this.reports.flush();
    this.text?.destroy();
  }
}
