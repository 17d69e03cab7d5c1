/*
 * Turns two small text tables into the link records that the demo starts with. Each row passes
 * through read, which splits it into cells, completes the address and has picture build an icon
 * from colour and sign; firstLinks then joins both lists and numbers them. What read returns is
 * provisional: id and position get their values only in firstLinks, and rows for visitors have
 * their visibility turned round there.
 */
import type { LinkRecord } from "../../app/common/links/link-record";
import { BACK_END } from "../tenant/companies";
import { everybody } from "../user/restrictions";

/** Colour, sign, name, German name and address; a star stands for those that people have marked. */
const LINKS = `
  #1f6f5c | clock   | Time clock *             | Zeiterfassung             | time.corvane.example
  #43334d | payslip | Payslips *               | Gehaltsabrechnungen       | pay.corvane.example
  #0f4c5c | tide    | Tide times, Hamburg *    | Gezeiten in Hamburg       | tides.example
  #804207 | food    | Canteen, order ahead *   | Kantine, vorbestellen     | canteen.corvane.example
  #31444d | wind    | Wind on the Elbe, live * | Wind auf der Elbe, live   | wind.corvane.example
  #5d230f | car     | Car pool                 | Fahrzeuge                 | cars.corvane.example
  #8a2f3f | heart   | Company health insurance | Betriebskrankenkasse      | health.example
  #2d4a7a | learn   | Courses and licences     | Kurse und Scheine         | learn.corvane.example
  #31444d | group   | Rota and swapping shifts | Dienstplan und Schichttausch | shifts.corvane.example
  #7a5a10 | idea    | Ideas board              | Ideenwand                 | ideas.corvane.example
  #0f4c5c | headset | IT help desk             | IT-Hilfe                  | help.corvane.example
  #5a4a3a | road    | Road closures in the port | Sperrungen im Hafen      | port-traffic.example
  #4d2f5e | sheet   | Safety data sheets       | Sicherheitsdatenblätter   | safety.corvane.example
  #3a4f2a | tools   | Spare parts              | Ersatzteile               | parts.corvane.example
  #8a3a1a | percent | Staff discounts          | Rabatte für uns           | discounts.example
  #2a4f5a | train   | Travel and expenses      | Reisen und Spesen         | travel.corvane.example
`;

/**
 * Path data by the name in the second column of both tables. The shapes lie in a square of 24
 * units, which picture relies on to centre them. A row whose sign has no entry here would still
 * get an icon, but with the word undefined as its path, so a new sign needs its path first.
 */
