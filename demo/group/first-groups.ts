/*
 * Turns two text tables into the groups a demo world begins with. `readFirstGroups` cuts each line
 * of `GROUPS` into cells and each line of `CHATS` into nothing but members, and has
 * `restrictionTo` look up the people in the world, which must therefore know its users already.
 * The result has no ids; named groups come first, then the chats.
 */
import type { Group, GroupOptions } from "../../app/common/groups/group";
import { restrictionTo } from "../user/restrictions";
import type { World } from "../world";

/**
 * `options` is added by hand so that it is required here.
 */
export type FirstGroup = Pick<
  Group,
  "name" | "description" | "rapid" | "ownerRestriction" | "authorRestriction" | "readerRestriction"
> & { options: GroupOptions };

/**
 * The groups of Corvane: name, colour, owners, those with more rights, everybody else, and what the group
 * is for. People stand as in their addresses, user groups by their ids.
 */
const GROUPS = `
  Shipping Hamburg               | 4  | kwame, tom     | agnieszka      | anna, omar, andrei, sofia                        | Trucks, pallets and whatever is late today
  Christmas party 2026           | 1  | saskia, anna   | rosa, zoe      | ug1                                              | 11 December, from 6 pm, in hall 3. Ideas for the programme are welcome
  Customer Service               | 5  | beatriz        | anna           | ines, tiago, diego, lena, joao                   | Who calls whom back, and what customers tell us
  Ersthelferinnen und Ersthelfer | 2  | elif           |                | ug4                                              | Dienstpläne, Kurse und was im Verbandskasten fehlt
  Early shift                    | 3  | samir, zofia   | mai            | emeka, jonas, uwe, elena, dmytro, kwame, tom     | From 6 am. Swap your shift here until 4 pm the day before
  Works council, open hour       | 0  | birgit, emeka  | mai            | ug1                                              | Every Thursday at 3 pm in room 2.14, and any time in here
  New test bench                 | 6  | lars, amira    | yuki           | wei, jan, samir, lukasz                          | Wind up to 60 m/s, ready by March
  Moving to the new laptops      | -1 | ada            | malte, harpreet | ug6, grace, anna                                | When yours is due, what to save before, and where to find us
`;

/** Chats belong to all who are in them. */
const CHATS = `
  anna, kwame
  anna, agnieszka, mateusz, sofia
  anna, joao
  anna, lena
  anna, tom
  anna, grace, fatima
  samir, ada
  samir, mateusz, ingrid
  tom, omar
`;

/**
 * Without `trim`, the line breaks beside the backticks would yield an empty first and last row.
 */
const lines = (text: string) => text.trim().split("\n");

export function readFirstGroups(world: World): FirstGroup[] {
  const restriction = (list?: string) => restrictionTo(world, list);
  const groups = lines(GROUPS).map((line) => {
    // The order of the cells is fixed, and a bar within a description would cut it short, as a
    // seventh cell is ignored. "Early shift | 3 | …" gives the name "Early shift" and the colour
    // "3", still a string. An empty cell arrives as "".
    const [name = "", color = "", owners, authors, readers, description = ""] = line
      .split("|")
      .map((cell) => cell.trim());
    // The description is HTML, so what stands in the table counts as markup.
    return {
      name,
      description: `<p>${description}</p>`,
      rapid: false,
      options: { color, groupInvitationByAnyUser: true, eventCreationByAnyUser: true },
      ownerRestriction: restriction(owners),
      authorRestriction: restriction(authors),
      readerRestriction: restriction(readers),
    };
  });
  // "anna, kwame" makes both of them owners, while the other two restrictions are made without a
  // list. `rapid` is what marks a chat, as its name stays empty.
  const chats = lines(CHATS).map((members) => ({
    name: "",
    description: "",
    rapid: true,
    options: { color: "-1" },
    ownerRestriction: restriction(members),
    authorRestriction: restriction(),
    readerRestriction: restriction(),
  }));
  return [...groups, ...chats];
}
