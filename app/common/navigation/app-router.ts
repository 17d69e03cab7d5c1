import { createRouter, createWebHashHistory } from "vue-router";

/** The router of the app. Its addresses, rules and screens are added at the start. */
export const appRouter = createRouter({ history: createWebHashHistory(), routes: [] });
