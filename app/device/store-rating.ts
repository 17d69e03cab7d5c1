import { onDevice } from "./platform-ready";

/** What the phone says when it asks. Where "%@" stands in a text, it puts the name of the app. */
export interface RatingQuestions {
  appName: string;
  language: string;
  doesLike: { title: string; yes: string; no: string };
  rating: { title: string; message: string; rate: string; later: string; decline: string };
  /** For those who do not like the app. */
  feedback: { title: string; yes: string; no: string };
}

export interface StorePlaces {
  appleId: string;
  androidAddress: string;
}

/** How people rate the app in the store of their phone. In the browser it does nothing. */
export const deviceStoreRating = {
  /** Answers whether the person has something to say that is no praise. */
  async ask(questions: RatingQuestions, store: StorePlaces): Promise<boolean> {
    return (await onDevice(({ storeRating }) => storeRating.ask(questions, store))) ?? false;
  },

  async openStore(store: StorePlaces): Promise<void> {
    await onDevice(({ storeRating }) => storeRating.openStore(store));
  },
};
