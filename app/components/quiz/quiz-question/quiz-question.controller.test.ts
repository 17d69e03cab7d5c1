/*
 * Plays the quiz of the build's settings on fake timers, with a fake navigation that records where
 * the game goes. One game is played to its result, the other is left while its last answer is
 * still marked.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { BASE_CONFIG } from "@/config";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { QuizQuestionController } from "./quiz-question.controller";

const navigate = vi.fn(async (_state: string, _values?: object) => {});
const { quiz } = BASE_CONFIG.switches;

beforeEach(() => {
  vi.useFakeTimers();
  navigate.mockClear();
  provide(NavigationService, { navigate });
});
afterEach(() => vi.useRealTimers());

function begin(): QuizQuestionController {
  const game = new QuizQuestionController();
  // Called by hand, as no router enters the screen here.
  game.beforeEnter();
  return game;
}

test("a game of three counts what was right, and a second press on an answer changes nothing", () => {
  const game = begin();
  for (const isRight of [true, false, true]) {
    const right = game.correctAnswerNumber;
    // Any other answer of the four: after 3 comes 0.
    const wrong = (right + 1) % 4;
    const number = game.questionNumber;
    game.choose(isRight ? right : wrong);
    // Stops one millisecond before the mark at 500; the later 999 and 1 do the same for the next
    // question at 1500.
    vi.advanceTimersByTime(499);
    expect(game.answerNumber).toBeUndefined();
    vi.advanceTimersByTime(1);
    // Comes while the first answer is marked, so it must change neither the mark nor the count.
    game.choose(isRight ? wrong : right);
    expect(game.answerNumber).toBe(isRight ? right : wrong);
    vi.advanceTimersByTime(999);
    expect(game.questionNumber).toBe(number);
    vi.advanceTimersByTime(1);
  }
  vi.runAllTimers();
  expect(navigate).toHaveBeenCalledTimes(1);
  const [state, values] = navigate.mock.calls[0]!;
  expect(state).toMatch(/\.quiz_result$/);
  expect(values).toEqual({
    quizResult: { correctAnswers: 2 },
  });
});

test("whoever leaves after the last answer is not called back", () => {
  const game = begin();
  for (let number = 1; number <= quiz.questions.length; number++) {
    // Waits before the press and not after it, so the timers of the last answer are still pending
    // when the loop ends.
    vi.advanceTimersByTime(1500);
    game.choose(0);
  }
  // The mark at 500 is over and the step at 1500 is still to come: leaving must stop that one.
  vi.advanceTimersByTime(1000);
  game.beforeLeave();
  vi.runAllTimers();
  expect(navigate).not.toHaveBeenCalled();
});
