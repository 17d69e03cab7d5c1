// @vitest-environment jsdom
import { expect, test } from "vitest";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { VlLinkifyService } from "./vl-linkify.service";

/**
 * Stands in the order in which the service sets these attributes, because the tests compare the
 * finished HTML as a string.
 */
const OUT = 'target="_blank" rel="noopener noreferrer"';
/**
 * Taken from the settings, so the cases about the app's own links hold for whatever host is set
 * there.
 */
const HOST = BASE_CONFIG.settings.webappHostname;

test.each([
  ["<b>x</b> {{ 1 }}\nnext", "&lt;b&gt;x&lt;/b&gt; {{ 1 }}<br>next"],
  ["see www.a.com.", `see <a href="https://www.a.com" ${OUT}>www.a.com</a>.`],
  ["ann@a.com", `<a href="mailto:ann@a.com" ${OUT}>ann@a.com</a>`],
  [
    "www.firma.intern/a, ann@corp.example.",
    `<a href="https://www.firma.intern/a" ${OUT}>www.firma.intern/a</a>, <a href="mailto:ann@corp.example" ${OUT}>ann@corp.example</a>.`,
  ],
  [`https://${HOST}/#/tasks/all`, `<a href="#/tasks/all">https://${HOST}/#/tasks/all</a>`],
  [`https://${HOST}`, `<a href="#/">https://${HOST}</a>`],
  [`https://${HOST}/a.pdf`, `<a href="https://${HOST}/a.pdf" ${OUT}>https://${HOST}/a.pdf</a>`],
  ["", ""],
])("plain text %j", (text, html) => {
  expect(inject(VlLinkifyService).doLinkifyStr(text).html).toBe(html);
});

// These go through cleaning, then the search for addresses between tags, then the decision about
// each link. The list with `start="5"` and two items becomes 5 + 2 - 1 = 6, so that its last
// number is 5. "user-id=a_1" loses its address because the underscore fits no pattern for ids and
// the rest is no address that can be opened. The line break inside `code` stays as it is, since a
// text of nothing but white space is not searched.
test.each([
  { name: "a script", html: "a<script>b()</script>", shown: "a" },
  { name: "a field that asks", html: 'a<input name="pin"><button>b</button>', shown: "ab" },
  {
    name: "a picture",
    html: '<img src="https://a.com/b.png">',
    shown: '<img src="https://a.com/b.png" referrerpolicy="no-referrer" alt="">',
  },
  {
    name: "a picture with a caption",
    html: '<figure><img src="https://a.com/b.png"><figcaption>Hall 2</figcaption></figure>',
    shown:
      '<figure><img src="https://a.com/b.png" referrerpolicy="no-referrer" alt="Hall 2"><figcaption>Hall 2</figcaption></figure>',
  },
  {
    name: "a list that was copied from a page, with the look of that",
    html: '<ul data-pm-slice="3 3 []" style="color: black; -webkit-text-stroke-width: 0px; background-color: white;"><li>a</li></ul>',
    shown: "<ul><li>a</li></ul>",
  },
  {
    name: "a copied line that was centred here",
    html: '<p style="color: black; -webkit-text-stroke-width: 0px; text-align: center;">a</p>',
    shown: '<p style="text-align: center;">a</p>',
  },
  {
    name: "a film, beside a frame of anybody",
    html: '<iframe src="https://www.youtube.com/embed/a"></iframe><iframe src="https://a.com/"></iframe>',
    shown: '<iframe src="https://www.youtube.com/embed/a" title="youtube.com"></iframe>',
  },
  {
    name: "a film and music that begin by themselves",
    html: '<iframe src="https://www.youtube.com/embed/a?autoplay=1&amp;start=5"></iframe><audio autoplay="" src="https://a.com/b.mp3"></audio>',
    shown:
      '<iframe src="https://www.youtube.com/embed/a?start=5" title="youtube.com"></iframe><audio src="https://a.com/b.mp3"></audio>',
  },
  {
    name: "a task that is done",
    html: '<label><input type="checkbox" checked="">a</label>',
    shown: '<label><input type="checkbox" checked="" disabled="">a</label>',
  },
  {
    name: "a list that counts down to 5",
    html: '<ol reversed="" start="5"><li>a</li><li>b</li></ol>',
    shown: '<ol reversed="" start="6"><li>a</li><li>b</li></ol>',
  },
  { name: "a handler", html: '<b onclick="b()">a</b>', shown: "<b>a</b>" },
  { name: "a script address", html: '<a href="javascript:b()">a</a>', shown: "<a>a</a>" },
  { name: "another app's address", html: '<a href="intent://b">a</a>', shown: "<a>a</a>" },
  {
    name: "an action that the text names itself",
    html: '<a href="#" data-action="showForm" data-ids="1">a</a>',
    shown: "<a>a</a>",
  },
  {
    name: "a link to a message",
    html: '<a href="group-id=g1;message-id=m2">a</a>',
    shown: '<a href="#" data-action="showChatMessage" data-ids="g1 m2">a</a>',
  },
  {
    name: "a place in the app",
    html: '<a href="/#/tasks/all">a</a>',
    shown: '<a href="#/tasks/all">a</a>',
  },
  { name: "a link with a strange id", html: '<a href="user-id=a_1">a</a>', shown: "<a>a</a>" },
  {
    name: "an encoded return address",
    html: '<a href="https://a.com/?r=b%26c">a</a>',
    shown: `<a href="https://a.com/?r=b%26c" ${OUT}>a</a>`,
  },
  {
    name: "an address between tags",
    html: "<p>a.com <code>\n</code></p>",
    shown: `<p><a href="https://a.com" ${OUT}>a.com</a> <code>\n</code></p>`,
  },
])("rich text with $name", ({ html, shown }) => {
  expect(inject(VlLinkifyService).doLinkifyHtml(html).html).toBe(shown);
});

// The part before the bar stands once, the part after it is repeated. Each row makes a long run
// that a search pattern could try again from every sign, so the time would grow far faster than
// the text.
test.each(["see x.y |1", "a@|a-", "www.|a.a/)", "|\n", "| ", "a.b |<", "|a@a@", "|https://"])(
  "a text of 400,000 letters like %j holds nobody up",
  (unit) => {
    const [start = "", repeated = ""] = unit.split("|");
    const text = start + repeated.repeat(400_000 / repeated.length);
    const begin = process.cpuUsage();
    // The result is dropped, as only the time counts. Plain text is worked out anew on each call,
    // so no remembered result can shorten it.
    inject(VlLinkifyService).doLinkifyStr(text);
    // In microseconds of this process, whatever else the machine does.
    expect(process.cpuUsage(begin).user).toBeLessThan(4000_000);
  },
);
