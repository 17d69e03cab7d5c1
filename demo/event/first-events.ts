/*
 * Lists the group events that the demo starts with, each with its dates, its places, the people
 * who have answered, and any further settings. The dates come from one helper that counts days
 * from the moment of the call. The list is therefore a function and not a constant: called on a
 * later day, it gives later dates.
 */
import type { GroupEvent, ParticipationState } from "../../app/common/group-events/group-event";
import type { ServerDate } from "../../app/ui/date/server-date";

/**
 * In a poll the numbers in answers are places in dates, counted from 0, so inserting or moving a
 * date changes what people have voted for. In the bowling poll, zofia's [0, 2] stands for the
 * dates 22 and 28 days from today.
 */
type FirstEvent = Pick<GroupEvent, "id" | "name" | "description" | "state"> & {
  /** The name of its group, and who has made it. */
  group: string;
  maker: string;
  dates: { date: ServerDate; end: ServerDate; maxParticipants?: number }[];
  places: string[];
  /** Who has answered what; in a poll, to which of the dates people say yes. */
  answers: Record<string, ParticipationState | number[]>;
  /**
   * Fields of the event that the ones above do not cover, such as price, options or archived; left
   * out where an entry needs none.
   */
  changes?: Partial<GroupEvent>;
};

/** The day, counted from today; the times, or for how many days. */
const on = (day: number, from?: number, to?: number) => {
  const date = new Date();
  // setDate carries over the end of a month, forwards and backwards: on the 30th of a month with
  // 31 days, day 4 gives the 3rd of the next.
  date.setDate(date.getDate() + day);
  const whole = { year: date.getFullYear(), month: date.getMonth(), day: date.getDate() };
  // The fraction of an hour becomes minutes: 18.5 gives 18:30, and 12.25 gives 12:15.
  const at = (hour: number) => ({ ...whole, hour: Math.floor(hour), minute: (hour % 1) * 60 });
  // Compared with undefined, so that 0 still means midnight. Without times, start and end are the
  // same day; without an end, the event lasts an hour, so on(6, 12) runs from 12 to 13.
  return from === undefined
    ? { date: whole, end: whole }
    : { date: at(from), end: at(to ?? from + 1) };
};

export const firstEvents = (): FirstEvent[] => [
  {
    id: "e1",
    group: "Shipping Hamburg",
    maker: "kwame",
    name: "Stocktaking, halls A and B",
    description: "We count in pairs. Whoever finds the missing pallet of 2024 gets a cake.",
    state: "FINALIZED",
    dates: [on(4, 14, 18)],
    places: ["Halls A and B"],
    answers: { tom: "JOIN", omar: "JOIN", sofia: "DECLINE" },
  },
  {
    id: "e2",
    group: "Christmas party 2026",
    maker: "saskia",
    name: "Christmas party in the old net loft",
    description:
      "Soup from half past six, the band from eight, and at nine Rosa lights the lanterns on the quay. Dress for the stairs: there are 64 of them, and no lift.\n\nThe bus leaves from gate 1 at a quarter to six and brings everybody home at 11:30 PM.",
    state: "FINALIZED",
    dates: [on(9, 18.5, 23.5)],
    places: ["The old net loft, quay 4, Hamburg"],
    answers: {
      rosa: "JOIN",
      zoe: "JOIN",
      tom: "JOIN",
      lars: "JOIN",
      yuki: "MAYBE",
      fatima: "DECLINE",
      omar: "JOIN",
      mai: "JOIN",
      grace: "JOIN",
      lena: "JOIN",
    },
    changes: {
      price: { amount: 25, currency: "EUR" },
      options: {
        generateTicket: true,
        payable: true,
        participationStateMaybeAllowed: true,
        hideParticipationStateNotHavingReplied: false,
        yesAsDefaultCreator: true,
        yesAsDefaultAllOthers: false,
        additionalParticipantsDisabled: false,
        maxParticipants: 80,
      },
    },
  },
  {
    id: "e3",
    group: "Early shift",
    maker: "samir",
    name: "Bowling, early shift against late shift",
    description:
      "Six lanes, two teams, and the cup from last year, which the late shift has to bring back polished.",
    state: "VOTE",
    dates: [on(22, 18, 21), on(23, 18, 21), on(28, 19, 22), on(36, 18, 21), on(41)],
    places: ["Bowling on the Reeperbahn", "The alley in Harburg"],
    answers: { zofia: [0, 2], emeka: [0, 1], jonas: [0], kwame: [1, 3], elena: [0, 2, 3] },
  },
  {
    id: "e4",
    group: "Customer Service",
    maker: "beatriz",
    name: "Handover with Lisbon",
    state: "FINALIZED",
    dates: [on(1, 11.5, 12.25)],
    places: [],
    answers: { ines: "JOIN", tiago: "JOIN" },
  },
  {
    id: "e5",
    group: "Customer Service",
    maker: "beatriz",
    name: "What customers told us this year",
    state: "FINALIZED",
    dates: [on(-20, 15, 16)],
    places: ["Room 2.04"],
    answers: { ines: "JOIN", tiago: "JOIN", anna: "JOIN", diego: "DECLINE" },
    changes: { archived: true },
  },
  {
    id: "e6",
    group: "Christmas party 2026",
    maker: "saskia",
    name: "Who brings which cake?",
    state: "VOTE",
    dates: [on(6, 12), on(7, 12)],
    places: [],
    answers: {},
    changes: { published: false },
  },
];
