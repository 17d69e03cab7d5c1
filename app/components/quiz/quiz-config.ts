import type { LanguageContainer } from "@/base/language/vl-language.service";

/** A game about the company, as the settings of the build hold it. */
export interface QuizConfig {
  names: LanguageContainer;
  resultConfig: { positiveFeedback: LanguageContainer; negativeFeedback: LanguageContainer };
  questions: QuizQuestion[];
}

export interface QuizQuestion {
  question: LanguageContainer;
  answers: { answer: LanguageContainer; correctAnswer?: boolean }[];
}

/** What the address of the last screen holds. Anybody can write one: its texts are those of the build. */
export interface QuizResult {
  correctAnswers: number;
}
