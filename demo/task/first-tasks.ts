/*
 * Turns two text tables into the lists and tasks of the demo, once, when the module loads. Rows
 * are split at line breaks and cells at bars; readTasks then walks down the rows and remembers the
 * last heading, since a task row does not name its list. Indentation tells a heading from the
 * other rows, so it is part of the data. Nothing here looks at the clock: days and minutes stay
 * relative numbers, and addFirstTasks turns them into dates.
 */
import type { Recurrence } from "../../app/common/recurrence/series";
import type { Priority } from "../../app/common/tasks/task";

/** The lists that people share: name in English and German, what it is for, and its members. */
const LISTS = `
  Shipping         | Versand          | Whatever has to leave the yard                 | kwame, tom, omar, andrei, sofia, agnieszka, anna, ada
  Customer Service | Kundendienst     | Calls to return and promises to keep           | beatriz, anna, ines, tiago, diego, lena, kwame, ada
  First aiders     | Ersthelfer       | Boxes, courses and the duty plan               | ug4
  New test bench   | Neuer Prüfstand  | Until the first wind blows, in March           | lars, amira, yuki, wei, jan, samir
`;

/**
 * The tasks, below the name of their list or, for somebody's own, of the person: title, when they are due
 * (days from today, and a time), marks, who is to do it, and more about it. Marks are the priority (!1),
 * tags (#Yard), how it repeats (*weekly), how many days ago it was done (done:3), the number of a message in
 * "Shipping Hamburg" from which it was made (message:9), and a form (form). Comments follow: who, minutes
 * ago, and the text.
 */
