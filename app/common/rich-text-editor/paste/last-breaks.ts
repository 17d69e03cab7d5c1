/** At the end of a stored block, a break shows no line. In what is pasted, it ends one, and words may follow. */
export const withLastBreaks = (html: string): string =>
  html.replace(/<br>(?=<\/)/g, "<br><span></span>");
