/*
 * Parses the table below into town objects once, when the module loads, and then indexes the same
 * objects by name. Each line is split into a country and two groups by size, and read turns each
 * group into towns. The index has to come after the list, because it looks up the parsed towns: it
 * enters them under their own names first and then under the other names. Those must match a
 * listed name letter for letter, since a miss would be stored as undefined. A repeated key keeps
 * its last entry.
 */
import type { Position } from "../camera";

/**
 * The list and the index hold the same object for a town, so callers can tell by identity that two
 * names mean one town. The country code is what stands before the colon in the table, and it has
 * to be a region code that Intl.DisplayNames understands.
 */
export interface Town extends Position {
  name: string;
  countryCode: string;
  /** From this step on it is drawn. */
  zoom: number;
}

/** The country and its towns, each with its latitude and longitude. Those before the stroke are the largest. */
const TOWNS = `
AR: Buenos Aires -34.6 -58.38
AT: Wien 48.21 16.37 / Graz 47.07 15.44, Innsbruck 47.27 11.39, Linz 48.31 14.29, Salzburg 47.8 13.04
AU: Sydney -33.87 151.21, Melbourne -37.81 144.96, Perth -31.95 115.86 / Brisbane -27.47 153.03
BE: Bruxelles 50.85 4.35 / Antwerpen 51.22 4.4, Gent 51.05 3.72, Liège 50.63 5.57
BG: Sofia 42.7 23.32 / Varna 43.21 27.91
BR: São Paulo -23.55 -46.63, Rio de Janeiro -22.91 -43.17, Brasília -15.79 -47.88
CA: Toronto 43.65 -79.38, Vancouver 49.28 -123.12, Montréal 45.5 -73.57 / Ottawa 45.42 -75.7, Québec 46.81 -71.21, Calgary 51.05 -114.07, Halifax 44.65 -63.58, Hamilton 43.26 -79.87
CH: Zürich 47.38 8.54 / Genève 46.2 6.15, Basel 47.56 7.59, Bern 46.95 7.45, Lausanne 46.52 6.63
CL: Santiago -33.45 -70.67
CN: 上海 31.23 121.47, 北京 39.9 116.41, 香港 22.32 114.17
CO: Bogotá 4.71 -74.07
CZ: Praha 50.08 14.44 / Brno 49.2 16.61, Ostrava 49.82 18.26
DE: Berlin 52.52 13.4, Hamburg 53.55 9.99, München 48.14 11.58 / Köln 50.94 6.96, Frankfurt am Main 50.11 8.68, Stuttgart 48.78 9.18, Düsseldorf 51.23 6.78, Leipzig 51.34 12.37, Dortmund 51.51 7.47, Essen 51.46 7.01, Bremen 53.08 8.8, Dresden 51.05 13.74, Hannover 52.37 9.73, Nürnberg 49.45 11.08, Kiel 54.32 10.14, Rostock 54.09 12.14, Lübeck 53.87 10.69, Cuxhaven 53.87 8.7, Bremerhaven 53.54 8.58, Freiburg 48 7.84, Mannheim 49.49 8.47, Kassel 51.31 9.5, Erfurt 50.98 11.03, Magdeburg 52.12 11.63, Saarbrücken 49.24 6.99, Würzburg 49.79 9.95, Regensburg 49.01 12.1
DK: København 55.68 12.57 / Aarhus 56.16 10.2, Odense 55.4 10.4, Esbjerg 55.48 8.46
EE: Tallinn 59.44 24.75
EG: القاهرة 30.04 31.24
ES: Madrid 40.42 -3.7, Barcelona 41.39 2.17 / Valencia 39.47 -0.38, Sevilla 37.39 -5.98, Bilbao 43.26 -2.93, Málaga 36.72 -4.42, Vigo 42.24 -8.72
FI: Helsinki 60.17 24.94 / Tampere 61.5 23.76, Turku 60.45 22.27, Oulu 65.01 25.47
FR: Paris 48.86 2.35, Marseille 43.3 5.37 / Lyon 45.76 4.84, Toulouse 43.6 1.44, Bordeaux 44.84 -0.58, Nantes 47.22 -1.55, Strasbourg 48.57 7.75, Lille 50.63 3.06, Nice 43.7 7.27, Le Havre 49.49 0.11
GB: London 51.51 -0.13 / Manchester 53.48 -2.24, Birmingham 52.49 -1.89, Glasgow 55.86 -4.25, Edinburgh 55.95 -3.19, Liverpool 53.41 -2.98, Bristol 51.45 -2.59, Hull 53.74 -0.33, Cardiff 51.48 -3.18, Belfast 54.6 -5.93
GR: Αθήνα 37.98 23.73 / Θεσσαλονίκη 40.64 22.94
HR: Zagreb 45.81 15.98 / Rijeka 45.33 14.44, Split 43.51 16.44
HU: Budapest 47.5 19.04
IE: Dublin 53.35 -6.26 / Cork 51.9 -8.47
IN: Mumbai 19.08 72.88, Delhi 28.61 77.21, Bengaluru 12.97 77.59
IS: Reykjavík 64.15 -21.94
IT: Roma 41.9 12.5, Milano 45.46 9.19 / Napoli 40.85 14.27, Torino 45.07 7.69, Genova 44.41 8.93, Bologna 44.49 11.34, Firenze 43.77 11.26, Venezia 45.44 12.32, Palermo 38.12 13.36, Trieste 45.65 13.78
JP: 東京 35.68 139.69, 大阪 34.69 135.5
KE: Nairobi -1.29 36.82
KR: 서울 37.57 126.98
LT: Vilnius 54.69 25.28 / Klaipėda 55.71 21.14
LU: Luxembourg 49.61 6.13
LV: Rīga 56.95 24.11
MA: Casablanca 33.57 -7.59
MX: Ciudad de México 19.43 -99.13
NG: Lagos 6.52 3.38
NL: Amsterdam 52.37 4.9 / Rotterdam 51.92 4.48, Den Haag 52.08 4.31, Utrecht 52.09 5.12, Groningen 53.22 6.57, Eindhoven 51.44 5.48
NO: Oslo 59.91 10.75 / Bergen 60.39 5.32, Stavanger 58.97 5.73, Trondheim 63.43 10.4, Tromsø 69.65 18.96
NZ: Auckland -36.85 174.76
PE: Lima -12.05 -77.04
PL: Warszawa 52.23 21.01, Gdańsk 54.35 18.65 / Kraków 50.06 19.94, Wrocław 51.11 17.04, Poznań 52.41 16.93, Łódź 51.76 19.46, Szczecin 53.43 14.55, Gdynia 54.52 18.53, Sopot 54.44 18.56, Katowice 50.26 19.02
PT: Lisboa 38.72 -9.14 / Porto 41.15 -8.61, Setúbal 38.52 -8.89, Sines 37.96 -8.87, Braga 41.55 -8.42, Faro 37.02 -7.93
RO: București 44.43 26.1 / Constanța 44.17 28.64, Cluj-Napoca 46.77 23.6
RS: Београд 44.79 20.45
SE: Stockholm 59.33 18.07 / Göteborg 57.71 11.97, Malmö 55.6 13, Uppsala 59.86 17.64, Luleå 65.58 22.15
SG: Singapore 1.35 103.82
SI: Ljubljana 46.06 14.51 / Koper 45.55 13.73
SK: Bratislava 48.15 17.11 / Košice 48.72 21.26
TR: İstanbul 41.01 28.98, Ankara 39.93 32.86 / İzmir 38.42 27.14
UA: Київ 50.45 30.52, Одеса 46.48 30.72 / Львів 49.84 24.03
US: New York 40.71 -74.01, Los Angeles 34.05 -118.24, Chicago 41.88 -87.63, Houston 29.76 -95.37, Miami 25.76 -80.19 / San Francisco 37.77 -122.42, Seattle 47.61 -122.33, Boston 42.36 -71.06, Washington 38.91 -77.04, Atlanta 33.75 -84.39, Denver 39.74 -104.99, Buffalo 42.89 -78.88, Detroit 42.33 -83.05
ZA: Cape Town -33.92 18.42, Johannesburg -26.2 28.05
`;

