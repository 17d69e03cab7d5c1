const GERMAN = /[äöüß]|\b(der|die|das|und|ist|nicht)\b/i;

/** In which language somebody has written, as the back end finds out by itself. */
export function languageScoreOf(text = ""): { isoCode639_1: string } {
  return { isoCode639_1: GERMAN.test(text) ? "de" : "en" };
}
