import { escapeHtml } from "../app/base/language/markup";

/** What the demo company "sends". A letter is what somebody without an address is handed. */
export interface Message {
  by: "Email" | "Text message" | "Letter";
  to: string;
  tenantKey: string;
  subject: string;
  text: string;
  /** Empty where the message is only to be read. */
  code: string;
  /** Where the link leads: into the registration or to a new password. */
  path?: "c" | "p";
}

/** Keeps the codes and links that the back end sends, so that they can be read and clicked. */
export class Mailbox {
  /** Newest first. */
  readonly messages: (Message & { time: Date })[] = [];

  send(message: Message): void {
    this.messages.unshift({ ...message, time: new Date() });
  }

  /** A page that brings new messages by itself. */
  toHtml(): string {
    return `<!doctype html>
<html lang="en">
<meta charset="utf-8" />
<meta name="viewport" content="width=device-width" />
<meta http-equiv="refresh" content="5" />
<title>Mailbox of the demo</title>
<style>
  :root { color-scheme: light dark; font: 1rem/1.5 system-ui, sans-serif }
  body { max-width: 40rem; margin: 2rem auto; padding: 0 1rem }
  article { padding: 1rem 0; border-top: 1px solid #8888 }
  h2 { margin: 0; font-size: 1.125rem }
  p { margin: 0.25rem 0; overflow-wrap: anywhere }
  code { font-size: 1.5rem; letter-spacing: 0.1em }
</style>
<h1>Mailbox of the demo</h1>
${this.messages.map(articleOf).join("\n")}
</html>`;
  }
}

function articleOf({
  by,
  to,
  tenantKey,
  subject,
  text,
  code,
  path,
  time,
}: Mailbox["messages"][number]) {
  const clock = time.toTimeString().slice(0, 5);
  return `<article>
  <small>${tenantKey}, ${clock}: ${by} to ${escapeHtml(to)}</small>
  <h2>${escapeHtml(subject)}</h2>
  <p>${escapeHtml(text)}</p>
  ${path ? `<p><code>${code}</code></p><a href="/#/${path}?c=${code}">Open the app</a>` : ""}
</article>`;
}
