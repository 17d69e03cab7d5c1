/**
 * What has been written: minutes ago, who, and the text. "> " answers the message with that number, "+ "
 * brings a file, "* " pictures.
 */
const CHATS: Record<string, string> = {
  "Shipping Hamburg": `
    105000 | sofia     | Shelf 14, full for once. | * shelf
    99000  | omar      | This one goes back to Gdańsk. | * dented-box
    91000  | tom       | Worth getting up at five. | * first-light
    66000  | kwame     | The tours of next week, before somebody pours coffee over them. | * plan-of-tours
    62000  | andrei    | Two at once. Don't tell the insurance. | * forklift, crane
    51000  | anna      | He has moved in, it seems. | * cat
    47000  | andrei    | Back from Kolding, at eleven at night. | * lorry-at-night
    20000  | tom       | The mast at the Elbe stands. | * harbour
    4500   | kwame     | Gate 4 has its own from today on. | * salt-and-shovel, yard
    2900 | omar      | The forklift F2 is back from the workshop, with new forks.
    2890 | kwame     | Finally! Hall B, please. <strong>Not</strong> the yard, it has no light yet.
    2885 | omar      | Hall B it is.
    1500 | sofia     | Does anybody have the key of locker 12? The salt is in there.
    1496 | tom       | In the porter's drawer, the one that sticks. Pull twice.
    1490 | sofia     | Twice and a word that I won't write here. Thanks 😄
    260  | kwame     | Good morning! Gate 2 is one sheet of ice. Please use gate 4 until the salt has done its work. | 👍 tom anna omar sofia andrei; 🧊 agnieszka
    190  | tom       | > 16 Gritted at seven. Should be clear by nine.
    130  | anna      | Thank you both! The port authority asks when their 40 wind sensors leave. Can I promise them Friday?
    125  | agnieszka | 36 are calibrated and on their way to you. The last four leave Gdańsk tonight, so: yes. | + Delivery note 20817.pdf
    70   | kwame     | {"type":"EVENT_FINALIZED","value":{"id":"e1","name":"Stocktaking, halls A and B","lastModifiedBy":"kwame","fromVote":false,"openVote":false}}
    16   | omar      | They are here. All 36 on pallet 7, not a scratch. | * pallet, sensor
    11   | tom       | (voice) The ferry is late.m4a
    3    | andrei    | I take them along on Friday’s tour. Loading at 6:30, at the port by eight.
  `,
  "Christmas party 2026": `
    4000 | saskia | Hall 3 is ours from noon. We need twenty more chairs.
    3990 | anna   | The canteen lends us thirty, if they are back on Monday.
    90   | zoe    | I bring the lights from last year. Two of the chains still work.
    21   | rosa   | Who eats no meat? Please answer by Friday.
  `,
  "Customer Service": `
    3000 | ines    | The customer in Aarhus is happy again. It was the cable.
    2900 | beatriz | It is always the cable.
    60   | beatriz | Lisbon takes the phones from noon.
  `,
  "Early shift": `
    1400 | emeka | Who swaps Thursday with me? My daughter sings in the choir.
    1390 | jonas | I do. Sing along for me.
    240  | omar  | Coffee machine works again ☕
  `,
  "Ersthelferinnen und Ersthelfer": `
    1600 | elif | Der Verbandskasten in Halle B ist wieder voll.
    180  | elif | Der neue Dienstplan hängt aus. Bitte einmal ansehen.
  `,
  "anna, kwame": `
    2000 | anna  | Did the haulier call?
    1990 | kwame | Not yet. He has the number of gate 4, too.
    9    | kwame | He just did, while I was out on the yard.
    8    | kwame | Can you call the haulier back before eleven?
  `,
  "agnieszka, anna, mateusz, sofia": `
    100 | agnieszka | Four stations are missing in the list.
    34  | mateusz   | The last four are on the test bench.
  `,
  "anna, joao": `
    150 | joao | Is the offer for Porto out?
    120 | anna | The offer is with them, I’ll ring on Monday.
  `,
  "anna, lena": `
    1500 | lena | Thank you for showing me everything today!
  `,
  "anna, tom": `
    1700 | tom  | Where do the small brackets live?
    1690 | anna | Shelf 14, second from the top.
  `,
  "New test bench": `
    1450 | lars | The motor is here. We start on Monday with 20 m/s.
  `,
  "Moving to the new laptops": `
    2100 | malte | Please save your bookmarks before you come to us.
  `,
  "ada, samir": `
    2600 | ada | Your new colleague can sign in now.
  `,
  "anna, fatima, grace": `
    2900 | grace | Please hand in receipts by the 18th.
  `,
};

/**
 * One line of a chat after reading. People and files are still plain names here; the message store
 * looks them up when it fills a group, since their ids belong to a world.
 */
export interface FirstMessage {
  /**
   * Counted back from the moment the store adds the message, so 260 gives one that is four hours
   * and twenty minutes old at the start.
   */
  minutesAgo: number;
  /**
   * The name by which world.named finds the person.
   */
  author: string;
  /**
   * Mostly plain words, which the store wraps in a paragraph. A text that starts with { becomes
   * the content of a system message, and one that starts with (voice) names a sound file.
   */
  text: string;
  /** The number of the message that it answers, from 1. */
  answers?: number;
  /**
   * Name of a document that the group must already have; if it is not found there, the message
   * comes without a file.
   */
  attachment?: string;
  /** By the names of their files. */
  pictures: string[];
  /** Emoji with those who have reacted. */
  reactions: [emoji: string, names: string[]][];
}

/** By the name of a group, or the names of all who are in a chat, in their order. */
export const firstMessages: Record<string, FirstMessage[]> = Object.fromEntries(
  Object.entries(CHATS).map(([name, lines]) => [
    name,
    lines
      .trim()
      .split("\n")
      .map((line) => readLine(line)),
  ]),
);

/**
 * Cuts a line into cells at each bar with a blank on both sides, so such a bar cannot be part of a
 * text. The first three cells have fixed places, while the extras are told apart by their first
 * sign and may come in any order.
 */
function readLine(line: string): FirstMessage {
  const [minutes = "", author = "", words = "", ...extras] = line
    .split(" | ")
    .map((cell) => cell.trim());
  // “> 16 Gritted at seven.” gives the answers “16” and the text “Gritted at seven.” The first
  // part is optional, so a text without the sign, or with one that no number follows, stays whole.
  const [, answers, text = ""] = /^(?:> (\d+) )?(.*)$/s.exec(words) ?? [];
  // Takes off the mark and its blank: “* forklift, crane” leaves “forklift, crane”, which becomes
  // two pictures below. Only the first extra with a mark counts, so several pictures must share
  // one cell.
  const marked = (mark: string) => extras.find((extra) => extra.startsWith(mark))?.slice(2);
  // The first extra with neither mark holds the reactions; without one, their list is empty.
  const reactions = extras.find((extra) => !/^[+*] /.test(extra)) ?? "";
  return {
    minutesAgo: Number(minutes),
    author,
    text,
    answers: answers ? Number(answers) : undefined,
    attachment: marked("+ "),
    pictures: marked("* ")?.split(", ") ?? [],
    reactions: reactions
      .split(";")
      .filter(Boolean)
      .map((part) => {
        // The trim matters after a semicolon: “ 🧊 agnieszka” would otherwise begin with an empty
        // word, which would be taken for the emoji. “👍 tom anna” gives 👍 and two names.
        const [emoji = "", ...names] = part.trim().split(" ");
        return [emoji, names];
      }),
  };
}
