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
};

/** Imports point downwards, and no feature imports another: they meet in what lies below both. */
export const floors = {
  meta: { type: "problem", schema: [] },
  create(context) {
    const [floor, feature] = placeOf(context.filename);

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
      if (floor === "components" && target === floor && feature !== targetFeature) {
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
  return relative(app, path).split("/");
}