const SIGNS: Record<string, string> = {
  clock:
    "M12,20A8,8 0 0,0 20,12A8,8 0 0,0 12,4A8,8 0 0,0 4,12A8,8 0 0,0 12,20M12,2A10,10 0 0,1 22,12A10,10 0 0,1 12,22C6.47,22 2,17.5 2,12A10,10 0 0,1 12,2M12.5,7V12.25L17,14.92L16.25,16.15L11,13V7H12.5Z",
  payslip:
    "M5,6H23V18H5V6M14,9A3,3 0 0,1 17,12A3,3 0 0,1 14,15A3,3 0 0,1 11,12A3,3 0 0,1 14,9M9,8A2,2 0 0,1 7,10V14A2,2 0 0,1 9,16H19A2,2 0 0,1 21,14V10A2,2 0 0,1 19,8H9M1,10H3V20H19V22H1V10Z",
  tide: "M20,12H22V14H20C18.62,14 17.26,13.65 16,13C13.5,14.3 10.5,14.3 8,13C6.74,13.65 5.37,14 4,14H2V12H4C5.39,12 6.78,11.53 8,10.67C10.44,12.38 13.56,12.38 16,10.67C17.22,11.53 18.61,12 20,12M20,6H22V8H20C18.62,8 17.26,7.65 16,7C13.5,8.3 10.5,8.3 8,7C6.74,7.65 5.37,8 4,8H2V6H4C5.39,6 6.78,5.53 8,4.67C10.44,6.38 13.56,6.38 16,4.67C17.22,5.53 18.61,6 20,6M20,18H22V20H20C18.62,20 17.26,19.65 16,19C13.5,20.3 10.5,20.3 8,19C6.74,19.65 5.37,20 4,20H2V18H4C5.39,18 6.78,17.53 8,16.67C10.44,18.38 13.56,18.38 16,16.67C17.22,17.53 18.61,18 20,18Z",
  food: "M11,9H9V2H7V9H5V2H3V9C3,11.12 4.66,12.84 6.75,12.97V22H9.25V12.97C11.34,12.84 13,11.12 13,9V2H11V9M16,6V14H18.5V22H21V2C18.24,2 16,4.24 16,6Z",
  wind: "M4,10A1,1 0 0,1 3,9A1,1 0 0,1 4,8H12A2,2 0 0,0 14,6A2,2 0 0,0 12,4C11.45,4 10.95,4.22 10.59,4.59C10.2,5 9.56,5 9.17,4.59C8.78,4.2 8.78,3.56 9.17,3.17C9.9,2.45 10.9,2 12,2A4,4 0 0,1 16,6A4,4 0 0,1 12,10H4M19,12A1,1 0 0,0 20,11A1,1 0 0,0 19,10C18.72,10 18.47,10.11 18.29,10.29C17.9,10.68 17.27,10.68 16.88,10.29C16.5,9.9 16.5,9.27 16.88,8.88C17.42,8.34 18.17,8 19,8A3,3 0 0,1 22,11A3,3 0 0,1 19,14H5A1,1 0 0,1 4,13A1,1 0 0,1 5,12H19M18,18H4A1,1 0 0,1 3,17A1,1 0 0,1 4,16H18A3,3 0 0,1 21,19A3,3 0 0,1 18,22C17.17,22 16.42,21.66 15.88,21.12C15.5,20.73 15.5,20.1 15.88,19.71C16.27,19.32 16.9,19.32 17.29,19.71C17.47,19.89 17.72,20 18,20A1,1 0 0,0 19,19A1,1 0 0,0 18,18Z",
  car: "M18.9 6C18.7 5.4 18.1 5 17.5 5H6.5C5.8 5 5.3 5.4 5.1 6L3 12V20C3 20.5 3.5 21 4 21H5C5.6 21 6 20.5 6 20V19H18V20C18 20.5 18.5 21 19 21H20C20.5 21 21 20.5 21 20V12L18.9 6M6.8 7H17.1L18.2 10H5.8L6.8 7M19 17H5V12H19V17M7.5 13C8.3 13 9 13.7 9 14.5S8.3 16 7.5 16 6 15.3 6 14.5 6.7 13 7.5 13M16.5 13C17.3 13 18 13.7 18 14.5S17.3 16 16.5 16C15.7 16 15 15.3 15 14.5S15.7 13 16.5 13Z",
  heart:
    "M12.1,18.55L12,18.65L11.89,18.55C7.14,14.24 4,11.39 4,8.5C4,6.5 5.5,5 7.5,5C9.04,5 10.54,6 11.07,7.36H12.93C13.46,6 14.96,5 16.5,5C18.5,5 20,6.5 20,8.5C20,11.39 16.86,14.24 12.1,18.55M16.5,3C14.76,3 13.09,3.81 12,5.08C10.91,3.81 9.24,3 7.5,3C4.42,3 2,5.41 2,8.5C2,12.27 5.4,15.36 10.55,20.03L12,21.35L13.45,20.03C18.6,15.36 22,12.27 22,8.5C22,5.41 19.58,3 16.5,3Z",
  learn:
    "M12 3L1 9L5 11.18V17.18L12 21L19 17.18V11.18L21 10.09V17H23V9L12 3M18.82 9L12 12.72L5.18 9L12 5.28L18.82 9M17 16L12 18.72L7 16V12.27L12 15L17 12.27V16Z",
  group:
    "M16 17V19H2V17S2 13 9 13 16 17 16 17M12.5 7.5A3.5 3.5 0 1 0 9 11A3.5 3.5 0 0 0 12.5 7.5M15.94 13A5.32 5.32 0 0 1 18 17V19H22V17S22 13.37 15.94 13M15 4A3.39 3.39 0 0 0 13.07 4.59A5 5 0 0 1 13.07 10.41A3.39 3.39 0 0 0 15 11A3.5 3.5 0 0 0 15 4Z",
  idea: "M12,2A7,7 0 0,1 19,9C19,11.38 17.81,13.47 16,14.74V17A1,1 0 0,1 15,18H9A1,1 0 0,1 8,17V14.74C6.19,13.47 5,11.38 5,9A7,7 0 0,1 12,2M9,21V20H15V21A1,1 0 0,1 14,22H10A1,1 0 0,1 9,21M12,4A5,5 0 0,0 7,9C7,11.05 8.23,12.81 10,13.58V16H14V13.58C15.77,12.81 17,11.05 17,9A5,5 0 0,0 12,4Z",
  headset:
    "M12,1C7,1 3,5 3,10V17A3,3 0 0,0 6,20H9V12H5V10A7,7 0 0,1 12,3A7,7 0 0,1 19,10V12H15V20H19V21H12V23H18A3,3 0 0,0 21,20V10C21,5 16.97,1 12,1Z",
  road: "M18.1,4.8C18,4.3 17.6,4 17.1,4H13L13.2,7H10.8L11,4H6.8C6.3,4 5.9,4.4 5.8,4.8L3.1,18.8C3,19.4 3.5,20 4.1,20H10L10.3,15H13.7L14,20H19.8C20.4,20 20.9,19.4 20.8,18.8L18.1,4.8M10.4,13L10.6,9H13.2L13.4,13H10.4Z",
  sheet:
    "M5,19A1,1 0 0,0 6,20H18A1,1 0 0,0 19,19C19,18.79 18.93,18.59 18.82,18.43L13,8.35V4H11V8.35L5.18,18.43C5.07,18.59 5,18.79 5,19M6,22A3,3 0 0,1 3,19C3,18.4 3.18,17.84 3.5,17.37L9,7.81V6A1,1 0 0,1 8,5V4A2,2 0 0,1 10,2H14A2,2 0 0,1 16,4V5A1,1 0 0,1 15,6V7.81L20.5,17.37C20.82,17.84 21,18.4 21,19A3,3 0 0,1 18,22H6M13,16L14.34,14.66L16.27,18H7.73L10.39,13.39L13,16M12.5,12A0.5,0.5 0 0,1 13,12.5A0.5,0.5 0 0,1 12.5,13A0.5,0.5 0 0,1 12,12.5A0.5,0.5 0 0,1 12.5,12Z",
  tools:
    "M22.61,19L13.53,9.91C14.46,7.57 14,4.81 12.09,2.91C9.79,0.61 6.21,0.4 3.66,2.26L7.5,6.11L6.08,7.5L2.25,3.69C0.39,6.23 0.6,9.82 2.9,12.11C4.76,13.97 7.47,14.46 9.79,13.59L18.9,22.7C19.29,23.09 19.92,23.09 20.31,22.7L22.61,20.4C23,20 23,19.39 22.61,19M19.61,20.59L10.15,11.13C9.54,11.58 8.86,11.85 8.15,11.95C6.79,12.15 5.36,11.74 4.32,10.7C3.37,9.76 2.93,8.5 3,7.26L6.09,10.35L10.33,6.11L7.24,3C8.5,2.95 9.73,3.39 10.68,4.33C11.76,5.41 12.17,6.9 11.92,8.29C11.8,9 11.5,9.66 11.04,10.25L20.5,19.7L19.61,20.59Z",
  percent:
    "M21.41 11.58L12.41 2.58A2 2 0 0 0 11 2H4A2 2 0 0 0 2 4V11A2 2 0 0 0 2.59 12.42L11.59 21.42A2 2 0 0 0 13 22A2 2 0 0 0 14.41 21.41L21.41 14.41A2 2 0 0 0 22 13A2 2 0 0 0 21.41 11.58M13 20L4 11V4H11L20 13M6.5 5A1.5 1.5 0 1 1 5 6.5A1.5 1.5 0 0 1 6.5 5Z",
  train:
    "M12,2C8,2 4,2.5 4,6V15.5A3.5,3.5 0 0,0 7.5,19L6,20.5V21H8.23L10.23,19H14L16,21H18V20.5L16.5,19A3.5,3.5 0 0,0 20,15.5V6C20,2.5 16.42,2 12,2M7.5,17A1.5,1.5 0 0,1 6,15.5A1.5,1.5 0 0,1 7.5,14A1.5,1.5 0 0,1 9,15.5A1.5,1.5 0 0,1 7.5,17M11,10H6V6H11V10M13,10V6H18V10H13M16.5,17A1.5,1.5 0 0,1 15,15.5A1.5,1.5 0 0,1 16.5,14A1.5,1.5 0 0,1 18,15.5A1.5,1.5 0 0,1 16.5,17Z",
};

