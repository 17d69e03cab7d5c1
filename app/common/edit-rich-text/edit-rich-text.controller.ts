import type { TextKey } from "@/base/language/texts";
import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { isEqual } from "@/base/utils/is-equal";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

interface Parameters {
  /** One text a language. */
  oldContentLanguages: LanguageContainer;
  lastModifiedDates?: LanguageContainer;
  doneButtonTranslationKey?: TextKey;
}

/** Edits one text in several languages. */
export class EditRichTextController extends DialogController<
  Parameters,
  { contentLanguages: LanguageContainer }
> {
  readonly doneKey = this.parameters.doneButtonTranslationKey ?? "common.button.done";
  texts: LanguageContainer = { ...this.parameters.oldContentLanguages };
  languages = Object.keys(this.texts);
  language: string = this.firstLanguage();

  get lastModified(): string | undefined {
    return this.parameters.lastModifiedDates?.[this.language];
  }

  override hasUnsavedChanges(): boolean {
    return !isEqual(this.texts, this.parameters.oldContentLanguages);
  }

  /** What is written last in a language may come when another one is open already. */
  write(language: string, text: string): void {
    if (language in this.texts) this.texts[language] = text;
  }

  setLanguages(languages: string[]): void {
    for (const added of languages) this.texts[added] ??= "";
    for (const known of Object.keys(this.texts)) {
      if (!languages.includes(known)) delete this.texts[known];
    }
    this.languages = languages;
  }

  done(): void {
    this.closeModal({ contentLanguages: { ...this.texts } });
  }

  /** That of the app, if it has a text: else one would be written that no tab shows. */
  private firstLanguage(): string {
    const ofApp = inject(VlLanguageService).getLanguage();
    return ofApp in this.texts ? ofApp : (this.languages[0] ?? ofApp);
  }
}
