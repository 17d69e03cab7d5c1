/*
 * Builds the route records that installRoutes hands to the router one by one. Four lists hold the
 * screens: one stands without a frame, and the other three become children of the public,
 * administration and home frames. Small helpers make the records and keep each name as a literal
 * type, from which the end of the module derives the names the router accepts. The names also
 * steer access, because guardRoute and nameCompany go by their prefixes, so renaming a screen can
 * change who may open it.
 */
import type { RouteRecordInfo, RouteRecordRaw } from "vue-router";
import { loadOnce } from "@/base/utils/load-once";
import type { StatisticsPageName } from "@/components/appadminrealm/statistics/statistics-pages";
import PublicHome from "@/components/public/public-home.vue";
import PublicStart from "@/components/public/start/public-start.vue";
import type { LegalDocument } from "@/components/show-content/show-content.controller";

/**
 * Only the form of a component that loads on demand, a function returning a promise. A component
 * imported directly does not fit, which is why public.main.start is written out without the
 * helper.
 */
type Screen = Extract<RouteRecordRaw["component"], () => Promise<unknown>>;

declare global {
  interface Window {
    /** The host page loads them for who is signed in. */
    stylesOfFrame?: Promise<unknown>;
  }
}

/**
 * The frame around the screens for who is signed in. The record with the empty path and
 * loadFirstScreen use this same function, so loading ahead and routing go through one loader.
 */
const home = loadOnce(async () => {
  const screen = await import("@/components/home/home.vue");
  // The router gets the frame only after this promise has settled, so it cannot draw it earlier.
  // Where the host page sets none, awaiting undefined goes straight on; if the promise rejects,
  // loading the frame fails too.
  await window.stylesOfFrame;
  return screen;
});
const dashboard = loadOnce(() => import("@/components/dashboard/dashboard.vue"));

/** For who is signed in: when the router asks, these are there, and nothing else is drawn in between. */
export const loadFirstScreen = () => Promise.all([home(), dashboard()]);

/**
 * Name is a type parameter so that the exact text of a name survives in the type. The router
 * passes the fixed props to the component as they are.
 */
interface State<Name extends string> {
  name: Name;
  path: string;
  component: Screen;
  props?: Record<string, string>;
}

/**
 * Infers Name from the argument: state("start", …) returns State<"start">, not State<string>. With
 * a plain string here, StateName would widen to string and misspelt names would compile.
 */
function state<Name extends string>(name: Name, path: string, component: Screen): State<Name> {
  return { name, path, component };
}

/** In both areas. */
const externalContent = () => import("@/components/externalcontent/external-content.vue");
/**
 * Each quiz loader serves two records: this one opens at /public/quiz in the public frame and at
 * /quiz in the home frame.
 */
const quiz = () => import("@/components/quiz/quiz.vue");
const quizQuestion = () => import("@/components/quiz/quiz-question/quiz-question.vue");
const quizResult = () => import("@/components/quiz/quiz-result/quiz-result.vue");

/**
 * One component shows all the legal texts and learns from its type prop which one. For "privacy"
 * the name becomes show_legal_privacy. guardRoute opens names with this prefix to everybody, and
 * installRoutes recognises by it the documents that lie over dialogs, so the prefix must stay the
 * same in all three places. The path is given separately because it may differ from the type, as
 * with "notice" at /legal/legal-notice.
 */
function legalDocument<Type extends LegalDocument>(
  type: Type,
  path: string,
): State<`show_legal_${Type}`> {
  const component = () => import("@/components/show-content/show-content.vue");
  return { name: `show_legal_${type}`, path, component, props: { type } };
}

/**
 * For "user" this gives the name app-admin.main.statistics-user and the path statistics-user, thus
 * the address /app-admin/statistics-user. The component is shared and tells the pages apart by its
 * name prop.
 */
