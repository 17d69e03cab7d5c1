/** A stored text, with what stands in it. */
interface SampleText {
  /**
   * Tells what the case is about, and differs from sample to sample. Names that begin with "old
   * text" stand for markup with loose words, nested boxes or elements that have no button here.
   */
  name: string;
  /**
   * The markup as a string, not yet parsed. In the last sample the border has no quotes and the
   * cells have no end tags; a parser adds both, and a tbody, so what it writes out differs in
   * letters from this. Whoever compares the two has to allow for that. Blanks between blocks count
   * as well: blocksOf adds the two line breaks before the list to the source of the list. In the
   * code sample, \n is a real new line, so its box has three lines.
   */
  html: string;
  /**
   * Set where the text is to be read with a schema that has a title. readText then takes the h1 at
   * the start out of the html and puts its bare words into the title node: "Summer party" goes
   * there, and the paragraph about the cake is the first block below. With a schema that has no
   * title, the same h1 would be read as a block like the others. The type is true and not boolean,
   * so a sample without a title leaves the field out.
   */
  hasTitle?: true;
}

/**
 * Shared by the picture in a figure and the one within a line, so that both show the same source.
 * It is put into the src attributes as it stands, without escaping. That works since it has no
 * quote or ampersand; an address with an ampersand would have to be written as an entity here, as
 * in the sample of links, to match what a parser writes out.
 */
const PICTURE = "https://app.corvane.example/rest/doc/channel/c1/article/gallery/g1";

/** For tests: texts as they are stored, written by this editor and by others, that must come back as they were. */
export const sampleTexts: SampleText[] = [
  { name: "cleared text", html: "<p>&nbsp;</p>" },
  { name: "headings h2 to h4", html: "<h2>One</h2><h3>Two</h3><h4>Three</h4><p>Text</p>" },
  {
    name: "notices",
    html: '<p class="notice">Mind this</p><p class="notice-warning">Mind <strong>that</strong></p>',
  },
  {
    name: "title line kept apart",
    hasTitle: true,
    html: "<h1>Summer party</h1><p>Bring a <strong>cake</strong>.</p>",
  },
  {
    name: "font colour",
    html: '<p>A <span style="color:hsl(0, 75%, 60%, 100%);">red</span> word</p>',
  },
  {
    name: "background colour",
    html: '<p>A <span style="background-color:hsl(0, 75%, 60%, var(--theme-alpha));">marked</span> word</p>',
  },
  {
    name: "colours and font together",
    html: `<p><span style="background-color:hsl(60, 75%, 60%, var(--theme-alpha));color:hsl(240, 75%, 60%, 100%);font-family:'Courier New', Courier, monospace;"><strong>all</strong></span></p>`,
  },
  {
    name: "image figure, width, caption",
    html: `<figure class="image image_resized" style="width:50%;"><img src="${PICTURE}"><figcaption>The <strong>hall</strong></figcaption></figure><p>After</p>`,
  },
  {
    name: "image in the line, class and style on it",
    html: `<p>Look: <img class="image_resized" style="width:25%;" src="${PICTURE}"> here</p>`,
  },
  {
    name: "image with a link, side style",
    html: '<figure class="image image-side"><a target="_blank" rel="noopener noreferrer" href="https://example.org/a"><img src="https://example.org/a.png" alt="A" width="640" height="480"></a></figure><p>Text</p>',
  },
  {
    name: "image placeholder left as text",
    html: '<figure class="image">{###-galleryId-g1 channelId-c1 class="image_resized" style="width:50%;"-###}</figure><p>x {###-galleryId-g2 channelId-c1  -###} y</p>',
  },
  {
    name: "to-do list",
    html: '<ul class="to-do"><li><label><input type="checkbox" checked="checked"><span>Done</span></label></li><li><label><input type="checkbox"><span>Open <strong>now</strong></span></label></li></ul>',
  },
  {
    name: "numbered list: style, start, reversed",
    html: '<ol style="list-style-type:lower-roman;" start="5" reversed="reversed"><li>seven</li><li>six<ul style="list-style-type:square;"><li>in it</li></ul></li><li>five</li></ol>',
  },
  {
    name: "list items with and without paragraphs",
    html: '<ul><li>bare</li><li><p>one</p><p>two</p></li><li class="x">bare <em>too</em></li></ul>',
  },
  {
    name: "table: merged cells, cell properties, caption",
    html: '<figure class="table" style="width:80%;"><table style="border:2px solid hsl(0, 0%, 60%);"><colgroup><col style="width:30%;"><col style="width:70%;"></colgroup><thead><tr><th colspan="2">Head</th></tr></thead><tbody><tr><td style="background-color:hsl(120, 75%, 60%, var(--theme-alpha));vertical-align:top;" rowspan="2">A</td><td>B</td></tr><tr><td><p>C</p><p>D</p></td></tr></tbody></table><figcaption>Prices</figcaption></figure>',
  },
  {
    name: "table with a header column and empty cells",
    html: '<figure class="table"><table><tbody><tr><th>a</th><td>&nbsp;</td></tr><tr><th>b</th><td>&nbsp;</td></tr></tbody></table></figure>',
  },
  {
    name: "code block",
    html: '<pre><code class="language-plaintext">if (a &lt; b) {\n  go()\n}</code></pre>',
  },
  {
    name: "media embed with its preview",
    html: '<figure class="media"><div data-media-url="https://www.youtube.com/watch?v=abc"><div style="position: relative; padding-bottom: 56.25%;"><iframe src="https://www.youtube.com/embed/abc" style="position: absolute; width: 100%; height: 100%;" allowfullscreen=""></iframe></div></div></figure><p>After</p>',
  },
  {
    name: "links: outside, inside, entity",
    html: '<p><a target="_blank" rel="noopener noreferrer" href="https://example.org/?a=1&amp;b=2">out</a> <a href="#/main/home">in</a> <a href="group-id=g1;message-id=m1">message</a> <a href="mailto:a@b.example">mail</a></p>',
  },
  {
    name: "quote and line",
    html: "<blockquote><p>Said</p></blockquote><blockquote>Bare</blockquote><hr><p><em>Source</em></p>",
  },
  {
    name: "alignment and indent",
    html: '<p style="text-align:center;">Mid</p><h2 style="margin-left:40px;text-align:right;">Right</h2><p style="margin-left:80px;">In</p>',
  },
  {
    name: "marks",
    html: "<p>H<sub>2</sub>O, m<sup>2</sup>, <u>under</u>, <s>out</s>, <strong>b</strong>, <em>i</em>, <code>c</code><br>new line</p>",
  },
  {
    name: "blanks and signs",
    html: '<p>a &nbsp;b &amp; c &lt;d&gt; "e" 🙂 ❤️</p><p>&nbsp;</p><p>end</p>',
  },
  {
    name: "old text: nested boxes, marks the other way round",
    html: '<div class="box" data-x="1"><p>In a <em><strong>box</strong></em></p><section><h5>Deep</h5>loose</section></div><p><small>small</small> <font color="#ff0000">font</font> <mark>m</mark></p>',
  },
  {
    name: "old text: loose text, video, details, comment",
    html: 'loose <b>bold</b> text<br>second line<!-- note --><video controls="" src="https://example.org/v.mp4"></video><details><summary>More</summary>hidden</details><dl><dt>t</dt><dd>d</dd></dl>',
  },
  {
    name: "old text: typed by hand, with line breaks",
    html: "<p>one</p>\n\n<ul>\n  <li>a</li>\n  <li>b</li>\n</ul>\n<table border=1><tr><td>x<td>y</table>",
  },
];
