/*
 * Listens to the messages of a world and, in groups with one of two named colleagues, sometimes
 * lets one of them react or write back after some seconds. The listener only decides and sets a
 * timer. The answer itself goes through the message store like anybody else's, so it reaches the
 * same listeners.
 */
import { groupsOf } from "../group/groups";
import { Random } from "../random";
import type { World } from "../world";
import { messagesOf } from "./messages";

/** Colleagues who have their phones at hand, and what they say to whatever one writes. */
const COLLEAGUES: Record<string, string[]> = {
  kwame: [
    "On my way.",
    "Let me ask in the yard, I’ll tell you in a minute.",
    "Good point! Can you write that on the board, too?",
    "Yes, that works for us.",
  ],
  agnieszka: [
    "Thank you, I’ll have a look after lunch.",
    "All fine from here. Shall I send you the numbers?",
    "Hm, I would rather wait until Thursday.",
    "Perfect 😊",
  ],
};
const MOST_SECONDS = 12;

/** Lets them answer now and then, so that one person alone sees a living chat. */
export function answerSometimes(world: World): void {
  const random = new Random("answers");
  const messages = messagesOf(world);
  const people = Object.keys(COLLEAGUES).map((name) => world.named(name));
  messages.listen((groupId, { id, userId, systemMessage }) => {
    // Their own answers come back to this listener through write and could set off further answers
    // without end. Reactions come back as system messages.
    if (systemMessage || people.some((person) => person.id === userId)) return;
    const members = groupsOf(world).membersOf(groupId);
    const present = people.filter((person) => members.includes(person.id));
    if (present.length === 0 || !random.chance(0.7)) return;
    const person = random.pick(present);
    // The keys above must equal the part of the username before the @.
    const answers = COLLEAGUES[person.username!.split("@")[0]!]!;
    const answer = () => {
      if (random.chance(0.25)) messages.react(groupId, id, person, "👍");
      else messages.write(groupId, person, { content: `<p>${random.pick(answers)}</p>` });
    };
    setTimeout(answer, random.between(2, MOST_SECONDS) * 1000).unref();
  });
}
