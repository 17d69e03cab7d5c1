/*
 * Keeps the cells of one column, the field it is assigned to and, for a field with a choice, what
 * each distinct text means. `assign` sets the field and rebuilds `values`; errors, warnings,
 * previews and the definition for the back end are worked out from these whenever they are read.
 * The constructor only stores its field, so a field with a choice has no values until `assign` has
 * run.
 */
import { markRaw } from "vue";
import { labelled } from "@/base/language/colon";
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import type { MultiSelectAttribute } from "@/base/tenant/tenant-properties";
import type { ImportFieldDefinition, ValueMapping } from "@/common/users/user-import";
import { Live } from "@/live";
import { inject } from "@/registry";
import type { ImportField } from "./import-fields";

/**
 * Cells are compared in upper case, so "create" is valid, too.
 */
const ACTIONS = ["SKIP", "CREATE", "UPDATE", "DEACTIVATE", "ACTIVATE", "DELETE", "INVITE"];
const EXAMPLES = 5;
/** Of those that are to be assigned, in the warning. */
const NAMED_VALUES = 10;
/** A cell can hold a novel. */
const LONGEST_EXAMPLE = 60;

/** A column of the file, and what it is in the app. */
export class ImportColumn extends Live {
  readonly fieldName: string;
  readonly cells: readonly string[];
  /**
   * Found once in the constructor, as the cells stay the same whatever field is assigned.
   */
  private readonly hasEmptyCells: boolean;
  /**
   * The first text that is no action, as it was written. It is looked for in every column, since
   * any may be assigned to the action later.
   */
  private readonly wrongAction?: string;

  /** Of a field with a choice of values: what each text of the column means. */
  values: ValueMapping[] = [];

  constructor(
    readonly fieldId: number,
    name: string,
    cells: string[],
    public field: ImportField,
  ) {
    super();
    // A column without a name takes the placeholder as its name, and `definition` passes that on
    // as well.
    this.fieldName = name || emptyPlaceholder();
    // Thousands, which nobody changes.
    this.cells = markRaw(cells);
    this.hasEmptyCells = cells.includes("");
    this.wrongAction = cells.find((cell) => cell && !ACTIONS.includes(cell.toUpperCase()));
  }

  /** With what the back end knows of the values, if it has been told. */
  assign(field: ImportField, known?: readonly ValueMapping[]): void {
    // Has to come first: `attributes` and `hasChoice` below read the new field.
    this.field = field;
    const { attributes } = this;
    // What is known replaces the matching by names altogether. A text that is missing there stays
    // open, even if an attribute has that name.
    const ids = known
      ? new Map(known.map(({ original, id }) => [original, id]))
      : new Map(
          attributes.flatMap(({ names, multiSelectAttributeId }) =>
            Object.values(names).map((name) => [name, multiSelectAttributeId]),
          ),
        );
    // An id whose attribute no longer exists counts as open again. The empty id means "do not
    // import" and is always kept.
    const isThere = (id?: string) =>
      id === "" || attributes.some(({ multiSelectAttributeId }) => multiSelectAttributeId === id);
    // "Sales; Hilfe" and "sales;" give "", "Hilfe", "Sales" and "sales". Cells that are empty as a
    // whole are left out first, so "" only comes from a separator with nothing beside it.
    this.values = this.hasChoice
      ? [...new Set(this.cells.filter(Boolean).flatMap(splitValues))].sort().map((original) => {
          const id = ids.get(original);
          return { original, id: isThere(id) ? id : undefined };
        })
      : [];
  }

  /** Whether its name says that it is this field. */
  isNamedAs({ type, names }: ImportField): boolean {
    // Only stops the assignment by name. Assigned by hand, such a column shows its error.
    const isRefused = type === "ACTION" && this.wrongAction !== undefined;
    return !isRefused && names.has(this.fieldName.trim().toLowerCase());
  }

  get isImported(): boolean {
    return this.field.type !== "NO_MAPPING";
  }

