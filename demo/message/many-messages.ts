/*
 * Makes up a long chat history from a fixed stock of sentences. The generator hands out one
 * message at a time, oldest first, so the caller can append them as they come.
 */
import { Random } from "../random";

const SENTENCES = `
  The second truck is here already, so we begin with hall B.
  Who has the key to the meeting room?
  Thank you, that helps a lot!
  I’ll be ten minutes late, the train stands in the snow.
  Could somebody look at the list once more before noon?
  Done.
  The customer in Bergen says hello. He likes the new housing.
  Two of the pallets are wet. I have taken photos for the insurance.
  Lunch?
  The printer on the second floor is on strike again.
  Good idea. Let’s talk about it on Thursday, when everybody is back.
  We need about forty more boxes, and the tape is running out, too.
  Has anybody seen the blue folder with the delivery notes from last week?
  It’s on my desk, below the plant.
  👍
  The lift is out of order until tomorrow. Heavy things go over the ramp.
  Can we move the call to three o’clock? Lisbon has a holiday.
  Yes.
  I have written down what we said this morning. Please tell me if something is missing: the new
  racks come in January, the old ones go to Gdańsk, and until then nobody puts anything in front of gate 3.
  Congratulations on the new baby! 🎉
`
  .trim()
  .split(/\n {2}(?=\S)/)
  .map((sentence) => sentence.replace(/\s+/g, " "));

/** What a busy group has written in some years, in the order in which it was written. */
export function* manyMessages(count: number, authors: readonly string[]) {
  const random = new Random("messages");
  // The steps below take about 14.5 minutes on average (0.7 × 2.5 + 0.3 × 42.5), a little less
  // than the 15 reserved for each. For 1000 messages the history starts 20000 minutes ago and ends
  // at about 5500, before the prepared lines that the store adds after it.
  let minutesAgo = count * 15 + 5000;
  let author = random.pick(authors);
  for (let number = 0; number < count; number++) {
    // In the other four of ten rounds the author stays, so people also write several messages in a
    // row.
    if (random.chance(0.6)) author = random.pick(authors);
    yield { minutesAgo, author, text: random.pick(SENTENCES) };
    minutesAgo -= random.chance(0.7) ? random.between(1, 4) : random.between(15, 70);
  }
}
