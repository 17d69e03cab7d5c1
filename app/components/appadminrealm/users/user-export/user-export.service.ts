/*
 * Turns definitions and records of people into rows of cells and hands these to writeSpreadsheet.
 * The export and the import report share one path: each supplies its closing columns, rowsOf()
 * places them among the data columns, and columnOf() decides the heading and the conversion of
 * each data column. The custom fields of the tenant supply headings and the names of chosen
 * values.
 */
import dayjs from "dayjs";
import { t, type TextKey } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { toCellValue } from "@/common/profile-fields/cell-value";
import type {
  ExportRecord,
  ImportCell,
  ImportFieldType,
  ImportRecord,
  UserExportData,
  UserImport,
} from "@/common/users/user-import";
import { inject } from "@/registry";
import { type Cell, writeSpreadsheet } from "@/ui/spreadsheets/write-spreadsheet";

/**
 * What the two kinds of file have in common. endNames and endCells must have the same length and
 * order, or the closing cells slip under the wrong headings.
 */
interface Written<T extends { data: ImportCell[] }> {
  definitions: UserExportData["definitions"];
  records: T[];
  /** What stands behind the columns of the data: their names, and their cells of a row. */
  endNames: string[];
  endCells: (record: T) => Cell[];
  /** Chosen values are written as in the imported file, and not as they are stored. */
  hasNames?: true;
}

/**
 * Types without an entry, such as CUSTOM_FIELD, ID and NO_MAPPING, get their heading in columnOf()
 * by other means.
 */
const NAMES: Partial<Record<ImportFieldType, TextKey>> = {
  ACTION: "common.label.action",
  LANGUAGE: "common.label.language",
  LOGIN_EMAIL_ADDRESS: "userprofile.label.useremail",
  LOGIN_MOBILE_PHONE_NUMBER: "userprofile.label.userphone",
  FIRSTNAME: "common.label.givenname",
  LASTNAME: "common.label.surname",
  CREATED_DATE: "common.label.created_date",
};

/** Writes people into spreadsheets, which can be imported again, and what came of an import. */
export class UserExportService {
  private readonly languages = inject(VlLanguageService);

  private get fields() {
    return inject(AppSystemService).getUserProfileCustomFields();
  }

  async generateExportFile({ definitions, records }: UserExportData): Promise<void> {
    const rows = this.rowsOf<ExportRecord>({
      definitions,
      records,
      endNames: [
        t("common.label.invitation_code"),
        t("common.label.user_invitation_status"),
        t("common.label.user_app_role"),
      ],
      // Somebody confirmed has no more use for the code, so that cell is left empty.
      endCells: (record) => [
        record.userState === "CONFIRMED" ? "" : record.userInvitationCode,
        statusOf(record),
        roleOf(record),
      ],
    });
    await writeSpreadsheet(`Export ${dayjs().format()}.xlsx`, { name: "User Export", rows });
  }

  /** The report is a file of the same kind as the imported one. */
  async generateReportFile({ filename, definitions, records }: UserImport): Promise<void> {
    const rows = this.rowsOf<ImportRecord>({
      definitions,
      records,
      endNames: ["Invitation Code", "Import State", "Import State Description"],
      endCells: ({ code, state, errors }) => [code, state, this.describe(errors)],
      hasNames: true,
    });
    // The name ends in that of the imported file and so keeps its extension: "staff.csv" becomes
    // "Report - staff.csv".
    await writeSpreadsheet(`Report - ${filename}`, { name: "User Import Report", rows });
  }

  /** The first row names the columns. */
  private rowsOf<T extends { data: ImportCell[] }>(written: Written<T>): Cell[][] {
    const { definitions, records, endNames, endCells, hasNames } = written;
    const columns = definitions
      .map((definition) => this.columnOf(definition, hasNames))
      .toSorted((a, b) => a.place - b.place);
    const imported = columns.filter(({ isImported }) => isImported);
    // The 0 guards against an empty list, for which Math.max would give -Infinity.
    const last = Math.max(0, ...imported.map(({ place }) => place));
    // Columns that were not imported stay if they lie before the last imported one. With imported
    // places 0 to 2, others at 3 and 6, and three closing columns, those take 3 to 5: the column
    // at 3 is dropped, and the one at 6 follows them.
    const before = columns.filter(({ place }) => place <= last);
    // What stands at the end takes the places of columns that were not imported.
    const after = columns.filter(({ place }) => place > last + endNames.length);
    const names = (some: typeof columns) => some.map(({ name }) => name);
    return [
      [...names(before), ...endNames, ...names(after)],
      ...records.map((record) => {
        // Cells carry their fieldId as text and definitions as a number, so it is converted for
        // the lookup to match. A record without a cell for a column yields undefined there, which
        // keeps the later cells in their columns.
        const values = new Map(record.data.map(({ fieldId, value }) => [Number(fieldId), value]));
        const cells = (some: typeof columns) =>
          some.map(({ place, toCell }) => toCell(values.get(place)));
        return [...cells(before), ...endCells(record), ...cells(after)];
      }),
    ];
  }

  private columnOf(
    { fieldId, type, customFieldId }: UserExportData["definitions"][number],
    hasNames?: true,
  ) {
    const field =
      type === "CUSTOM_FIELD"
        ? this.fields.find((one) => one.customFieldId === customFieldId)
        : undefined;
    // Only multi-select values are passed through unchanged in a report; other custom fields are
    // converted by toCellValue in both kinds of file.
    const isName = hasNames && field?.type === "multi-select";
    const key = NAMES[type];
    return {
      place: fieldId,
      isImported: type !== "NO_MAPPING",
      name: type === "ID" ? "ID" : key ? t(key) : (field?.customFieldConfigDisplayName ?? ""),
      // Without a matching custom field the value is written raw, which also covers a field that
      // the tenant no longer has.
      toCell: (value?: string): Cell => (field && !isName ? toCellValue(value, field) : value),
    };
  }

  /**
   * Numbers the errors from 1 and joins them into one cell. Names without usable content give "2)
   * unknown field: Wrong", and an error without fieldNames gives just "3) Refused". A record
   * without errors gets an empty text.
   */
  private describe(errors: ImportRecord["errors"] = []): string {
    const sentences = errors.map(({ fieldNames, value }, index) => {
      const name = this.languages.getLanguageContentViaContainer(fieldNames) ?? "unknown field";
      return `${index + 1}) ${fieldNames ? `${name}: ` : ""}${value}`;
    });
    return sentences.join(" ");
  }
}

/**
 * The order of the checks matters: a disabled account reads as deactivated even if it was
 * confirmed or invited. Whether the invitation was sent counts only in the state INVITED, and
 * other states give "?".
 */
function statusOf({ userEnabled, userState, userInvitationSent }: ExportRecord): string {
  if (!userEnabled) return t("common.label.deactivated");
  if (userState === "CONFIRMED") return t("common.label.registered");
  if (userState !== "INVITED") return "?";
  return userInvitationSent ? t("common.label.invited") : t("common.label.user_created");
}

/**
 * A role other than ADMIN and SUPERIOR is written as a normal user.
 */
function roleOf({ userRole }: ExportRecord): string {
  if (userRole === "ADMIN") return t("common.label.app_admin");
  return userRole === "SUPERIOR" ? t("common.label.app_superior") : t("common.label.normal_user");
}
