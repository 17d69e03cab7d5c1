import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { parseArgs } from "node:util";
import writeExcelFile from "write-excel-file/universal";
import { FIELD } from "../tenant/profile-fields";
import { World } from "../world";
import { makeColleagues } from "./colleagues";
import { corvanePeople } from "./first-people";
import type { DemoUser } from "./users";

/**
 * Writes files to try the import of users with into a folder:
 *
 *     npx tsx demo/user/write-import-files.ts /tmp/import-files --people 4900
 *
 * The first one is the yearly list of the personnel office for a demo with as many people more: some are new,
 * some have left, and some have moved to other departments. The second time, it changes nothing.
 */
const { values: options, positionals } = parseArgs({
  allowPositionals: true,
  options: { people: { type: "string", default: "4900" } },
});
const folder = positionals[0] ?? "/tmp/import-files";
const NEW = 40;
const LEFT = 12;
const MOVED = 300;

const world = new World({ people: Number(options.people) });
const fields = world.company("corvane")!.properties.tenantConfigProfileFieldResponseList!;
const people = world.usersOf("corvane");

/** The German names of the chosen values. */
function namesOf(user: DemoUser, fieldId: string): string[] {
  const chosen = user[`custom${fieldId}`]?.split(",") ?? [];
  const values = fields.find(({ customFieldId }) => customFieldId === fieldId)!;
  return values
    .multiSelectAttributes!.filter((one) => chosen.includes(one.multiSelectAttributeId!))
    .map(({ names }) => names.de!);
}

const HEAD = ["Personalnummer", "Vorname", "Nachname", "E-Mail", "Abteilung", "Standort", "Aktion"];
const rowOf = (user: DemoUser, action = "", department = namesOf(user, FIELD.department)[0]) => [
  user[`custom${FIELD.personnelNumber}`]!,
  user.firstname!,
  user.lastname!,
  user.email!,
  department!,
  namesOf(user, FIELD.site)[0]!,
  action,
];

const staying = people.slice(corvanePeople.length);
const yearly = [
  ...people.slice(0, corvanePeople.length).map((user) => rowOf(user)),
  ...staying.map((user, index) => {
    if (index < LEFT) return rowOf(user, "DELETE");
    const isMoved = index < LEFT + MOVED;
    const isInSales = namesOf(user, FIELD.department)[0] === "Vertrieb";
    return isMoved ? rowOf(user, "", isInSales ? "Produktion" : "Vertrieb") : rowOf(user);
  }),
  ...makeColleagues(NEW, corvanePeople).map(({ firstname, lastname }, index) => [
    String(90_001 + index),
    firstname,
    lastname,
    `new${index + 1}@corvane.example`,
    "Logistik",
    "Hamburg",
    "",
  ]),
];

const csv = (rows: string[][]) => rows.map((row) => row.join(";")).join("\r\n");

mkdirSync(folder, { recursive: true });
const write = (name: string, content: string | Uint8Array) =>
  writeFileSync(join(folder, name), content);

const workbook = await writeExcelFile([
  { sheet: "Personal", data: [HEAD, ...yearly].map((row) => row.map((value) => ({ value }))) },
]).toBlob();
write("personnel-2026.xlsx", new Uint8Array(await workbook.arrayBuffer()));
write(
  "neue-im-januar.csv",
  // As older programs write text: one byte a letter.
  Buffer.from(
    csv([
      HEAD,
      ["90101", "Jörg", "Süß", "joerg@corvane.example", "Produktion", "Hamburg", "CREATE"],
    ]),
    "latin1",
  ),
);
// The box of a protected workbook, with nothing in it.
write(
  "with-a-password.xlsx",
  Buffer.concat([
    Buffer.from("d0cf11e0a1b11ae1", "hex"),
    Buffer.alloc(1016),
    Buffer.from("EncryptedPackage", "utf16le"),
    Buffer.alloc(480),
  ]),
);
write(
  "strange-headers.csv",
  csv([
    ["", "PERS_NR_ALT", "Rufname", "Zuname", "Email (private)", " E-MAIL Address ", "custom12"],
    ["x", "7", "Tom", "Okafor", "tom@home.example", "tom@corvane.example", ""],
    ["", "8", "Ewa", "Żak", "", "ewa.zak@corvane.example", "Visiting card"],
  ]),
);
console.log(`Four files in ${folder}: ${yearly.length} people in the first`);
