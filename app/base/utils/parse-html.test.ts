/*
 * Checks both outcomes of shallow: ordinary markup comes back unchanged however often it is
 * repeated, and markup that nests too deep is reduced to its words within bounded time.
 */
import { expect, test } from "vitest";
import { shallow } from "./parse-html";

test.each([
  "<b>a</b>",
  "<p>a<br>",
  "<li>a",
  '<tr><td class="b">a',
  "1 < 2 ",
  '<iframe src="https://a.com/"></iframe><b>a</b>',
  "<!-- <b> --><b title='>'>a</b><i class=b>c</i><o:p></o:p>",
  '<svg viewBox="0 0 9 9"><title>a</title><g><path d="M1 1"/></g></svg><b>a</b>',
  "<b>a<i>b</b>c</i>",
  "<div><p>a<b>b</div></b>",
  "<table><tr><td>a<td>b</table>",
  `${"<ul><li>".repeat(90)}a${"</li></ul>".repeat(90)}`,
  `<b><i><u><s>${"<p>a</p>".repeat(9)}</s></u></i></b>`,
])("many times %j stay as they are", (text) => {
  // With 300 repeats, samples that contain tags exceed the 200 openings up to which isTooDeep
  // answers without following the nesting.
  const long = text.repeat(300);
  expect(shallow(long)).toBe(long);
});

test.each([
  "<b>",
  "<dd><li>",
  "<div></p>",
  "<div><b></div>",
  "<div><table></div></table>",
  // Ends that are none, and beginnings that seem to be none.
  "<div><!--</div>-->",
  '<div title="></div>">',
  "<div><textarea></div></textarea>",
  '<style><p a="</style>|<div>',
  '<p ">|<div>',
  "<!-->|<div>",
  '<p\u00a0a=">|<div>',
  "<span><p></span></p>",
  "<svg><style><!--</style></svg>|<div>",
  '<svg><path d="></svg><!--">|<div>',
  "<svg><g>",
  `<p>${"<i>".repeat(9)}|<p>a`,
  `<table>${"<i>".repeat(9)}|<col>a`,
])("of 30,000 times %j only the words are shown, and nobody waits for them", (unit) => {
  // What stands before the bar comes once, what follows it 30,000 times. Without a bar, the unit
  // serves as both.
  const [start = "", repeated = start] = unit.split("|");
  const begin = process.cpuUsage();
  const words = shallow(`${start}${(repeated || start).repeat(30_000)}a 1 &lt; 2`);
  // Counted in microseconds of this process's own computing, so one second at most.
  expect(process.cpuUsage(begin).user).toBeLessThan(1000_000);
  expect(words).toMatch(/a 1 &lt; 2$/);
  // Any sign left over from a broken tag has become an entity, too.
  expect(words).not.toContain("<");
});