function statistics<Name extends StatisticsPageName>(
  name: Name,
): State<`app-admin.main.statistics-${Name}`> {
  const component = () => import("@/components/appadminrealm/statistics/app-admin-statistics.vue");
  return {
    name: `app-admin.main.statistics-${name}`,
    path: `statistics-${name}`,
    component,
    props: { name },
  };
}

/**
 * Screens without a frame, so their paths are absolute. Standing in this list gives nobody access:
 * guardRoute decides by the name. It turns people who are signed in away from start and switch,
 * and asks for a sign-in before content_clean. nameCompany adds no tenantKey to these addresses,
 * as their names have none of its prefixes.
 */
const signedOut = [
  state("404", "/404", () => import("@/components/404/404.vue")),
  state(
    "delete-account",
    "/delete-account",
    () => import("@/components/delete-account/delete-account.vue"),
  ),
  state("download", "/download", () => import("@/components/download/download.vue")),
  state("start", "/start", () => import("@/components/start/start.vue")),
  state("switch", "/switch", () => import("@/components/switch/switch.vue")),
  state(
    "tenant-suspended",
    "/tenant-suspended",
    () => import("@/components/tenant-suspended/tenant-suspended.vue"),
  ),
  legalDocument("privacy", "/legal/privacy"),
  legalDocument("terms", "/legal/terms"),
  legalDocument("notice", "/legal/legal-notice"),
  state(
    "content_clean",
    "/content-clean/:channelId",
    () => import("@/components/content/channel/channel-clean.vue"),
  ),
];

/**
 * Paths without a leading slash continue that of the frame: "calendar" opens at /public/calendar.
 * The prefix "public." lets in who is signed out and sends who is signed in to the home screen. In
 * the first record, "as const" keeps the name a literal, as the helper does for the others.
 */
const publicArea = [
  { name: "public.main.start" as const, path: "start", component: PublicStart },
  state(
    "public.main.overview",
    "overview/:channelId",
    () => import("@/components/public/overview/public-overview.vue"),
  ),
  state(
    "public.main.all-articles",
    "all-articles",
    () => import("@/components/public/overview/public-all-articles.vue"),
  ),
  state(
    "public.main.form",
    "form/:formTemplateId",
    () => import("@/components/form/public-form/public-form.vue"),
  ),
  state(
    "public.main.form-confirmation",
    "form/:formTemplateId/confirmation",
    () => import("@/components/form/public-form/form-confirmation.vue"),
  ),
  state("public.main.calendar", "calendar", () => import("@/components/calendar/calendar.vue")),
  state("public.main.map", "map/:mapId", () => import("@/components/map/map.vue")),
  state(
    "public.main.info_and_help",
    "info_and_help",
    () => import("@/components/public/infoandhelp/public-info-and-help.vue"),
  ),
  state("public.main.quiz", "quiz", quiz),
  state("public.main.quiz_question", "quiz_question", quizQuestion),
  state("public.main.quiz_result", "quiz_result/:quizResult?", quizResult),
  state("public.main.externalcontent", "externalcontent/:linkId", externalContent),
];

/**
 * guardRoute asks for the admin role because the names begin with "app-admin"; a screen added here
 * under another prefix would miss that check. Name and path need not agree:
 * app-admin.main.calendar opens at /app-admin/calendars. The steps of the user import are siblings
 * of user-import, not its children, so each replaces the page before it. Their id may be left out.
 */
