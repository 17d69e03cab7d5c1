import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { FIELD } from "../tenant/profile-fields";
import { World } from "../world";
import { makePdf } from "./pdf";

/**
 * Writes payslips to try a dispatch with, one a person and some for nobody:
 * `npx tsx demo/document-dispatch/write-payslips.ts /tmp/payslips 300`. For more than the demo has people,
 * start it with `--people`.
 */
const [folder = "/tmp/payslips", count = "40"] = process.argv.slice(2);
const { users } = new World({ people: Number(count) });
const month = new Date().toISOString().slice(0, 7);
mkdirSync(folder, { recursive: true });
users.slice(0, Number(count)).forEach((person, index) => {
  const number = person[`custom${FIELD.personnelNumber}`];
  // Every tenth name fits nobody: a number that nobody has, or none at all.
  const wrong =
    index % 20 === 9 ? `payslip_${month}_${90_000 + index}.pdf` : `payslip ${index}.pdf`;
  const name = index % 10 === 9 ? wrong : `payslip_${month}_${number}.pdf`;
  const lines = [`Payslip ${month}`, `${person.firstname} ${person.lastname}`, `Number ${number}`];
  writeFileSync(join(folder, name), makePdf(lines));
});
console.log(`${count} payslips are in ${folder}`);