const TASKS = `
Shipping
  Order salt for gates 2 and 4                       | +2        | #Winter #Yard file   | tom           |
    > kwame 2100: Twenty bags this time. The ten from last week are gone already.
  Stocktaking: print the lists for halls A and B     | +9 14:00  | !2 file              | kwame, omar, tom, andrei |
  Tell the ferry office about the two long masts     | 0 15:30   | !1 #Harbour          | sofia         | They need 6.20 m on the car deck.
  Load the 40 wind sensors for the port              | +2 6:30   | !1 #Harbour message:14 | andrei      |
    > agnieszka 130: The last four leave Gdańsk tonight.
    > kwame 60: Pallet 7. Not pallet 9, that one goes to Porto.
  Take the old pallets to the recycling yard         | +5        | #Returns             | omar          |
  Renew the permit for oversized loads               | +20       | !2                   | andrei        | The present one ends on 31 January.
  Fix the light above gate 3                         | -2        | !2 #Yard message:2   | uwe           |
    > uwe 1500: The lamp is ordered. Until then there is a headlight in the porter's room.
  Forklift F2: book the yearly inspection            | +12       | #Yard                | omar          |
  Check the tyres of both trailers                   | 0         | *weekly #Yard        | andrei        |
  Order 500 small boxes, size 3                      | +1        | #Packing             | tom           |
  Clear shelf 14 for the new brackets                | +3        | #Packing             | tom           |
  Update the phone list at the porter's window       |           |                      |               |
  Ask for a second key for locker 12                 |           | !3 message:4         | sofia         |
  Photograph every pallet before it leaves           |           | #Packing             | ug2           | Two sides and the label. It has saved us three complaints since October.
  Sweep hall B before the Christmas party            | +1 11:00  |                      | omar, tom     |
  Weigh the Bergen order again                       | -1 9:00   | !1                   | tom           | The haulier says 412 kg, our list says 388.
  Send the delivery notes of November to finance     |           | done:1 file          | agnieszka     |
  Grit the yard                                      |           | done:2 #Winter message:6 | tom       |
  New forks for F2                                   |           | done:3               | omar          |
  Return the borrowed pallet truck                   |           | done:6 #Returns      | omar          |
Customer Service
  Spare anemometer for Husum                         | -1        | !2                   | anna, tiago   |
    > beatriz 300: He has called twice. Please ring him before noon.
  Confirm Friday to the port authority               | 0 12:00   | !1 #Harbour file watch | anna        | <p>They ask when their 40 wind sensors leave. Tell Ms Brandt at the harbour office: <strong>Friday, before ten</strong>. Andrei drives and unloads at gate 4.</p>
    > anna 60: Ms Brandt is in a meeting until half past eleven, I’ll try again then.
    > kwame 8: Andrei needs to know the berth before he loads. Can you ask them that, too?
  Replace the cable in Aarhus                        | +4 10:00  | #Field               | tiago         | Take two. It is always the cable.
  Write down how to reset the hail sensor            | +6        | !3 #Handbook         | lena          | One page, with pictures. Anna reads it first.
  Ask Porto whether the offer has arrived            | +1        |                      | anna          |
  Refund for the dented box                          | 0         | !2 #Returns file     | ines          |
  Call back the school that wants to visit           | +7        |                      | lena          | Class 7b, 24 children, and one of them knows everything about lightning.
  Translate the warranty terms into Portuguese       | +15       | #Handbook            | ines          |
  Plan the phones between Christmas and New Year     | -3        | !1                   | beatriz       |
    > beatriz 4000: Lisbon takes the 28th and the 29th. Who takes the 30th?
    > anna 3900: I do.
  Sign up two colleagues for the course on complaints | +25      |                      | beatriz       |
  Visit the lighthouse on Neuwerk                    | +11 8:00  | #Field               | diego, tiago  | The boat leaves Cuxhaven with the tide. No tide, no visit.
  Answer the enquiry from the glider club            |           | form                 | anna          | How many stations fit along a runway of 800 metres?
  Collect the five most asked questions              |           | #Handbook *monthly   | lena          |
  Send the calibration papers to Husum               |           | done:1               | anna          |
  Answer the harbour about the missing screws        |           | done:2 #Harbour      | anna          |
  Replace the headset                                |           | done:4               | lena          |
  Book the room for the handover with Lisbon         |           | done:5               | anna          |
First aiders
  Check the first-aid box, second floor              | 0         | *monthly             | ug4           |
  Check the eyewash in the paint shop                | +3        | *monthly !2          | zofia         |
  Refill plasters in hall B                          | -4        | !3                   | kwame         | The blue ones, which the metal detector finds.
  Replace the battery of the defibrillator           | +8        | !1                   | elif          | It is next to the lift on the ground floor. The new one is in Elif's cupboard.
  Sign up for the refresher in January               | +13       |                      | ug4           |
  Hang up the new duty plan                          | +1        |                      | elif          |
  Count the blankets                                 |           | !3                   | grace         |
  Translate the emergency card into Polish           | +18       |                      | zofia         |
  Drill with the fire wardens                        | +30 14:00 |                      | ug4           |
  Refill the box in hall B                           |           | done:1               | elif          |
New test bench
  Mount the motor                                    | +2 8:00   | !1                   | lars          |
  Measure how loud 20 m/s is                         | +6        |                      | amira         |
  Door switch: it must stop the fan within a second  | +4        | !1 #Safety           | jan           |
  Write the first test run for the hail sensor       | +10       | #Handbook            | wei           |
  Ask customer service what breaks in the wind       | +5        | !3                   | anna          | Three examples are enough, with photos if there are any.
  Order a window that holds 60 m/s                   | -2        | !2                   | lars          |
  Paint a line where nobody may stand                | +21       | #Safety              | uwe           |
  Invite the two from the trade paper                | +60       |                      | saskia        |
  Send samir the costs until today                   |           | !2                   | lars          |
  Clear out the old drying cabinet                   |           | done:2               | jan           |
anna
  Call the haulier about the return pallets          | +1 9:00   | !3 #Returns          |               | Ask for Mr Claasen. Since Monday 14 pallets of ours stand in his yard.
  Gespräch mit der Ausbildungsleitung vorbereiten    |           |                      | lena          | Lena’s half year: what she has learned, where she wants to go next.
  Hand in receipts                                   | +4        |                      |               |
  Bring the thermos jugs back to the canteen         | 0         |                      |               |
  Renew the parking permit                           | +17       |                      |               |
  Present for Omar, ten years with us                | +6        | !2                   |               | Saskia collects. He likes trains, the small ones.
  Welcome pack for Lena                              |           | done:1               |               |
  Water the plants on the second floor               | +2        | *weekly              |               |
ada
  Laptops for the three newcomers in January         | +10       | !1                   |               |
  Renew the certificate of the mail server           | +5 9:00   | !1                   |               |
  Ask Harpreet about the backups in Toronto          | 0 16:00   | !2                   |               |
  Old phones to recycling                            |           | done:3               |               |
tom
  Look for the winter gloves, size 10                | 0         |                      |               |
  Swap the shift on Thursday                         | +1        | !2                   |               |
  Give the torque wrench back to Uwe                 |           | !3                   |               |
samir
  Talk with Mateusz about the shift plan             | +1 13:00  | !1                   |               |
  Read the audit report                              | +3        |                      |               |
  Thank the night shift                              | 0         | !2                   |               | In person, and with something from the bakery.
  Book the room for the budget talk                  | +6        | !3                   |               |
beatriz
  Prepare the talk with Lena                         | +3 10:00  |                      |               |
  Order flowers for the front desk                   | +4        | *weekly              |               |
kwame
  Write the reference for the temp from November     | -2        | !2                   |               |
  Measure the new rack                               | +4        |                      |               |
`;