const administration = [
  state(
    "app-admin.main.dashboard",
    "dashboard",
    () => import("@/components/appadminrealm/statistics/app-admin-dashboard.vue"),
  ),
  statistics("user"),
  statistics("communication"),
  statistics("collaboration"),
  state(
    "app-admin.main.user-groups",
    "user-groups",
    () => import("@/components/appadminrealm/users/user-groups/user-groups.vue"),
  ),
  state(
    "app-admin.main.user-import",
    "user-import",
    () => import("@/components/appadminrealm/users/user-import/user-import.vue"),
  ),
  state(
    "app-admin.main.user-import-step-1",
    "user-import/step-1/:id?",
    () =>
      import("@/components/appadminrealm/users/user-import/step-1-select-file/user-import-step-1.vue"),
  ),
  state(
    "app-admin.main.user-import-step-2",
    "user-import/step-2/:id?",
    () =>
      import("@/components/appadminrealm/users/user-import/step-2-assignment/user-import-step-2.vue"),
  ),
  state(
    "app-admin.main.user-import-step-3",
    "user-import/step-3/:id?",
    () =>
      import("@/components/appadminrealm/users/user-import/step-3-preview/user-import-step-3.vue"),
  ),
  state(
    "app-admin.main.user-administration",
    "user-administration",
    () =>
      import("@/components/appadminrealm/users/app-admin-user-administration/app-admin-user-administration.vue"),
  ),
  state(
    "app-admin.main.user-export",
    "user-export",
    () => import("@/components/appadminrealm/users/user-export/user-export.vue"),
  ),
  state(
    "app-admin.main.configuration-design",
    "configuration-design",
    () => import("@/components/appadminrealm/design/app-design.vue"),
  ),
  state(
    "app-admin.main.configuration",
    "configuration",
    () => import("@/components/appadminrealm/appconfiguration/appconfiguration.vue"),
  ),
  state(
    "app-admin.main.configuration-legal",
    "configuration-legal",
    () => import("@/components/appadminrealm/appconfiguration-legal/appconfiguration-legal.vue"),
  ),
  state(
    "app-admin.main.channels",
    "channels",
    () => import("@/components/appadminrealm/channels/channels-admin.vue"),
  ),
  state(
    "app-admin.main.managed-groups",
    "managed-groups",
    () => import("@/components/appadminrealm/managed-groups/managed-groups-admin.vue"),
  ),
  state(
    "app-admin.main.task-containers",
    "task-containers",
    () => import("@/components/appadminrealm/task-containers/task-containers-admin.vue"),
  ),
  state(
    "app-admin.main.user-profile-fields",
    "user-profile-fields",
    () => import("@/components/appadminrealm/userprofilefields/user-profile-fields.vue"),
  ),
  state(
    "app-admin.main.active-directory",
    "active-directory",
    () => import("@/components/appadminrealm/active-directory/active-directory.vue"),
  ),
  state(
    "app-admin.main.gateway-api",
    "gateway-api",
    () => import("@/components/appadminrealm/gateway-api/gateway-api.vue"),
  ),
  state(
    "app-admin.main.form-templates",
    "form-templates/:type",
    () => import("@/components/appadminrealm/form-templates/form-templates.vue"),
  ),
  state(
    "app-admin.main.links",
    "links",
    () => import("@/components/appadminrealm/links/links-admin.vue"),
  ),
  state(
    "app-admin.main.calendar",
    "calendars",
    () => import("@/components/appadminrealm/calendars/calendars-admin.vue"),
  ),
  state(
    "app-admin.main.map",
    "maps",
    () => import("@/components/appadminrealm/maps/maps-admin.vue"),
  ),
  state(
    "app-admin.main.document-dispatch",
    "document-dispatch",
    () => import("@/components/appadminrealm/document-dispatch/document-dispatch-admin.vue"),
  ),
];

/**
 * A leading slash makes a child's path start at the root, while the screen is still drawn inside
 * the home frame. The prefix "home." is not among the open names, so guardRoute asks for a
 * sign-in, and nameCompany adds the tenantKey. The group screens have no parameter in their path;
 * what they show is named in the query, as the userId that /start_chat passes on.
 */
