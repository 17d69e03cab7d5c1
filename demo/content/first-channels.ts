/*
 * Turns a table written as text into the channels a world begins with. Each line is one channel:
 * it is cut into cells at the bars, and the cells are turned into names by language, looks,
 * pictures and restrictions. The posts and the channel above are given by name only, so whoever
 * takes the result has to resolve them.
 */
import type { NewChannel } from "../../app/common/channels/channel";
import { restrictionTo } from "../user/restrictions";
import type { World } from "../world";

/**
 * A new channel plus what is needed to furnish it. The additional fields are plain names from the
 * table, not ids or contents.
 */
interface FirstChannel extends NewChannel {
  /** The file with its posts, and those with its pictures. */
  posts: string;
  icon?: string;
  hero?: string;
  parentName?: string;
}

/**
 * The channels of Corvane: names in English and German, the file with the posts, kind and colour,
 * pictures (a small one and a wide one), the channel above, owners, authors and readers, and what it is for.
 * People stand as in their addresses, user groups by their ids.
 */
const CHANNELS = `
  Company news / Aktuelles              | company-news         | news 0       | , house      |              | saskia, ada    | anna, yuki, elif, joao, ingrid, kwame, mikko, grace, leila, lars, thandiwe | ug1 | What all of us should know, from Hamburg, Gdańsk, Lisbon and Toronto. Two posts a day at most, and never one that could have been a chat. / Was wir alle wissen sollten, aus Hamburg, Danzig, Lissabon und Toronto. Höchstens zwei Beiträge am Tag, und nie einer, der auch ein Chat hätte sein können.
  Hamburg                               | hamburg              | news 1       | ,            | Company news | saskia         | elif, uwe, samir, rosa, kwame, sabine, birgit  | ug1 | Canteen, yard and everything between gate 1 and the river. / Kantine, Hof und alles zwischen Tor 1 und dem Fluss.
  Gdańsk                                | gdansk               | news 2       | , forklift   | Company news | mateusz        | zofia, lukasz, dmytro, marek                   | ug1 | News from hall 1 and from the kitchen. / Neues aus Halle 1 und aus der Küche.
  Lisbon / Lissabon                     | lisbon               | news 3       | ,            | Company news | beatriz        | joao, ines, zoe, nikos                         | ug1 |
  How things work / So läuft das hier   | how-things-work      | static 4     | ,            | Company news | elif           | ada, grace                                     | ug1 | Where to look before you ask. / Hier steht, was man sonst fragen müsste.
  Found and wanted / Biete und suche    | found-and-wanted     | everyone 5   | cat,         |              | saskia         |                                                | ug1 | Everybody may post here. Boxes, bicycles, rooms, and now and then a cat. / Hier darf jede und jeder schreiben: Kartons, Räder, Zimmer und ab und zu eine Katze.
  Engineering notebook / Laborbuch      | engineering-notebook | news 6       | bench, tunnel |             | amira, samir   | aino, lars, wei, jan, priya, yuki              | ug1 | What we have tried, what has worked, and what broke at 58 metres a second. / Was wir versucht haben, was ging und was bei 58 Metern in der Sekunde zerbrach.
  Leadership team / Führungskreis       | leadership-team      | news -1      | ,            |              | ingrid         | fatima, joao                                   | ug6 | For the first Monday of the month. / Für den ersten Montag im Monat.
  Jobs / Offene Stellen                 | jobs                 | news 2       | ,            |              | saskia         | mateusz, beatriz, lars                         | ug1 | What we tell people who would like to join us. / Was wir Leuten sagen, die zu uns kommen möchten.
`;

/**
 * Needs the world because the cells for owners, authors and readers name people and groups, which
 * are turned into restrictions of that world.
 */
export function readFirstChannels(world: World): FirstChannel[] {
  const restriction = (list?: string) => restrictionTo(world, list);
  // The table begins and ends with a line break; without the trim these would become two channels
  // with empty names.
  const lines = CHANNELS.trim().split("\n");
  return lines.map((line) => {
    // The order of the cells is fixed: names, posts, looks, pictures and parent, then the four in
    // rest. A bar inside a description would end it early. An empty parent cell arrives as an
    // empty text, not as undefined.
    const [names = "", posts = "", looks = "", pictures = "", parentName, ...rest] = line
      .split("|")
      .map((cell) => cell.trim());
    const [owners, authors, readers, description = ""] = rest;
    // "news 0" gives the kind "news" and the color "0", which stays a text. The kinds "everyone"
    // and "static" each switch on a setting below; "news" leaves both off.
    const [kind, color] = looks.split(" ");
    // The comma tells the small picture from the wide one: "cat," gives an icon and no hero, ",
    // house" a hero and no icon, and "," neither.
    const [icon, hero] = pictures.split(",").map((name) => name.trim() || undefined);
    // Serves twice: as it is for the short descriptions, and wrapped in a paragraph for the long
    // ones. An empty cell leaves both without any language.
    const descriptions = inLanguages(description);
    return {
      names: inLanguages(names),
      shortDescriptions: descriptions,
      descriptions: Object.fromEntries(
        Object.entries(descriptions).map(([language, text]) => [language, `<p>${text}</p>`]),
      ),
      posts,
      icon,
      hero,
      parentName,
      position: 0,
      articleCreateForEveryoneEnabled: kind === "everyone",
      staticContentEnabled: kind === "static",
      ownerRestriction: restriction(owners),
      authorRestriction: restriction(authors),
      readerRestriction: restriction(readers),
      articleNotificationTypes: ["PUSH"],
      articleCommentAllowed: true,
      articleReactionAllowed: true,
      articleShowAuthorEnabled: true,
      options: { color, dashboardDisabled: posts === "leadership-team" },
    };
  });
}

/**
 * Splits at a slash with a space on each side, so a slash within a word does no harm. "Lisbon /
 * Lissabon" gives one name for each language, "Hamburg" alone stands for both, and an empty text
 * gives an empty record rather than empty names.
 */
function inLanguages(text: string): Record<string, string> {
  const [en = "", de = en] = text.split(" / ");
  return en ? { en, de } : {};
}
