import type { Message } from "../../app/common/messages/message";
import type { Groups } from "../group/groups";
import type { World } from "../world";

/** What was written last, by the name of the group or the people in the chat, with its author. */
const MESSAGES = `
  Shipping Hamburg               | tom       | The truck from Gdańsk is two hours late. Gate 4 stays free until noon.
  Christmas party 2026           | saskia    | Who can still help to clear up on Saturday morning?
  Customer Service               | ines      | Mr Albrecht has his spare part, he says thank you to all of you.
  Ersthelferinnen und Ersthelfer | elif      | Der Kurs im Januar hat noch drei freie Plätze.
  Early shift                    | zofia     | I swap Thursday for Friday, if somebody wants to sleep in.
  New test bench                 | lars      | The motor is here. We start on Monday with 20 m/s.
  Moving to the new laptops      | malte     | Please save your bookmarks before you come to us.
  anna, kwame                    | kwame     | Thanks, I'll call you after the shift.
  anna, joao                     | anna      | The customer has signed!
  anna, tom                      | tom       | See you at the gate at 8
  samir, ada                     | ada       | Your new colleague can sign in now.
`;

const MINUTE = 60_000;

/** The last message of every group, by the group's id. */
export function firstMessages(world: World, groups: Groups): Record<string, Message> {
  const founders = world.users.filter(({ tenantKey }) => tenantKey === "corvane");
  const idOf = (name: string) =>
    founders.find(({ username }) => username.startsWith(`${name}@`))?.id ?? name;
  const lines = MESSAGES.trim().split("\n");
  return Object.fromEntries(
    lines.map((line, index) => {
      const [place = "", author = "", text = ""] = line.split("|").map((cell) => cell.trim());
      const message: Message = {
        id: `m${index + 1}`,
        userId: idOf(author),
        creationDate: Date.now() - (index + 1) * (index + 1) * 25 * MINUTE,
        messageType: "TEXT",
        systemMessage: false,
        content: `<p>${text}</p>`,
      };
      return [groups.idOf(place, place.split(", ").map(idOf)), message];
    }),
  );
}
