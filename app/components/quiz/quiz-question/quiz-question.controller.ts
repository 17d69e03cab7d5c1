/*
 * Runs a quiz from the first question to the result and counts the right answers. A press in
 * choose starts two timers: mark shows and counts the answer, then goOn takes the mark away and
 * moves on, or opens the result after the last question. isAnswered bars further presses from the
 * first one until goOn, and entering sets the game back to its start.
 */
import { BASE_CONFIG } from "@/config";
import { Controller } from "@/controller";
import { goInQuiz } from "../go-in-quiz";
import type { QuizQuestion, QuizResult } from "../quiz-config";

/** From the press on an answer. */
const MARK_DELAY = 500;
/**
 * The mark is thus seen for 1500 - 500 = 1000 milliseconds.
 */
const NEXT_DELAY = 1500;

/** Asks one question after the other. An answer is marked, then the next question comes. */
export class QuizQuestionController extends Controller {
  private readonly questions: QuizQuestion[] = BASE_CONFIG.switches.quiz?.questions ?? [];
  private index = 0;
  private correctAnswers = 0;
  private isAnswered = false;
  private timers: ReturnType<typeof setTimeout>[] = [];
  /** The chosen answer, while it is marked. */
  answerNumber?: number;

  override beforeEnter(): void {
    this.index = 0;
    this.correctAnswers = 0;
    // Without questions there is nothing to ask, so the quiz screen takes the place of this one.
    if (!this.question) goInQuiz("quiz", undefined, true);
  }

  /** Nobody who has left is called back. */
  override beforeLeave(): void {
    for (const timer of this.timers.splice(0)) clearTimeout(timer);
    this.answerNumber = undefined;
    this.isAnswered = false;
  }

  get question(): QuizQuestion | undefined {
    return this.questions[this.index];
  }

  get questionNumber(): number {
    return this.index + 1;
  }

  get numberOfQuestions(): number {
    return this.questions.length;
  }

  get correctAnswerNumber(): number {
    // The last one if several are right, and -1 if none is; mark looks at the chosen answer
    // itself.
    return this.question?.answers.findLastIndex(({ correctAnswer }) => correctAnswer) ?? -1;
  }

  choose(answer: number): void {
    if (this.isAnswered) return;
    // Set at the press and not at the mark, or a second press within the first 500 milliseconds
    // would start two more timers.
    this.isAnswered = true;
    this.timers = [
      setTimeout(() => this.mark(answer), MARK_DELAY),
      setTimeout(() => this.goOn(), NEXT_DELAY),
    ];
  }

  private mark(answer: number): void {
    this.answerNumber = answer;
    if (this.question?.answers[answer]?.correctAnswer === true) this.correctAnswers++;
  }

  private goOn(): void {
    this.answerNumber = undefined;
    this.isAnswered = false;
    if (this.questionNumber < this.numberOfQuestions) {
      this.index++;
      return;
    }
    const quizResult: QuizResult = { correctAnswers: this.correctAnswers };
    goInQuiz("quiz_result", { quizResult }, true);
  }
}
