import { languageOfLocale } from "@/base/language/languages";
import { serviceRoot } from "@/base/requests/service-root";
import {
  FIRST_STYLES,
  LAST_COMPANY,
  readLocalItem,
  SIGN_IN_TOKEN,
} from "@/base/storage/stored-names";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import type { Article } from "@/common/channels/article";
import { isHighlighted, PUBLIC_POSTS } from "@/common/channels/public-posts";
import { addressOfPublicPicture } from "@/common/images/public-picture";
import type { FirstVisit } from "../../tools/first-visit";

/** The build writes it into the page. */
declare const __VISIT__: FirstVisit | null;

/** Draws what the first screen begins with, until that is there. It stands below the elements that it fills. */
const find = <T extends HTMLElement>(selector: string) =>
  document.querySelector<T>(`.first-picture ${selector}`);

// The company is the one that was last seen.
const company = readLocalItem<TenantProperties>(LAST_COMPANY);
if (company?.title) find("span")!.textContent = find("h1")!.textContent = company.title;
for (const [name, value] of Object.entries(readLocalItem<object>(FIRST_STYLES) ?? {})) {
  document.documentElement.style.setProperty(name, value);
}

const isSignedIn = Boolean(readLocalItem(SIGN_IN_TOKEN));
find("header")!.classList.toggle("is-signed-in", isSignedIn);
const beginsHere = /^(#\/?(public(\/start)?)?(\?.*)?)?$/.test(location.hash);
if (beginsHere && !isSignedIn) welcome(__VISIT__);

function welcome(visit: FirstVisit | null): void {
  if (!visit) return;
  const { signIn, news } = visit;
  // Many visitors come to sign in. When they press before the app is there, it goes on from here.
  const button = find("button")!;
  button.textContent = signIn[languageOfLocale(navigator.language)]!;
  button.onclick = () => button.setAttribute("aria-busy", "true");
  button.hidden = false;
  if (news) void showNews(news);
}

/** The others come for the news. The app takes over what is on its way already. */
async function showNews({ backEnd, headers }: NonNullable<FirstVisit["news"]>): Promise<void> {
  const tenantKey = (headers["X-TENANT-KEY"] ??= company?.tenantKey);
  const articles = fetch(serviceRoot(backEnd, "content") + PUBLIC_POSTS, {
    headers: headers as Record<string, string>,
  })
    .then((answer) => (answer.ok ? (answer.json() as Promise<Article[]>) : undefined))
    .catch(() => undefined);
  window.firstNews = { tenantKey, articles };
  const lead = (await articles)?.find(isHighlighted);
  const texts = lead?.languages[languageOfLocale(navigator.language)] ?? lead?.languages.en;
  // By now the app itself may be there.
  if (!lead || !texts?.heading || !find("main")) return;
  const { id: articleId, channelId, lastModifiedImage } = lead;
  const title = find<HTMLAnchorElement>("h2 > a")!;
  title.textContent = wordsOf(texts.heading);
  title.href = `#/publiclink?${new URLSearchParams({ channelId, articleId })}`;
  find("article > p")!.textContent = wordsOf(texts.teaserText);
  if (lastModifiedImage) {
    const picture = find<HTMLImageElement>("img")!;
    picture.src = addressOfPublicPicture(
      serviceRoot(backEnd, "image"),
      channelId,
      articleId,
      lastModifiedImage,
    );
    picture.hidden = false;
  }
  find("main")!.hidden = false;
}

/** So much of it is read at once, whatever it is like. */
function wordsOf(html = ""): string {
  return new DOMParser().parseFromString(html.slice(0, 2000), "text/html").body.textContent;
}
