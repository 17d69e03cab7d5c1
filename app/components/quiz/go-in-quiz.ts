/*
 * Opens a quiz screen in the area of the current route: from a name that begins with "public.",
 * quiz_result becomes public.main.quiz_result.
 */
import { appRouter } from "@/base/router/app-router";
import { inject } from "@/registry";
import type { AddressValues } from "@/ui/navigation/address";
import { NavigationService } from "@/ui/navigation/navigation.service";

/** A game stays in the area in which it has begun. */
export function goInQuiz(
  screen: "quiz" | "quiz_question" | "quiz_result",
  values?: AddressValues,
  replaces?: boolean,
): void {
  // A route without a name counts as the members' area.
  const isForVisitors = appRouter.currentRoute.value.name?.startsWith("public.");
  const area = isForVisitors ? "public.main" : "home.main.app";
  void inject(NavigationService).navigate(`${area}.${screen}`, values, replaces);
}
