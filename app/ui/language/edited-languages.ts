import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { Live } from "@/live";
import { inject } from "@/registry";
import { sayIncomplete } from "./incomplete-language";

/** Whatever there is of each language, such as the pictures in its text. */
type ByLanguage = Partial<Record<string, unknown>>;

/** The languages in which somebody writes the texts of a record. The first text, its name, has to be in each. */
export class EditedLanguages extends Live {
  /** The one that is written in. */
  current: string;

  constructor(private readonly texts: () => [LanguageContainer, ...(ByLanguage | undefined)[]]) {
    super();
    const own = inject(VlLanguageService).getLanguage();
    const [first = own] = this.all;
    this.current = this.all.includes(own) ? own : first;
  }

  get all(): string[] {
    return Object.keys(this.texts()[0]);
  }

  get isNameMissing(): boolean {
    return !this.hasName(this.current);
  }

  add(language: string): void {
    this.texts()[0][language] = "";
  }

  remove(language: string): void {
    for (const text of this.texts()) delete text?.[language];
  }

  /** Says what is missing where that is out of sight. */
  async areComplete(): Promise<boolean> {
    const missing = this.all.find((language) => !this.hasName(language));
    if (missing && missing !== this.current) await sayIncomplete(missing);
    return !missing;
  }

  private hasName(language: string): boolean {
    return Boolean(this.texts()[0][language]?.trim());
  }
}
