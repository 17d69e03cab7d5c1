import { inSlices } from "@/base/utils/in-slices";
import type { ImportFieldDefinition, UserImport } from "@/common/users/user-import";
import { Live } from "@/live";
import type { ReadSheet } from "@/ui/spreadsheets/read-spreadsheet";
import { ImportColumn } from "./import-column";
import type { ImportField } from "./import-fields";
import type { ImportRequest } from "./user-import-data.service";

/** The rows of a file while it is decided what becomes of its columns. */
export class EditedImport extends Live {
  /** As soon as the back end knows of it. */
  id?: string;

  constructor(
    readonly filename: string,
    readonly fields: readonly ImportField[],
    readonly columns: readonly ImportColumn[],
  ) {
    super();
  }

  /** Columns are assigned by their names, and those of an earlier import as they were then. */
  static fromSheet(
    filename: string,
    { columns, rows }: ReadSheet,
    fields: readonly ImportField[],
    earlier: readonly ImportFieldDefinition[] = [],
  ): EditedImport {
    const open = [...earlier];
    const assigned = columns.map((name, place) => {
      const cells = rows.map((row) => row[place]!);
      const column = new ImportColumn(place, name, cells, fields[0]!);
      const field = fields.findLast((one) => column.isNamedAs(one));
      if (field) column.assign(field);
      // Several may have the same name: the second is as the second was.
      const before = open.findIndex(({ fieldName }) => fieldName === column.fieldName);
      if (before >= 0) assignAsBefore(column, open.splice(before, 1)[0]!, fields);
      return column;
    });
    return new EditedImport(filename, fields, assigned);
  }

  static fromServer(
    { id, filename, definitions, records }: UserImport,
    fields: readonly ImportField[],
  ): EditedImport {
    const cellsOf = new Map(
      definitions.map(({ fieldId }) => [fieldId, new Array<string>(records.length).fill("")]),
    );
    for (const [row, { data }] of records.entries()) {
      for (const { fieldId, value } of data) {
        const cells = cellsOf.get(Number(fieldId));
        if (cells) cells[row] = value;
      }
    }
    const columns = definitions.map((definition) => {
      const { fieldId, fieldName, multiAttributeMappings = [] } = definition;
      const column = new ImportColumn(fieldId, fieldName, cellsOf.get(fieldId)!, fields[0]!);
      const field = fieldOf(definition, fields);
      if (field) column.assign(field, multiAttributeMappings);
      return column;
    });
    const edited = new EditedImport(filename, fields, columns);
    edited.id = id;
    return edited;
  }

  get countRows(): number {
    return this.columns[0]?.cells.length ?? 0;
  }

  /** By which people are found again. */
  get uniqueField(): ImportField | undefined {
    return this.fields.find(({ profileField }) => profileField?.refId);
  }

  get missingFields(): ImportField[] {
    return this.fields.filter((field) => field.isRequired && !this.isAssigned(field));
  }

  get recommendedFields(): ImportField[] {
    return this.fields.filter((field) => field.isRecommended && !this.isAssigned(field));
  }

  /** Two columns of a file may have the same one, and then one overwrites the other. */
  get sharedFields(): ImportField[] {
    const isShared = (field: ImportField) =>
      this.columns.filter((column) => column.isImported && column.field.value === field.value)
        .length > 1;
    return this.fields.filter(isShared);
  }

  /** Whether the back end would refuse it as it is. */
  get hasErrors(): boolean {
    return this.missingFields.length > 0 || this.columns.some(({ error }) => error);
  }

  isAssigned({ value }: ImportField): boolean {
    return this.columns.some(({ field }) => field.value === value);
  }

  /** Whether the same would come of both. */
  isAssignedAs(other: EditedImport): boolean {
    const meaning = ({ columns }: EditedImport) =>
      JSON.stringify(columns.map(({ field, values }) => [field.value, values]));
    return meaning(this) === meaning(other);
  }

  /** The first text in a column of days that is none. */
  get wrongDate(): string | undefined {
    for (const { field, cells } of this.columns) {
      if (field.profileField?.type !== "date") continue;
      const wrong = cells.find((cell) => cell && !isDay(cell));
      if (wrong) return wrong;
    }
    return undefined;
  }

  /** Columns that are not imported are sent, too: they may be when it is continued. */
  async toRequest(): Promise<ImportRequest> {
    const columns = this.columns.map(({ fieldId, cells }) => ({ fieldId: String(fieldId), cells }));
    const records: ImportRequest["records"] = [];
    for await (const row of inSlices(new Array(this.countRows).keys())) {
      const filled = columns.filter(({ cells }) => cells[row]);
      records.push({ data: filled.map(({ fieldId, cells }) => ({ fieldId, value: cells[row]! })) });
    }
    const definitions = this.columns.map(({ definition }) => definition);
    return { filename: this.filename, definitions, records };
  }
}

/** Written as the back end does, and in the calendar. */
function isDay(text: string): boolean {
  if (!/^\d{4}-\d\d-\d\d$/.test(text)) return false;
  const date = new Date(text);
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(text);
}

function fieldOf(
  { type, customFieldId }: ImportFieldDefinition,
  fields: readonly ImportField[],
): ImportField | undefined {
  return fields.find(
    (field) => field.type === type && (type !== "CUSTOM_FIELD" || field.value === customFieldId),
  );
}

/** What each text meant then, it means now. */
function assignAsBefore(
  column: ImportColumn,
  before: ImportFieldDefinition,
  fields: readonly ImportField[],
): void {
  const field = fieldOf(before, fields);
  if (!field) return;
  column.assign(field);
  const automatic = new Map(column.values.map(({ original, id }) => [original, id]));
  for (const { original, id } of before.multiAttributeMappings ?? []) {
    if (id !== undefined) automatic.set(original, id);
  }
  column.assign(
    field,
    [...automatic].map(([original, id]) => ({ original, id })),
  );
}
