type Part = Record<string, (...parameters: unknown[]) => unknown>;

const parts = import.meta.glob<Part>(["./*.ts", "!./index.ts"]);

/** A page with nothing on it, which tries one part of the app at a time. */
Object.assign(window, {
  callPart: async (part: string, name: string, parameters: unknown[]) =>
    (await parts[`./${part}.ts`]!())[name]!(...parameters),
});
