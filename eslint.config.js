/*
 * Puts together the lint rules from the recommended sets for TypeScript and Vue, two rules of the
 * house and some changes to them. For a file that several entries match, a later entry wins over
 * an earlier one. So the recommended sets come first, the rules of the project after them, and the
 * exceptions for single folders last.
 */
import vue from "eslint-plugin-vue";
import typescript from "typescript-eslint";
import { floors } from "./tools/lint/floors.js";
import { importOrder } from "./tools/lint/import-order.js";

/**
 * The keys are the names of the rules. The prefix "house/" comes from the name under which the
 * plugin is entered below.
 */
const house = { rules: { floors, "import-order": importOrder } };

/**
 * An entry with nothing but ignores holds for the whole run. Of the assignments, "list.value ??=
 * []" passes as a statement of its own, while "const list = box.value ??= []" is reported.
 */
export default typescript.config(
  { ignores: ["dist", "dist-device", ".cache"] },
  typescript.configs.recommended,
  vue.configs["flat/recommended"],
  {
    files: ["**/*.vue"],
    languageOptions: { parserOptions: { parser: typescript.parser } },
  },
  {
    plugins: { house },
    rules: {
      "house/import-order": "error",
      "no-console": "error",
      eqeqeq: ["error", "always", { null: "ignore" }],
      "@typescript-eslint/no-unused-vars": ["error", { argsIgnorePattern: "^_" }],
      "@typescript-eslint/consistent-type-imports": ["error", { disallowTypeAnnotations: false }],
      "no-restricted-syntax": [
        "error",
        {
          selector:
            ":not(ExpressionStatement) > AssignmentExpression[operator='??='][left.property.name='value']",
          message: "This is the plain object. Read the live one back, so that changes are noted.",
        },
      ],
      "vue/no-restricted-syntax": [
        "error",
        {
          selector: "VElement[name='q-icon'] > VStartTag VIdentifier[name='aria-label']",
          message: "Screen readers skip a q-icon. Take a NamedIcon.",
        },
      ],
      // Live objects that a component is given may be changed, their place may not.
      "vue/no-mutating-props": ["error", { shallowOnly: true }],
      // Prettier decides about the layout of templates.
      "vue/html-indent": "off",
      "vue/html-self-closing": "off",
      "vue/html-closing-bracket-newline": "off",
      "vue/singleline-html-element-content-newline": "off",
      "vue/multiline-html-element-content-newline": "off",
      "vue/max-attributes-per-line": "off",
      "vue/multi-word-component-names": "off",
      "vue/require-default-prop": "off",
      "vue/no-v-html": "error",
    },
  },
  {
    files: ["app/*/**"],
    // Tests may build on whatever the app has.
    ignores: ["**/*.test.ts"],
    rules: { "house/floors": "error" },
  },
  { files: ["tools/**", "demo/**"], rules: { "no-console": "off" } },
);
