/*
 * Turns kept forms into a table of column definitions and records, either for one campaign or
 * survey or for the forms of a template. Both ways first build a list of columns, each with a
 * function that reads its cell from a form, and toTable then runs the columns over the forms.
 * Empty cells are left out, so a record is matched to its columns by name and not by place. The
 * titles of chosen answers come along only in the export for a template.
 */
import type {
  FormExportCell,
  FormExportColumn,
  FormExportData,
  FormFieldConfig,
  FormInstance,
  GridCell,
} from "../../app/common/forms/form";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import type { Forms } from "./forms";
import type { KeptForm, KeptSending } from "./kept";

type Cell = Omit<FormExportCell, "column"> | undefined;
interface Column extends FormExportColumn {
  of(kept: KeptForm): Cell;
}

const text = (value?: string): Cell => (value === undefined ? undefined : { value });

/** All answers to a campaign or survey, with the moments at which each recipient has got anywhere. */
export function exportSending(forms: Forms, sending: KeptSending, world: World): FormExportData {
  // If recipients are anonymous, the columns for the person and those for the moments are both
  // left out, and the rows carry just answers.
  const isHidden = sending.sending.anonymous.L1;
  const users = new Map(world.users.map((user) => [user.id, user]));
  // A form of a sending belongs to the first of its assignees.
  const recipient = ({ assigneeIds }: KeptForm) => users.get([...assigneeIds][0]!);
  const people: Column[] = [
    { column: "userId", type: "USERID", of: (kept) => text(recipient(kept)?.id) },
    { column: "login", type: "LOGIN", of: (kept) => text(loginOf(recipient(kept))) },
    { column: "name", type: "USERNAME", of: (kept) => text(nameOf(recipient(kept))) },
  ];
  const states = (["UNREAD", "READ", "INWORK", "CONFIRM", "CANCEL"] as const).map(
    (state): Column => ({
      column: `state${state}`,
      type: `STATE_${state}`,
      of: (kept) => text(sending.states.get(recipient(kept)?.id ?? "")?.times[state]),
    }),
  );
  const answers = sending.sending.items.flatMap((item) => columnsOf(item, false));
  const all = forms.all.filter(({ form }) => form.multipleRefId?.id === sending.sending.refId.id);
  return toTable([...(isHidden ? [] : [...people, ...states]), ...answers], all);
}

/** All forms that were sent with a template. Its questions may have changed since: each answer brings its words. */
export function exportForms(
  forms: KeptForm[],
  items: FormFieldConfig[],
  world: World,
): FormExportData {
  // Finds who took the form out of a state: leaving INIT is sending it, and leaving L1 is the
  // first decision. The entry that opens a form has no from, so a draft has no submitter and those
  // cells stay empty.
  const at = (form: FormInstance, from: string) =>
    form.histories.find((entry) => entry.from === from);
  const person = (who: "SUBMITTER" | "PROCESSOR_1" | "PROCESSOR_2", from: string): Column[] => {
    const user = ({ form }: KeptForm) => world.user(at(form, from)?.userId ?? "");
    return [
      { column: `userId${who}`, type: `USERID_${who}`, of: (kept) => text(user(kept)?.id) },
      { column: `login${who}`, type: `LOGIN_${who}`, of: (kept) => text(loginOf(user(kept))) },
      { column: `name${who}`, type: `USERNAME_${who}`, of: (kept) => text(nameOf(user(kept))) },
      {
        column: `date${who}`,
        type: who === "SUBMITTER" ? "SUBMISSION_DATE_SUBMITTER" : `PROCESS_DATE_${who}`,
        of: ({ form }) => text(at(form, from)?.createdAt),
      },
    ];
  };
  const columns: Column[] = [
    ...person("SUBMITTER", "INIT"),
    ...person("PROCESSOR_1", "L1"),
    ...(forms.some(({ form }) => form.flowType === "LEVEL_TWO") ? person("PROCESSOR_2", "L2") : []),
    { column: "state", type: "STATE", of: ({ form }) => text(form.flowState) },
    ...items.flatMap((item) => columnsOf(item, true)),
  ];
  return toTable(columns, forms);
}

