import type { LanguageContainer } from "@/base/language/vl-language.service";

/** A game about the company, as the settings of the build and the addresses of its screens hold it. */
export interface QuizConfig {
  names: LanguageContainer;
  resultConfig: { positiveFeedback: LanguageContainer; negativeFeedback: LanguageContainer };
  questions: QuizQuestion[];
}

export interface QuizQuestion {
  question: LanguageContainer;
  answers: { answer: LanguageContainer; correctAnswer?: boolean }[];
}

export interface QuizResult {
  quizConfig: QuizConfig;
  numberOfQuestions: number;
  correctAnswers: number;
}
