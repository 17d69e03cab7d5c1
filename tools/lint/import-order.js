/** Packages come first, then the app's floors, then neighbours; each by path. */
const rankOf = (path) => (path.startsWith("@/") ? 1 : path.startsWith(".") ? 2 : 0);

function compare(one, other) {
  const [a, b] = [one.source.value, other.source.value];
  // Paths are compared only within one rank. Equal ones give 0, and the stable sort leaves them as
  // they stood.
  return rankOf(a) - rankOf(b) || (a < b ? -1 : Number(a > b));
}

/** What is imported for its effect stays where it is, and parts the others. */
function runsOf(program) {
  const runs = [[]];
  for (const node of program.body) {
    // An import without specifiers ends a run, as any other statement does. The length check keeps
    // several of these in a row from adding empty runs.
    if (node.type === "ImportDeclaration" && node.specifiers.length > 0) runs.at(-1).push(node);
    else if (runs.at(-1).length > 0) runs.push([]);
  }
  return runs.filter((run) => run.length > 1);
}

export const importOrder = {
  meta: { type: "layout", fixable: "code", schema: [] },
  create: ({ sourceCode, report }) => ({
    Program(program) {
      for (const run of runsOf(program)) {
        const sorted = run.toSorted(compare);
        // The first import out of place carries the report: with b, a, c that is b.
        const place = run.findIndex((node, index) => node !== sorted[index]);
        if (place < 0) continue;
        const [start, end] = [run[0].range[0], run.at(-1).range[1]];
        // A fix puts back only the text of the imports, so comments between them would be lost.
        // Such a run is reported without one.
        const hasComments = sourceCode
          .getAllComments()
          .some(({ range }) => range[0] > start && range[1] < end);
        report({
          node: run[place],
          message: "Imports stand in order: packages, the app's floors, neighbours; each by path.",
          fix: hasComments
            ? undefined
            : (fixer) =>
                fixer.replaceTextRange(
                  [start, end],
                  sorted.map((node) => sourceCode.getText(node)).join("\n"),
                ),
        });
      }
    },
  }),
};
