import { BASE_CONFIG } from "@/config";
import type { AddressValues } from "./address";

interface Place {
  state: string;
  /** The name of the id in the address, where there are several places of the kind. */
  idName?: string;
  /** More for the address. */
  values?: AddressValues;
}

const defaultTab = BASE_CONFIG.settings.defaultTab === "events" ? "events" : "messages";

const places = {
  dashboard: { state: "home.main.app.dashboard" },
  chatsAndGroups: { state: "home.main.app.chats-and-groups" },
  favorites: { state: "home.main.app.favorites" },
  userdirectory: { state: "home.main.app.userdirectory" },
  myArticles: { state: "home.main.app.my-articles" },
  myDocuments: { state: "home.main.app.my-documents" },
  quiz: { state: "home.main.app.quiz" },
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
};

export type PlaceType = keyof typeof places;

/** The places that the history knows by their type. Stored lists hold these names. */
export const PLACES: Record<PlaceType, Place> = places;
