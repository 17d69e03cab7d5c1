/*
 * Makes the three maps the demo company starts with: its site in Hamburg from a text table,
 * partners strewn over towns, and people by department. Each builder yields entries whose typeId
 * has to match a type of the same map, and the map helper wraps types and entries in a shared
 * record. Chance comes from Random with fixed seeds, so places stay the same as long as the order
 * of draws, the towns and the users do. The map of people reads profile fields and users from the
 * world, which have to be there before the call.
 */
import type { MapEntry, MapRecord, MapType } from "../../app/common/maps/map-record";
import { towns } from "../../app/common/places/own/towns";
import { type Names, firstSharedRecord, type } from "../first-shared-record";
import { Random } from "../random";
import { FIELD, valueIds } from "../tenant/profile-fields";
import { restrictionTo } from "../user/restrictions";
import type { World } from "../world";

/** The site in Hamburg: type, where (in metres east and north of hall B), title, German title, a few words, German. */
const HAMBURG = `
  gate    | 60 -310  | Gate 1                 | Tor 1                   | For people on foot and by bicycle | Für alle zu Fuß und mit dem Rad
  gate    | -190 -250 | Gate 2                | Tor 2                   | Closed, ice on the ramp           | Gesperrt, Eis auf der Rampe
  gate    | 280 -160 | Gate 4                 | Tor 4                   | Lorries and deliveries, 5:00 AM to 10:00 PM. Until gate 2 is free of ice, everybody comes in here. | Lkw und Lieferungen, 5 bis 22 Uhr. Bis Tor 2 eisfrei ist, kommen alle hier herein.
  aid     | -100 150 | Defibrillator, hall A  | Defibrillator, Halle A  | Beside the entrance               | Neben dem Eingang
  aid     | -40 -100 | First-aid room         | Sanitätsraum            | Office, room 2.04                 | Büro, Raum 2.04
  meeting | -110 -270 | Meeting point 1       | Sammelpunkt 1           | Car park, under the big lamp      | Parkplatz, unter der großen Lampe
  meeting | 75 215   | Meeting point 2        | Sammelpunkt 2           | Quay 4, at the flagpole           | Kai 4, am Fahnenmast
  canteen | 100 -65  | Canteen                | Kantine                 | Soup from 11:30 AM                | Suppe ab 11:30 Uhr
  sensor  | 235 210  | Sensor 12, quay 4      | Sensor 12, Kai 4        | On the mast of the pilots         | Am Mast der Lotsen
  sensor  | 710 195  | Sensor 13, tank farm   | Sensor 13, Tanklager    | 14 metres above the water         | 14 Meter über dem Wasser
  sensor  | -490 65  | Sensor 9, quay 1       | Sensor 9, Kai 1         | Beside the crane                  | Neben dem Kran
`;

const HALL_B = { latitude: 53.5312, longitude: 9.9531 };

/** What Corvane knows in other towns, with how many of each there are. */
const PARTNERS: [type: string, count: number, en: string, de: string][] = [
  ["port", 34, "Harbour office", "Hafenbüro"],
  ["workshop", 38, "Workshop for masts", "Werkstatt für Masten"],
  ["hotel", 28, "Hotel with our rate", "Hotel zu unserem Preis"],
];

export function firstMaps(world: World): MapRecord[] {
  // What a map passes in more comes last, so it replaces the defaults, as the map of people does
  // with userLocationEnabled.
  const map = (id: string, names: Names, more: Partial<MapRecord>): MapRecord => ({
    ...firstSharedRecord(world, id, names),
    userLocationEnabled: false,
    ...more,
  });
  return [
    map(
      "hamburg",
      { en: "Hamburg, halls and gates", de: "Hamburg, Hallen und Tore" },
      {
        types: [
          type("gate", "#2f77a8", "Gate", "Tor"),
          type("aid", "#c23a3a", "First aid", "Erste Hilfe"),
          type("meeting", "#3f7d3a", "Meeting point", "Sammelpunkt"),
          type("sensor", "#6d55a8", "Wind sensor", "Windsensor"),
          type("canteen", "#a35a0a", "Canteen", "Kantine"),
        ],
        entries: readHamburg(),
        authorRestriction: restrictionTo(world, "anna, samir"),
        activeInPublicArea: true,
      },
    ),
    map(
      "partners",
      { en: "Partners in Europe and beyond", de: "Partner in Europa und anderswo" },
      {
        types: [
          type("port", "#1b7286", "Port", "Hafen"),
          type("workshop", "#c85a1e", "Workshop", "Werkstatt"),
          type("hotel", "#7d55a8", "Hotel", "Hotel"),
        ],
        entries: partners(),
      },
    ),
    peopleMap(world, map),
  ];
}

