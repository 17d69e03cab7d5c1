/*
 * Builds thousands of payslips by arithmetic and mounts the app's table with them as the only
 * content of the page. Nothing is random, so each run sorts and filters the same rows.
 */
import { Quasar } from "quasar";
import iconSet from "quasar/icon-set/svg-mdi-v7";
import "quasar/dist/quasar.css";
import { createApp, h } from "vue";
import type { TableColumn } from "../../app/ui/table/table-column";
import VlTable from "../../app/ui/table/vl-table.vue";
import "../../styles/app.css";

const ROWS = 5000;

interface Payslip {
  id: string;
  user: string;
  file: string;
  number: string;
  sent: string;
  state: string;
}

const columns: TableColumn<Payslip>[] = [
  { id: "user", title: "User", kind: "name", filter: "text", value: ({ user }) => user },
  { id: "file", title: "File name", filter: "text", value: ({ file }) => file },
  { id: "number", title: "Personnel number", filter: "text", value: ({ number }) => number },
  { id: "sent", title: "Sent", filter: "list", value: ({ sent }) => sent },
  { id: "state", title: "Status", filter: "list", value: ({ state }) => state },
];

/** Shows who has got which payslip, in a table of its own page. */
export function showTable(): void {
  const rows = Array.from({ length: ROWS }, (_, index): Payslip => {
    // 37 and 5000 have no common factor, so no number comes twice, yet they are out of order:
    // index 1 gives 10037, index 136 gives 10032.
    const number = String(10_000 + ((index * 37) % ROWS));
    // Names differ from row to row, while `sent` repeats after 450 rows (9 days times 50 minutes)
    // and `state` has two values, which suits their filters by list.
    return {
      id: String(index),
      user: `${"ABCDEFGHIJ"[index % 10]} Müller ${(index * 7) % ROWS}`,
      file: `payslip_2026-11_${number}.pdf`,
      number,
      sent: `2026-12-0${1 + (index % 9)} 09:${10 + (index % 50)}`,
      state: index % 6 === 2 ? "New" : "Delivered",
    };
  });
  const place = document.createElement("main");
  // Removes whatever the body held before.
  document.body.replaceChildren(place);
  createApp(() => h(VlTable<Payslip>, { title: "Payslips", rows, columns, withExport: true }))
    .use(Quasar, { iconSet, config: { lang: { noHtmlAttrs: true } } })
    .mount(place);
}
