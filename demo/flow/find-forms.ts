import type { FormFieldConfig, FormInstance } from "../../app/common/forms/form";
import type { FullTextSearchResult } from "../../app/common/search/full-text-search.service";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { formsOf } from "./forms";

type Has = (...texts: unknown[]) => boolean;

/** Of campaigns and surveys, what waits for the person is their own form, and all else the sending. */
export function findForms(
  world: World,
  user: DemoUser,
  has: Has,
  most: number,
): Pick<FullTextSearchResult, "forms" | "campaigns" | "surveys"> {
  const forms = formsOf(world);
  const isMeant = ({
    title,
    description,
    items,
  }: Pick<FormInstance, "title" | "description" | "items">) =>
    has(...Object.values(title), ...Object.values(description), ...items.flatMap(textsOf));
  const templates = forms.templates.visibleTo(user);
  const found = templates.flatMap(({ id }) => forms.ofTemplate(id, user)).filter(isMeant);
  const waiting = forms.assignedTo(user).filter(({ config }) => config.multiple);
  const own = new Set(waiting.map(({ multipleRefId }) => multipleRefId?.id));
  const sendings = templates
    .flatMap(({ id }) => forms.sendings.of(id, user))
    .filter(({ refId }) => !own.has(refId.id));
  const many = [...waiting, ...sendings].filter(isMeant);
  const ofType = (type: string) => many.filter((one) => one.type === type).slice(0, most);
  return {
    forms: found.slice(0, most),
    campaigns: ofType("campaign"),
    surveys: ofType("survey"),
  };
}

/** The questions of all forms are the same: only what people have written tells them apart. */
const textsOf = ({ value, otherValue }: FormFieldConfig) => [
  typeof value === "string" ? value : "",
  otherValue,
];
