/** Where the texts of a table stand. Each version of the app has its own. */
export const addressOfTable = (table: string, appVersion: string) =>
  `i18n/json/ui-${table}.json?v=${appVersion}`;