/** The same for visitors, within the app: pages, a PDF, and what the company writes in a network. */
const PUBLIC_LINKS = `
  #0f4c5c | tide  | Tide times, Hamburg        | Gezeiten in Hamburg       | ${BACK_END}/demo/pages/tides.html
  #31444d | wind  | Wind gauge RS 40 (PDF)     | Windmesser RS 40 (PDF)    | ${BACK_END}/demo/pages/wind-gauge-rs-40.pdf
  #5d230f | group | What we write every day    | Was wir jeden Tag schreiben | https://x.example/corvane
  #2d4a7a | learn | Pictures from the harbour  | Bilder aus dem Hafen      | ${BACK_END}/demo/pages/harbour.html
`;

/**
 * Builds new records on each call. Ids follow the order of the rows: the 16 internal links become
 * link1 to link16, the four for visitors link17 to link20. A row put in further up therefore
 * shifts the ids and positions of all rows after it.
 */
export function firstLinks(): LinkRecord[] {
  // Turns round what read sets for both areas, so these links show to visitors and not among those
  // of members.
  const visible = { activeInInternalArea: false, activeInPublicArea: true, embedded: true };
  // The order of the spreads matters: visible has to come last to win over the values from read.
  const forVisitors = read(PUBLIC_LINKS).map((link) => ({ ...link, ...visible }));
  // Numbering runs over the joined list, not per table, so no id or position occurs twice.
  return [...read(LINKS), ...forVisitors].map((link, index) => ({
    ...link,
    id: `link${index + 1}`,
    position: index + 1,
  }));
}

