import { dirname, relative, resolve } from "node:path";

const app = resolve(import.meta.dirname, "../../app");

/** How high each folder of `app/` stands. Files in `app/` itself serve all floors. */
const HEIGHTS = {
  device: 0,
  base: 0,
  ui: 1,
  dialogs: 1,
  common: 2,
  components: 3,
  routes: 4,
  start: 5,
  "host-page": 6,
};

/** The folders of `common/`, from the ground up: each builds on those before it. */
const COMMON = [
  ["places", "contact", "profile-fields", "cache", "sharing", "images", "users"],
  ["sign-in", "security", "statistic-user-dialog", "access", "ai", "translation", "color-scheme"],
  ["files", "push", "badges", "groups", "media", "documents", "rich-text", "support", "recurrence"],
  ["channels", "document-dispatch", "device-calendar", "calendars", "links", "maps", "messages"],
  ["emoji", "rich-text-editor", "forms", "tasks", "group-events", "group-lists", "favorites"],
  [
    "areas",
    "composer",
    "comments",
    "company",
    "edit-rich-text",
    "edit-title-and-description",
    "notifications",
    "registration",
  ],
  ["administration", "search", "start", "entry-page", "store-rating"],
].flat();

/** Each page of the administration is a feature. What they share stands in `common/`. */
const WITH_FEATURES_INSIDE = ["appadminrealm"];

/** Imports point downwards, and no feature imports another: they meet in what lies below both. */
export const floors = {
  meta: { type: "problem", schema: [] },
  create(context) {
    const [floor, feature] = placeOf(context.filename);
    const height = COMMON.indexOf(feature);
    if (floor === "common" && height < 0) {
      return {
        Program: (node) => context.report({ node, message: `Give ${feature} its place in COMMON` }),
      };
    }

    function check(node) {
      const path = node.source?.value;
      if (typeof path !== "string" || !/^(@\/|\.)/.test(path)) return;
      const [target, targetFeature] = placeOf(
        path.startsWith("@/")
          ? resolve(app, path.slice(2))
          : resolve(dirname(context.filename), path),
      );
      // The catalogue of dialogs knows what each of them takes, wherever it stands.
      if (floor === "dialogs" && node.importKind === "type") return;
      if (HEIGHTS[target] > HEIGHTS[floor]) {
        context.report({ node, message: `${target}/ lies above ${floor}/` });
      }
      if (target !== floor || feature === targetFeature) return;
      if (floor === "common" && COMMON.indexOf(targetFeature) > height) {
        context.report({ node, message: `${targetFeature}/ lies above ${feature}/` });
      }
      if (floor === "components") {
        context.report({ node, message: `The feature ${feature} imports ${targetFeature}` });
      }
    }
    return {
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
    };
  },
};

function placeOf(path) {
  const [floor, feature, ...rest] = relative(app, path).split("/");
  const isInside = WITH_FEATURES_INSIDE.includes(feature) && rest.length > 1;
  return [floor, isInside ? `${feature}/${rest[0]}` : feature];
}
