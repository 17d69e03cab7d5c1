/*
 * Supplies the legal texts of the demo as HTML by language: a privacy policy that is the same for
 * everybody, and terms, a privacy supplement and a legal notice that carry the company's title or
 * key. Each goes through texts, which strips the layout of the source and adds a date. The policy
 * is built once on loading, the others on each call.
 */
import type { LegalTexts } from "../../app/base/tenant/tenant-data.service";
import type { TenantProperties } from "../../app/base/tenant/tenant-properties";

/** The privacy policy that every company gets with the app. */
export const defaultPrivacy = texts({
  en: `
    <h1>Data privacy policy</h1>
    <p>This app is where the people of your company talk to each other. It keeps what that needs, and nothing else.</p>
    <h2>What is stored</h2>
    <ul>
      <li>Your name, your profile and how to reach you</li>
      <li>What you write and upload, until you or the company delete it</li>
      <li>When you were last signed in</li>
    </ul>
    <h2>Who sees it</h2>
    <p>Only people of your company. Nothing is sold, and nothing is used for advertising.</p>`,
  de: `
    <h1>Datenschutzerklärung</h1>
    <p>In dieser App sprechen die Menschen deiner Firma miteinander. Sie speichert, was dafür nötig ist, und sonst nichts.</p>
    <h2>Was gespeichert wird</h2>
    <ul>
      <li>Dein Name, dein Profil und wie man dich erreicht</li>
      <li>Was du schreibst und hochlädst, bis du oder die Firma es löschen</li>
      <li>Wann du zuletzt angemeldet warst</li>
    </ul>
    <h2>Wer es sieht</h2>
    <p>Nur Menschen aus deiner Firma. Nichts wird verkauft und nichts für Werbung verwendet.</p>`,
});

/**
 * The title goes into both languages, so it should read well in an English and in a German
 * sentence.
 */
export function termsOf({ title }: TenantProperties): LegalTexts {
  return texts({
    en: `
      <h1>Terms of use</h1>
      <p>These terms apply to everybody who uses the app of ${title}.</p>
      <ol>
        <li>Your account is yours alone. Keep the password to yourself.</li>
        <li>Write as you would talk to a colleague across the table.</li>
        <li>What is marked as confidential stays in the company.</li>
        <li>Whoever leaves the company loses the account on the last working day.</li>
      </ol>`,
    de: `
      <h1>Nutzungsbedingungen</h1>
      <p>Diese Bedingungen gelten für alle, die die App von ${title} benutzen.</p>
      <ol>
        <li>Dein Konto gehört nur dir. Behalte das Passwort für dich.</li>
        <li>Schreibe so, wie du mit Kolleginnen und Kollegen am Tisch sprichst.</li>
        <li>Was als vertraulich gekennzeichnet ist, bleibt in der Firma.</li>
        <li>Wer die Firma verlässt, verliert das Konto am letzten Arbeitstag.</li>
      </ol>`,
  });
}

/**
 * Begins with a second-level heading, unlike the other texts, and so reads as a section of a
 * longer one. The tenantKey becomes part of a mail domain and therefore has to be valid in one,
 * without spaces.
 */
export function extraPrivacyOf({ title, tenantKey }: TenantProperties): LegalTexts {
  return texts({
    en: `
      <h2>At ${title}</h2>
      <p>Questions about your data go to our data protection officer: privacy@${tenantKey}.example</p>`,
    de: `
      <h2>Bei ${title}</h2>
      <p>Fragen zu deinen Daten beantwortet unsere Datenschutzbeauftragte: privacy@${tenantKey}.example</p>`,
  });
}

/** Only in German, as the law of the country asks for it. */
export function noticesOf({ title, tenantKey }: TenantProperties): LegalTexts {
  // The result has no en entry, so whoever looks up a language has to cope with its absence.
  return texts({
    de: `
      <h1>Impressum</h1>
      <p>${title}<br>Am Sandtorkai 1<br>20457 Hamburg</p>
      <p>www.${tenantKey}.example<br>info@${tenantKey}.example</p>`,
  });
}

/**
 * Has to remain a function declaration: defaultPrivacy calls it while the module loads, further
 * up, where a const would not be initialised yet.
 */
function texts(byLanguage: Record<string, string>): LegalTexts {
  // Fixed, so repeated calls with the same company give equal results.
  const lastModified = "2026-01-05T08:00:00.000Z";
  const entries = Object.entries(byLanguage);
  // Each line break goes together with the indentation after it, so "<ul>\n  <li>" becomes
  // "<ul><li>". No space is put in its place: a sentence wrapped over two lines would have two
  // words run together, which is why each paragraph stays on one line.
  return Object.fromEntries(
    entries.map(([language, html]) => [
      language,
      { value: html.replace(/\n\s*/g, ""), lastModified },
    ]),
  );
}
