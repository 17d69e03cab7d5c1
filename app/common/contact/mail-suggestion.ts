/** Where most private addresses are. */
const PROVIDERS = words(`
  gmail.com googlemail.com outlook.com hotmail.com yahoo.com icloud.com aol.com mail.com proton.me
  protonmail.com gmx.net gmx.de gmx.at gmx.ch web.de t-online.de freenet.de posteo.de outlook.de
  hotmail.de yahoo.de hotmail.co.uk btinternet.com orange.fr wanadoo.fr laposte.net libero.it virgilio.it
  bluewin.ch telia.com comcast.net verizon.net
`);

/** Real ones, such as "mail.ru" and "email.cz", that look like a mistyped "gmail". */
const SIMILAR_TO_PROVIDERS = /^(e|y)?mail\.[a-z]+$/;

/** Providers that are there in many countries, and the endings that they have there. */
const PROVIDER_NAMES = words("gmail googlemail hotmail outlook yahoo icloud");
const ENDINGS = words(`
  com com.au com.tw ca co.nz co.uk de fr it ru net org edu gov jp nl kr se eu ie co.il us at be dk hk es
  gr ch no cz in net.au info biz mil co.jp sg hu
`);

/** The others are too close to real ones, such as "de" to "dev", to be proposed. */
const PROPOSED_ENDINGS = words("com net org");

/** The address that was probably meant, where one looks mistyped. */
export function suggestAddress(address: string): string | undefined {
  const [, person, domain = ""] = /^(.+)@([^@\s]+\.[^@\s]+)$/.exec(address.trim()) ?? [];
  const meant = person && correctDomain(domain.toLowerCase());
  return meant && `${person}@${meant}`;
}

function correctDomain(domain: string): string | undefined {
  if (PROVIDERS.includes(domain) || SIMILAR_TO_PROVIDERS.test(domain)) return undefined;
  const provider = closest(domain, PROVIDERS);
  if (provider) return provider;
  const dot = domain.indexOf(".");
  const name = domain.slice(0, dot);
  const ending = domain.slice(dot + 1);
  const meantEnding = (ending.length > 2 && closest(ending, PROPOSED_ENDINGS)) || ending;
  const meantName = (ENDINGS.includes(meantEnding) && closest(name, PROVIDER_NAMES)) || name;
  const meant = `${meantName}.${meantEnding}`;
  return meant === domain ? undefined : meant;
}

/** The first that is one mistake away: a sign too many, one missing, a wrong one or two exchanged. */
function closest(text: string, known: string[]): string | undefined {
  return known.includes(text) ? undefined : known.find((word) => isOneMistakeAway(text, word));
}

function isOneMistakeAway(text: string, word: string): boolean {
  let same = 0;
  while (same < word.length && text[same] === word[same]) same++;
  const rest = text.slice(same);
  const wanted = word.slice(same);
  return (
    rest.slice(1) === wanted ||
    rest === wanted.slice(1) ||
    rest.slice(1) === wanted.slice(1) ||
    (rest[0] === wanted[1] && rest[1] === wanted[0] && rest.slice(2) === wanted.slice(2))
  );
}

function words(list: string): string[] {
  return list.trim().split(/\s+/);
}
