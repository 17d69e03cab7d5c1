import type { StateName } from "@/base/router/app-router";
import { BASE_CONFIG } from "@/config";
import type { AddressValues } from "./address";

interface Place {
  state: StateName;
  /** Of a place that exists once. Stored lists hold it. */
  id?: string;
  /** The name of the id in the address, where there are several places of the kind. */
  idName?: string;
  /** More for the address. */
  values?: AddressValues;
}

const defaultTab = BASE_CONFIG.settings.defaultTab === "events" ? "events" : "messages";

const places = {
  dashboard: { state: "home.main.app.dashboard", id: "dashboard_dummy_id" },
  chatsAndGroups: { state: "home.main.app.chats-and-groups", id: "chatsAndGroups_dummy_id" },
  favorites: { state: "home.main.app.favorites", id: "favorites_dummy_id" },
  userdirectory: { state: "home.main.app.userdirectory", id: "userdirectory_dummy_id" },
  myArticles: { state: "home.main.app.my-articles", id: "all_content_dummy_id" },
  myDocuments: { state: "home.main.app.my-documents", id: "my_documents_dummy_id" },
  quiz: { state: "home.main.app.quiz", id: "quiz_dummy_id" },
  links: { state: "home.main.app.links", id: "links_dummy_id" },
  map: { state: "home.main.app.map", idName: "mapId" },
  taskContainer: { state: "home.main.app.tasks", idName: "taskContainerId" },
  formTemplate: { state: "home.main.app.instance-list", idName: "formTemplateId" },
  // Calendars that were navigated to are shown, but not kept as the person's own choice.
  calendar: {
    state: "home.main.app.calendar",
    idName: "calendarIds",
    values: { navigated: true },
  },
  documentDispatchDefinition: {
    state: "home.main.app.dispatch-definition",
    idName: "dispatchDefinitionId",
  },
  group: { state: `home.main.group.${defaultTab}`, idName: "groupId" },
  channel: { state: "home.main.content", idName: "channelId" },
  external: { state: "home.main.app.externalcontent", idName: "linkId" },
} satisfies Record<string, Place>;

export type PlaceType = keyof typeof places;

/** The places that the history knows by their type. Stored lists hold these names. */
export const PLACES: Record<PlaceType, Place> = places;