/**
 * Trimming the whole table first drops the line breaks at its ends, which would otherwise become
 * empty rows and so links without a name. A blank line between two rows would still give such a
 * link.
 */
function read(links: string): LinkRecord[] {
  return links
    .trim()
    .split("\n")
    .map((line) => {
      // Cells are trimmed, so the columns may be padded freely, but no cell can contain a bar
      // itself. The star belongs to the English name: "Payslips *" is stored as "Payslips" and
      // marked as a favourite. It needs the space before it, because only space and star together
      // are taken out, while a star at the end is enough to mark.
      const [color = "", sign = "", name = "", german = "", target = ""] = line
        .split("|")
        .map((cell) => cell.trim());
      // A colon or slash is taken as the sign of a complete address. So a bare host such as
      // tides.example gets https in front, while the rows for visitors stay as they are. A host
      // with a path but no scheme would count as complete too and stay without one.
      const address = /[:/]/.test(target) ? target : `https://${target}`;
      return {
        id: "",
        names: { en: name.replace(" *", ""), de: german },
        urls: { en: address, de: address },
        position: 0,
        favorite: name.endsWith("*"),
        imageBase64: picture(color, SIGNS[sign]!),
        readerRestriction: everybody(),
        activeInInternalArea: true,
        activeInPublicArea: false,
      };
    });
}

function picture(color: string, sign: string): string {
  // The view runs from -16 to 40 both ways, which leaves 16 units of colour on each side of the 24
  // that the sign takes up.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-16 -16 56 56"><path fill="${color}" d="M-16-16h56v56h-56z"/><path fill="#fff" d="${sign}"/></svg>`;
  // Base64 lets the markup travel in the data URL as it is; written plainly, the # of the colour
  // would start a fragment and cut the picture off.
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString("base64")}`;
}