function toTable(columns: Column[], forms: KeptForm[]): FormExportData {
  return {
    definitions: columns.map(({ of: _of, ...definition }) => definition),
    records: forms.map((kept) => ({
      data: columns.flatMap(({ column, of }) => {
        const cell = of(kept);
        return cell ? { column, ...cell } : [];
      }),
    })),
  };
}

/** A grid has a column for each of its rows. */
function columnsOf(item: FormFieldConfig, withWords: boolean): Column[] {
  const { id = "", type, rows = [] } = item;
  // In a campaign or survey, answers count only once the form has reached CONFIRM; a single form
  // shows what it holds in any state.
  const answer = ({ form }: KeptForm) =>
    form.flowState === "CONFIRM" || !form.config.multiple
      ? form.items.find((one) => one.id === id)
      : undefined;
  if (type !== "GRID") {
    const of = (kept: KeptForm) => cellOf(answer(kept), kept.form.id, withWords);
    return [{ column: `item${id}`, type, itemId: id, of }];
  }
  return rows.map((row) => ({
    column: `item${id}row${row.id}`,
    type,
    itemId: id,
    rowId: row.id,
    of: (kept) => {
      // Both the answer and single cells may be missing; a row without a chosen column gives no
      // cell.
      const cells = (answer(kept)?.values ?? []) as (GridCell | null)[];
      const columnId = cells.find((cell) => cell?.rowId === row.id)?.columnId;
      const columnTitle = item.columns?.find((column) => column.id === columnId)?.title;
      return columnId ? { value: columnId, ...(withWords && { columnTitle }) } : undefined;
    },
  }));
}

function cellOf(item: FormFieldConfig | undefined, formId: string, withWords: boolean): Cell {
  if (!item) return undefined;
  const { type, value, values, otherValue, choices = [] } = item;
  const pad = (number: number) => String(number).padStart(2, "0");
  // Leaves out null and undefined, while an empty text still counts as another answer.
  const other = otherValue == null ? undefined : { otherValue };
  const titleOf = (id: unknown) => choices.find((choice) => choice.id === id)?.title;
  if (type === "DATE") {
    // Months are kept from 0: year 2026, month 11 and day 5 give 2026-12-05.
    return item.year ? text(`${item.year}-${pad(item.month! + 1)}-${pad(item.day!)}`) : undefined;
  }
  if (type === "TIME") {
    // Compared with null, because 0 is a valid hour.
    return item.hour == null ? undefined : text(`${pad(item.hour)}:${pad(item.minute!)}`);
  }
  if (type === "UPLOAD_DOCUMENT" || type === "UPLOAD_IMAGE") {
    const ids = (values ?? []) as string[];
    const files = ids.map((galleryId) => ({ formId, galleryId }));
    return ids.length > 0 ? { value: String(ids.length), values: files } : undefined;
  }
  if (type === "CHECKBOXES") {
    // Choices that are not ticked stand as null in values and drop out here. A ticked id that is
    // no longer among the choices gets an empty title.
    const ticked = (values ?? []).filter(Boolean) as string[];
    const titles = Object.fromEntries(ticked.map((id) => [id, titleOf(id) ?? {}]));
    return ticked.length > 0 || other
      ? { values: ticked, ...(withWords && { titles }), ...other }
      : undefined;
  }
  // 0 is an answer and goes on; without a value, only the other answer is left, if there is one.
  if (value == null || value === "") return other;
  // Thousands are grouped in the English way: 1234.5 becomes 1,234.5.
  const words = type === "NUMBER" ? Number(value).toLocaleString("en") : String(value);
  return {
    value: words,
    ...(withWords && choices.length > 0 && { title: titleOf(value) }),
    ...other,
  };
}

/** Whoever has been deleted is not named. */
const isNamed = (user?: DemoUser): user is DemoUser => Boolean(user && user.state !== "DELETED");
/**
 * For a deleted user, login and name are undefined and their cells drop out; the column with the
 * id does not go through this check.
 */
const loginOf = (user?: DemoUser) => (isNamed(user) ? user.username : undefined);
const nameOf = (user?: DemoUser) =>
  isNamed(user) ? `${user.lastname}, ${user.firstname}` : undefined;