/** What people call them elsewhere. */
const OTHER_NAMES: Record<string, string> = {
  Munich: "München",
  Cologne: "Köln",
  Vienna: "Wien",
  Brussels: "Bruxelles",
  Copenhagen: "København",
  Lisbon: "Lisboa",
  Lissabon: "Lisboa",
  Warsaw: "Warszawa",
  Warschau: "Warszawa",
  Danzig: "Gdańsk",
  Prague: "Praha",
  Prag: "Praha",
  Rome: "Roma",
  Rom: "Roma",
  Milan: "Milano",
  Mailand: "Milano",
  Geneva: "Genève",
  Genf: "Genève",
  Athens: "Αθήνα",
  Athen: "Αθήνα",
  Tokyo: "東京",
};

/**
 * Without trim, the line breaks next to the backticks would give an empty first and last line. The
 * towns stay in the order of the table, and this matters on the map: sorting by zoom is stable, so
 * of two towns with the same zoom whose names would cross, the earlier one is named.
 */
export const towns: Town[] = TOWNS.trim()
  .split("\n")
  .flatMap((line) => {
    // The space belongs to the separator: "AT: Wien 48.21 16.37" gives "AT" and "Wien 48.21
    // 16.37".
    const [countryCode = "", list = ""] = line.split(": ");
    // A line without a stroke, such as that of AR, has only large towns; the others are then an
    // empty text, in which read finds nothing.
    const [large = "", others = ""] = list.split(" / ");
    // At a camera zoom of 5, Wien can be named but Graz cannot, as it waits for 6.
    return [...read(large, countryCode, 4), ...read(others, countryCode, 6)];
  });

/**
 * A town is a name and two numbers with single spaces between them, north before east; south and
 * west are negative. An entry that does not fit this pattern is passed over without an error.
 */
function read(list: string, countryCode: string, zoom: number): Town[] {
  // The name may contain spaces, as in "Rio de Janeiro -22.91 -43.17", and ends where the two
  // numbers begin. From the second town on, the match starts with the space after the comma, which
  // trim removes.
  return [...list.matchAll(/([^,]+?) (-?[\d.]+) (-?[\d.]+)/g)].map(([, name, north, east]) => ({
    name: name!.trim(),
    countryCode,
    latitude: Number(north),
    longitude: Number(east),
    zoom,
  }));
}

/** By all names that people know. */
export const townsByName = new Map<string, Town>([
  ...towns.map((town): [string, Town] => [town.name, town]),
  ...Object.entries(OTHER_NAMES).map(([other, name]): [string, Town] => [
    other,
    towns.find((town) => town.name === name)!,
  ]),
]);