function readHamburg(): MapEntry[] {
  return HAMBURG.trim()
    .split("\n")
    .map((line, index) => {
      const cells = line.split("|").map((cell) => cell.trim());
      const [typeId, place = "", title = "", titel = "", description, text] = cells;
      // The place "60 -310" becomes 60 east and -310 north. Exactly one space may stand between
      // the two: a second would make an empty piece, which Number reads as 0 for north.
      const [east = 0, north = 0] = place.split(" ").map(Number);
      // Metres become degrees: about 111,000 to a degree of latitude, but only some 66,000 to one
      // of longitude this far north. Gate 1, 60 east and 310 south, lands near 53.5284, 9.9540.
      const position = {
        latitude: HALL_B.latitude + north / 111_000,
        longitude: HALL_B.longitude + east / 66_000,
        address: "Am Nordkai 4, 20457 Hamburg",
        phone: typeId === "gate" ? "+49 40 5550 144" : undefined,
      };
      const infos = {
        en: { ...position, title, description },
        de: { ...position, title: titel, description: text },
      };
      return { entryId: `h${index + 1}`, typeId, infos };
    });
}

function partners(): MapEntry[] {
  const random = new Random("partners");
  return PARTNERS.flatMap(([typeId, count, en, de]) =>
    Array.from({ length: count }, (_, index) => {
      const town = towns[random.between(0, towns.length - 1)]!;
      // A town can be drawn more than once, so each entry is moved by up to 0.04 degrees either
      // way, about 4 km in latitude; otherwise pins could hide each other.
      const position = {
        latitude: town.latitude + random.between(-40, 40) / 1000,
        longitude: town.longitude + random.between(-40, 40) / 1000,
        address: town.name,
      };
      const infos = {
        en: { ...position, title: `${en}, ${town.name}` },
        de: { ...position, title: `${de}, ${town.name}` },
      };
      // Counting starts anew per type, and the type in front keeps the ids apart: port1 to port34,
      // then workshop1.
      return { entryId: `${typeId}${index + 1}`, typeId, infos };
    }),
  );
}

/** Where everybody works, by department. The back end makes such entries from the profiles. */
function peopleMap(
  world: World,
  map: (id: string, names: Names, more: Partial<MapRecord>) => MapRecord,
): MapRecord {
  // The company has to be in the world already, or this line throws.
  const fields = world.company("corvane")!.properties.tenantConfigProfileFieldResponseList ?? [];
  const departments = fields.find(({ customFieldId }) => customFieldId === FIELD.department);
  const colors = ["#2f77a8", "#c85a1e", "#3f7d3a", "#6d55a8", "#a07a14", "#c23f6e", "#1b7286"];
  // The d in front of the id has to match the one in the entries below, or people would have no
  // type. Colours start over after the seventh department, as 7 % 7 is 0.
  const types = (departments?.multiSelectAttributes ?? []).map(
    ({ multiSelectAttributeId, names }, index): MapType => ({
      typeId: `d${multiSelectAttributeId}`,
      multiSelectAttributeId,
      names,
      color: colors[index % colors.length],
    }),
  );
  // Looked up once here and then compared with each profile. The list of towns has Lisbon as
  // Lisboa, hence the exchange of names.
  const sites = ["Hamburg", "Gdańsk", "Lisbon", "Toronto"].map((name) => ({
    value: valueIds(fields, FIELD.site, [name]),
    town: towns.find((town) => town.name === (name === "Lisbon" ? "Lisboa" : name))!,
  }));
  const random = new Random("people");
  // Takes the first 60 confirmed users and only then drops those without one of the four sites, so
  // the map can hold fewer than 60 people.
  const entries = world.users
    .filter(({ tenantKey, state }) => tenantKey === "corvane" && state === "CONFIRMED")
    .slice(0, 60)
    .flatMap((user): MapEntry[] => {
      // The check of value keeps a site without an id from matching users who have none either, as
      // undefined equals undefined.
      const site = sites.find(({ value }) => value && value === user[`custom${FIELD.site}`]);
      if (!site) return [];
      // Spreads colleagues around their town, since they would otherwise share one point.
      const info = {
        title: `${user.firstname} ${user.lastname}`,
        address: site.town.name,
        latitude: site.town.latitude + random.between(-60, 60) / 1000,
        longitude: site.town.longitude + random.between(-90, 90) / 1000,
      };
      return [
        {
          entryId: `p${user.id}`,
          typeId: `d${user[`custom${FIELD.department}`]}`,
          automatic: true,
          userId: user.id,
          infos: { en: info, de: info },
        },
      ];
    });
  return map(
    "people",
    { en: "Who works where", de: "Wer arbeitet wo" },
    { types, entries, userLocationEnabled: true, customFieldId: FIELD.department },
  );
}
