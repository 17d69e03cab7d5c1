interface FirstNews {
  tenantKey?: string;
  /** Nothing where there was no answer. */
  articles: Promise<unknown[] | undefined>;
}

declare global {
  interface Window {
    firstNews?: FirstNews;
  }
}

/** The public posts that the host page has asked for before the app was there. They serve once. */
export function takeFirstNews<T>(tenantKey: string | null): Promise<T[] | undefined> | undefined {
  const news = window.firstNews;
  delete window.firstNews;
  return news?.tenantKey === tenantKey ? (news?.articles as Promise<T[] | undefined>) : undefined;
}