  get hasChoice(): boolean {
    return this.field.profileField?.type === "multi-select";
  }

  /** What can be chosen for a text of the column. */
  get valueOptions(): { value: string; text: string }[] {
    const languages = inject(VlLanguageService);
    return [
      { value: "", text: t("users.label.possible-fields.do_not_import") },
      ...this.attributes
        .toSorted((a, b) => a.position - b.position)
        .map(({ multiSelectAttributeId, names }) => ({
          value: multiSelectAttributeId!,
          text: languages.getLanguageContentViaContainer(names) ?? "",
        })),
    ];
  }

  get error(): string | undefined {
    // Only one error is told at a time, empty cells before a wrong action.
    if (this.field.emptyCells === "error" && this.hasEmptyCells) {
      return labelled(
        t("users.label.mapping_errors"),
        t("users.label.mapping_errors.no_empty_values"),
      );
    }
    if (this.field.type === "ACTION" && this.wrongAction) {
      return labelled(t("users.label.invalid_action"), this.wrongAction);
    }
    return undefined;
  }

  get warning(): string | undefined {
    if (this.field.emptyCells === "warning" && this.hasEmptyCells) {
      return labelled(
        t("users.label.mapping_warnings"),
        t("users.label.mapping_warnings.no_empty_values_recommend"),
      );
    }
    // Undefined is undecided, while `""` is a decision and needs no warning.
    const open = this.values.filter(({ id }) => id === undefined);
    if (open.length === 0) return undefined;
    const text = t("users.label.mapping_warnings.no_automatic_matching_of_some_multi_attributes");
    const names = open
      .slice(0, NAMED_VALUES)
      .map(({ original }) => shortened(original) || emptyPlaceholder());
    // With 12 open texts, ten are named and "…" stands for the other two.
    return labelled(text, names.join(", ") + (open.length > NAMED_VALUES ? ", …" : ""));
  }

  get examples(): string {
    const cells = this.cells
      .slice(0, EXAMPLES)
      .map((cell) => `'${shortened(cell) || emptyPlaceholder()}'`);
    return labelled(t("users.label.example_data"), cells.join(" "));
  }

  get definition(): ImportFieldDefinition {
    const { fieldId, fieldName, values, hasChoice } = this;
    const { type, profileField } = this.field;
    // The mappings are copied, so a value chosen later does not change a definition already handed
    // out.
    return {
      fieldId,
      fieldName,
      type,
      ...(profileField && {
        customFieldId: profileField.customFieldId,
        refId: Boolean(profileField.refId),
      }),
      ...(hasChoice && { multiAttributeMappings: values.map((value) => ({ ...value })) }),
    };
  }

  /** What a row will have, in words. */
  previewOf(row: number): string {
    const cell = this.cells[row] ?? "";
    if (!this.hasChoice) return shortened(cell);
    const names = new Map(this.valueOptions.map(({ value, text }) => [value, text]));
    // Goes by the order in the cell, not that of the choice. Texts that are open or not imported
    // have no id to show and drop out.
    const ids = splitValues(cell).map(
      (text) => this.values.find(({ original }) => original === text)?.id,
    );
    return ids
      .filter(Boolean)
      .map((id) => names.get(id!))
      .join("; ");
  }

  /**
   * Empty for a field without a choice, so callers need not ask first.
   */
  private get attributes(): MultiSelectAttribute[] {
    return (this.hasChoice && this.field.profileField?.multiSelectAttributes) || [];
  }
}

const emptyPlaceholder = () => `<${t("common.label.empty")}>`;

const shortened = (text: string) =>
  text.length > LONGEST_EXAMPLE ? `${text.slice(0, LONGEST_EXAMPLE)}…` : text;

/**
 * An empty part stays as "", so `assign` and `previewOf` must both split here for their texts to
 * agree.
 */
const splitValues = (cell: string) => cell.split(";").map((text) => text.trim());
