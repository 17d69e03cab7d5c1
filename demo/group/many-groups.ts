/*
 * Makes as many groups and chats as asked for, all with one person in them. The running number
 * decides the kind, name and colour of each, and Random picks the other people. The person stands
 * first among the owners, whom the constructor of Groups takes as the founder.
 */
import type { Restriction } from "../../app/common/users/restriction";
import { Random } from "../random";
import type { FirstGroup } from "./first-groups";

const lines = (text: string) => text.trim().split(/\s*\n\s*/);

const TOPICS = lines(`
  Tours
  Spare parts
  Cleaning rota
  Visitors
  New colleagues
  Fire safety
  Football on Tuesdays
  Shared cars
  Quality circle
  Lunch
`);
const PLACES = lines(`
  Hamburg
  Gdańsk
  Lisbon
  Bergen
  Aarhus
  Porto
  Hall A
  Hall B
  Night shift
  Office
`);

/** More groups and chats of one person than anybody has, each with other people. */
export function makeGroups(count: number, personId: string, colleagueIds: string[]): FirstGroup[] {
  const random = new Random("groups");
  const of = (userIds: string[]): Restriction => ({ userIds, userGroupIds: [] });
  return Array.from({ length: count }, (_, number) => {
    // The same colleague can be picked twice, or the person too. The Set drops such repeats and
    // keeps the person first, which slice(1) below needs.
    const others = Array.from({ length: random.between(2, 6) }, () => random.pick(colleagueIds));
    const userIds = [...new Set([personId, ...others])];
    const rapid = number % 3 === 0;
    const round = Math.floor(number / (TOPICS.length * PLACES.length));
    // Number 124 gives topic 4, place 2 and round 1: "New colleagues, Lisbon 2". Both lists must
    // keep ten entries to match the tens here.
    const topic = `${TOPICS[number % 10]}, ${PLACES[Math.floor(number / 10) % 10]}`;
    return {
      name: rapid ? "" : topic + (round > 0 ? ` ${round + 1}` : ""),
      description: "",
      rapid,
      options: { color: String(number % 7) },
      ownerRestriction: of(rapid ? userIds : [personId]),
      authorRestriction: of([]),
      readerRestriction: of(rapid ? [] : userIds.slice(1)),
    };
  });
}