interface FirstList {
  /**
   * The headings in TASKS repeat en letter by letter, because addFirstTasks finds the list by it;
   * de plays no part in that.
   */
  names: { en: string; de: string };
  description: string;
  /**
   * Entries such as kwame and ug4 stand side by side; the parser does not tell them apart, and
   * restrictionTo gets them as they are.
   */
  members: string[];
}

/**
 * One row of TASKS together with the comments below it. An undefined property means that the row
 * has no such mark, which is not the same as 0: dueIn 0 is today, dueIn undefined is no date at
 * all.
 */
export interface FirstTask {
  /** The name of the list or of the person. */
  list: string;
  title: string;
  /** Days from today. */
  dueIn?: number;
  /** "14:00" */
  dueAt?: string;
  /**
   * One digit after the exclamation mark. The cast in readTask does not check it, so the table
   * must keep to values that Priority allows.
   */
  priority?: Priority;
  /**
   * Without the hash, in the order of the row. A tag ends at the first character that is not an
   * unaccented letter, a digit or an underscore, so #Yard-2 would give Yard.
   */
  tags: string[];
  /**
   * The word after the star, unchecked. It has an effect only together with dueIn, because dates
   * returns early without a day.
   */
  repeats?: Recurrence["repeat"];
  /**
   * Counts from 1: addFirstTasks treats 0 like undefined and leaves the task open.
   */
  doneDaysAgo?: number;
  /** The number of a message, from 1. */
  message?: number;
  isFromForm: boolean;
  hasFile: boolean;
  isWatched: boolean;
  /**
   * An empty cell gives an empty array, and addFirstTasks then sets no assigneeRestriction. The
   * order matters, because a finished task is noted as done by the first one.
   */
  assignees: string[];
  /**
   * May be empty. Text that begins with a paragraph tag is taken as finished HTML; describe wraps
   * the rest.
   */
  text: string;
  comments: { author: string; minutesAgo: number; text: string }[];
}

/**
 * The trim takes off the line breaks next to the backticks, which would otherwise give an empty
 * row at either end. It also removes the indentation of the first row, so TASKS has to begin with
 * a heading: a task up there would be taken for one.
 */