const signedIn = [
  state("home.main.app.dashboard", "/dashboard", dashboard),
  state(
    "home.main.app.chats-and-groups",
    "/chats",
    () => import("@/components/chats/chats-and-groups.vue"),
  ),
  state(
    "home.main.app.favorites",
    "/favorites",
    () => import("@/components/favorites/favorites.vue"),
  ),
  state("home.main.app.links", "/links", () => import("@/components/links/links.vue")),
  state("home.main.app.externalcontent", "/externalcontent/:linkId", externalContent),
  state(
    "home.main.app.userdirectory",
    "/userdirectory",
    () => import("@/components/userdirectory/userdirectory.vue"),
  ),
  state(
    "home.main.app.tasks",
    "/tasks/:taskContainerId",
    () => import("@/components/tasks/tasks.vue"),
  ),
  state("home.main.app.calendar", "/calendar", () => import("@/components/calendar/calendar.vue")),
  state(
    "home.main.app.instance-list",
    "/instance/:formTemplateId/list",
    () => import("@/components/form/template-page/template-page.vue"),
  ),
  state("home.main.app.map", "/map/:mapId", () => import("@/components/map/map.vue")),
  state(
    "home.main.app.my-documents",
    "/my-documents",
    () => import("@/components/my-documents/my-documents.vue"),
  ),
  state(
    "home.main.app.dispatch-definition",
    "/dispatch-definition/:dispatchDefinitionId",
    () =>
      import("@/components/document-dispatch/document-dispatch-definition/document-dispatch-definition.vue"),
  ),
  state(
    "home.main.app.deliver-dispatch-mapping",
    "/dispatch-definition/:dispatchDefinitionId/dispatch-mapping/:dispatchMappingId",
    () =>
      import("@/components/document-dispatch/deliver-dispatch-mapping/deliver-dispatch-mapping.vue"),
  ),
  state("home.main.app.quiz", "/quiz", quiz),
  state("home.main.app.quiz_question", "/quiz_question", quizQuestion),
  state("home.main.app.quiz_result", "/quiz_result/:quizResult?", quizResult),
  state(
    "home.main.app.my-articles",
    "/my-articles",
    () => import("@/components/content/my-articles/my-articles.vue"),
  ),
  state(
    "home.main.content",
    "/content/:channelId",
    () => import("@/components/content/channel/channel.vue"),
  ),
  state(
    "home.main.group.messages",
    "/group/messages",
    () => import("@/components/group/messages/messages.vue"),
  ),
  state(
    "home.main.group.events",
    "/group/events",
    () => import("@/components/group/event/events.vue"),
  ),
  state(
    "home.main.group.gallery",
    "/group/gallery",
    () => import("@/components/group/gallery/gallery.vue"),
  ),
  state(
    "home.main.group.documents",
    "/group/documents",
    () => import("@/components/group/documents/documents.vue"),
  ),
  state(
    "home.main.group.members",
    "/group/members",
    () => import("@/components/group/members/members.vue"),
  ),
];

/**
 * Every screen of the app: its name, its address and the frame around it. A new one gets its line in the
 * frame where people see it. The names are fixed: links, push notifications and the back end know them.
 */
export const states: RouteRecordRaw[] = [
  ...signedOut,
  {
    name: "public.main",
    path: "/public",
    redirect: { name: "public.main.start" },
    component: PublicHome,
    children: publicArea,
  },
  {
    name: "app-admin.main",
    path: "/app-admin",
    redirect: { name: "app-admin.main.dashboard" },
    // The administration's frame is loaded on demand, unlike PublicHome, which is imported with
    // this module. The bare address /app-admin is redirected to its dashboard.
    component: () => import("@/components/appadminrealm/app-admin-home.vue"),
    children: administration,
  },
  { path: "", component: home, children: signedIn },
];

/**
 * Collects the literal names of the four lists into a union. It works only while the lists have no
 * type annotation: as RouteRecordRaw[], like states, they would lose the literals. The frames' own
 * names, public.main and app-admin.main, are not part of it.
 */
type StateName = (
  typeof signedOut | typeof publicArea | typeof administration | typeof signedIn
)[number]["name"];

/**
 * Merges into the router's own types and leaves nothing at run time. Only the names are narrowed:
 * the parameters keep their general type, so a forgotten channelId still compiles.
 */
declare module "vue-router" {
  interface TypesConfig {
    /** An address that names no screen doesn't compile. */
    RouteNamedMap: { [Name in StateName]: RouteRecordInfo<Name> };
  }
}
