import type { LanguageContainer } from "@/base/language/vl-language.service";
import { EditedRecord } from "@/base/records/edited-record";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { RecordDialogController } from "@/ui/modal/record-dialog";

interface Parameters {
  /** Tells the text from others, for whoever has to leave it half written. */
  name: string;
  /** One a language. */
  texts: LanguageContainer;
  lastModifiedDates: LanguageContainer;
  /** As others may have changed it meanwhile. Where that or saving fails, the person is told, and it rejects. */
  loadPresent(): Promise<LanguageContainer>;
  save(texts: LanguageContainer): Promise<unknown>;
}

/** Edits one text in several languages. */
export class EditRichTextController extends RecordDialogController<Parameters, "saved"> {
  readonly edited = new EditedRecord({ texts: this.parameters.texts });
  readonly languages = new EditedLanguages(() => [this.edited.draft.texts]);
  readonly kept = keepChanges(this.parameters.name, this.edited);
  /** Hands over what was typed last. The view does it. */
  takeTexts = () => {};

  get lastModified(): string | undefined {
    return this.parameters.lastModifiedDates[this.languages.current];
  }

  override hasUnsavedChanges(): boolean {
    this.takeTexts();
    return super.hasUnsavedChanges();
  }

  /** What is written last in a language may come when that is gone. */
  setText(language: string, text: string): void {
    const { texts } = this.edited.draft;
    if (language in texts) texts[language] = text;
  }

  protected async mayBeSaved(): Promise<boolean> {
    return true;
  }

  protected async write(): Promise<"saved"> {
    const { texts } = await laidOver(this.edited, async () => {
      const present = { texts: await this.parameters.loadPresent() };
      this.takeTexts();
      return present;
    });
    await this.parameters.save(texts);
    return "saved";
  }
}