const lines = (text: string) => text.trim().split("\n");
/**
 * The columns may be padded at will. Empty cells stay as empty strings, which keeps the later
 * cells in their places.
 */
const cells = (line: string) => line.split("|").map((cell) => cell.trim());
/**
 * Splitting an empty string gives one empty string, which the filter drops, so an empty or absent
 * cell ends as an empty array. The separator is a comma with a space: "tom, omar" gives two names,
 * "tom,omar" only one.
 */
const listOf = (text = "") => text.split(", ").filter(Boolean);

export const firstLists: FirstList[] = lines(LISTS).map((line) => {
  const [en = "", de = "", description = "", members] = cells(line);
  return { names: { en, de }, description, members: listOf(members) };
});

/**
 * Has to stay below TASKS and the three helpers above: they are constants and cannot be used
 * before their line has run, whereas the two functions below are hoisted.
 */
export const firstTasks: FirstTask[] = readTasks();

/**
 * Sorts the rows into three kinds. One without indentation is a heading and holds for the rows
 * after it, an indented one in the form of a comment goes to the last task read, and the other
 * indented ones are tasks. A comment with a slip in its form would therefore become a task.
 */
function readTasks(): FirstTask[] {
  const tasks: FirstTask[] = [];
  let list = "";
  for (const line of lines(TASKS)) {
    // In "> kwame 2100: Twenty bags", author is kwame, minutesAgo is the string 2100 and text is
    // the rest, in which bars and colons do no harm. For other rows exec returns null, and the
    // empty array leaves all three undefined.
    const [, author, minutesAgo, text] = /^\s+> (\w+) (\d+): (.*)/.exec(line) ?? [];
    // The whole row becomes the name, so nothing else may stand in it. An empty row between two
    // tasks would count as a heading too, with an empty name.
    if (!line.startsWith(" ")) list = line;
    else if (!author) tasks.push(readTask(list, line));
    else tasks.at(-1)!.comments.push({ author, minutesAgo: Number(minutesAgo), text: text! });
  }
  return tasks;
}

/**
 * Reads the cells by their place and the marks by pattern, so marks may come in any order. The
 * cells "0 15:30", "!1 #Harbour" and "sofia" give dueIn 0, dueAt 15:30, priority 1, the tag
 * Harbour and one assignee.
 */
function readTask(list: string, line: string): FirstTask {
  // The defaults cover rows that end early. Cells after the fifth are dropped, so a bar within the
  // text would cut it off.
  const [title = "", due = "", marks = "", assignees, text = ""] = cells(line);
  // An empty cell leaves day empty and time undefined. A time cannot stand alone: 14:00 without a
  // day would land in day.
  const [day, time] = due.split(" ");
  const mark = (pattern: RegExp) => pattern.exec(marks)?.[1];
  // The check comes before Number, because Number of an empty string is 0, which would make an
  // undated task due today. The string 0 is not empty and passes, and +9 becomes 9.
  const numberIn = (found?: string) => (found ? Number(found) : undefined);
  // The words form, file and watch are looked for in the marks cell alone, so they do no harm in a
  // title. A tag such as #file would set the flag as well, because a word may begin right after
  // the hash.
  return {
    list,
    title,
    dueIn: numberIn(day),
    dueAt: time,
    priority: numberIn(mark(/!(\d)/)) as Priority | undefined,
    tags: [...marks.matchAll(/#(\w+)/g)].map(([, tag]) => tag!),
    repeats: mark(/\*(\w+)/) as Recurrence["repeat"] | undefined,
    doneDaysAgo: numberIn(mark(/done:(\d+)/)),
    message: numberIn(mark(/message:(\d+)/)),
    isFromForm: /\bform\b/.test(marks),
    hasFile: /\bfile\b/.test(marks),
    isWatched: /\bwatch\b/.test(marks),
    assignees: listOf(assignees),
    text,
    comments: [],
  };
}
