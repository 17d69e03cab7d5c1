/*
 * Describes the parts of the app that people can go to, and answers which of them the side menu
 * and the tabs offer at the moment. Most members are functions or getters that ask the services
 * when they are used, so the same objects follow changes in rights, company settings and loaded
 * data. Two lists fix the order, and one filter picks from them at each call. The tabs reuse areas
 * as copies with a few members replaced.
 */
import {
  mdiAccountGroup,
  mdiAccountGroupOutline,
  mdiBullhorn,
  mdiBullhornOutline,
  mdiAccountMultiple,
  mdiAccountMultipleOutline,
  mdiCalendarMonth,
  mdiCalendarMonthOutline,
  mdiCheckCircle,
  mdiCheckCircleOutline,
  mdiFolder,
  mdiFolderOutline,
  mdiForum,
  mdiForumOutline,
  mdiHome,
  mdiHomeOutline,
  mdiLinkVariant,
  mdiMap,
  mdiMapOutline,
  mdiMessage,
  mdiMessageOutline,
  mdiShieldAccount,
  mdiShieldAccountOutline,
  mdiStar,
  mdiStarOutline,
} from "@quasar/extras/mdi-v7";
import { type Component, h } from "vue";
import type { TextKey } from "@/base/language/texts";
import { ActiveItems } from "@/base/router/active-items";
import { appRouter, type StateName } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { total } from "@/common/badges/badge-counts";
import { BadgeTotalsService } from "@/common/badges/badge-totals.service";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { mayCreateCalendars } from "@/common/calendars/calendar-rights";
import CalendarsOfMenu from "@/common/calendars/calendars-of-menu.vue";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { mayCreateChannels } from "@/common/channels/channel-rights";
import SideMenuChannels from "@/common/channels/side-menu-channels.vue";
import { DispatchDefinitionsService } from "@/common/document-dispatch/dispatch-definitions.service";
import DocumentsOfMenu from "@/common/document-dispatch/documents-of-menu.vue";
import FavoritesOfMenu from "@/common/favorites/favorites-of-menu.vue";
import type { FormType } from "@/common/forms/form";
import { FILLED_FORM_ICONS, FORM_ICONS } from "@/common/forms/form-icons";
import { mayDesign } from "@/common/forms/form-rights";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import FormsOfMenu from "@/common/forms/forms-of-menu.vue";
import GroupsOfMenu from "@/common/group-lists/groups-of-menu.vue";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { mayCreateChats, mayCreateGroups } from "@/common/groups/group-rights";
import { LinkCacheService } from "@/common/links/link-cache.service";
import LinksOfMenu from "@/common/links/links-of-menu.vue";
import { MapCacheService } from "@/common/maps/map-cache.service";
import MapsOfMenu from "@/common/maps/maps-of-menu.vue";
import { ALL_TASKS, TaskContainersService } from "@/common/tasks/task-containers.service";
import TaskListsSection from "@/common/tasks/task-lists-section.vue";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";

/**
 * A part of the app that people go to. A new one is described here once, and entered below in the lists of
 * those places that lead to it.
 */
export interface Area {
  id: string;
  name: TextKey;
  icon: string;
  /** While it is open. */
  filledIcon: string;
  /** The screen that it opens. */
  state: StateName;
  open: () => void;
  /** Whether the company has it and lets the signed-in person use it. Without this, everybody may. */
  isOffered?: () => boolean;
  /** For areas that are more than one screen. */
  isCurrent?: () => boolean;
  /** How much is new there. */
  count?: () => number;
  /** What opens below its name in the side menu. Without this, the name leads there. */
  section?: Component;
}

/**
 * Asked anew at each call, so nothing is injected while this module loads and later settings
 * count.
 */
const company = () => inject(TenantConfigurationService).getTenantProperties();
/** Some builds have no channels. */
const hasNews = BASE_CONFIG.features.contentModule;
/**
 * One of the two kinds is enough. The answer also decides whether the user directory gets a tab.
 */
const hasChats = () => Boolean(company().groupEnabled || company().rapidGroupEnabled);
/**
 * The current route is a ref, so a template or computed value that calls this is worked out again
 * after a navigation. The name must match exactly; child states do not count.
 */
const isOpen = (state: StateName) => appRouter.currentRoute.value.name === state;

const administration: Area = {
  id: "administration",
  name: "common.button.administration",
  icon: mdiShieldAccountOutline,
  filledIcon: mdiShieldAccount,
  state: "app-admin.main.dashboard",
  open: () => inject(NavigationService).navigateToAppAdminRealm(),
  isOffered: () => inject(UserService).hasRoleAdmin(),
};

const start: Area = {
  id: "start",
  name: "common.label.start",
  icon: mdiHomeOutline,
  filledIcon: mdiHome,
  state: "home.main.app.dashboard",
  open: () => inject(NavigationService).navigateToDashboard(),
};

const chats: Area = {
  id: "chats",
  name: "dashboard.label.chats_and_groups",
  icon: mdiForumOutline,
  filledIcon: mdiForum,
  state: "home.main.app.chats-and-groups",
  count: () => inject(BadgeTotalsService).totals.group,
  open: () => inject(NavigationService).navigateToChatsAndGroups(),
  isOffered: () => hasChats(),
};

const channels: Area = {
  id: "channels",
  name: "sidemenu.label.channels",
  icon: mdiBullhornOutline,
  filledIcon: mdiBullhorn,
  state: "home.main.app.my-articles",
  count: () => inject(BadgeTotalsService).totals.channel,
  open: () => inject(NavigationService).navigateToMyArticles(),
  // Whoever may create channels sees the area even while it is empty; others need at least one
  // channel. In a build without channels, neither rights nor cache are asked.
  isOffered: () =>
    hasNews && (mayCreateChannels() || inject(ChannelCacheService).getChannelWrappers().length > 0),
  // An open channel counts as well, whatever the name of its screen.
  isCurrent: () =>
    isOpen("home.main.app.my-articles") || inject(ActiveItems).channelId !== undefined,
  section: SideMenuChannels,
};

/** In the side menu, each group stands by its name. */
const groups: Area = {
  id: "groups",
  name: "sidemenu.label.your_groups",
  icon: mdiAccountMultipleOutline,
  filledIcon: mdiAccountMultiple,
  state: chats.state,
  open: chats.open,
  // The helper is declared further down, which works because this function runs only after the
  // module has loaded.
  isOffered: () => mayCreateGroups() || hasGroups(false),
  // The comparison with false is needed: with no group open the value is undefined, and a mere
  // negation would mark this area as current.
  isCurrent: () => inject(GroupCacheService).activeGroupWrapper?.group.rapid === false,
  section: () => h(GroupsOfMenu),
};

const rapidGroups: Area = {
  id: "rapidGroups",
  name: "sidemenu.label.direct_messages",
  icon: mdiMessageOutline,
  filledIcon: mdiMessage,
  state: chats.state,
  open: chats.open,
  isOffered: () => mayCreateChats() || hasGroups(true),
  // With no group open this is undefined, which becomes false.
  isCurrent: () => Boolean(inject(GroupCacheService).activeGroupWrapper?.group.rapid),
  // The same list as for the groups, wrapped in a function component so that it can be given its
  // prop.
  section: () => h(GroupsOfMenu, { isOfChats: true }),
};

/**
 * Compares strictly, so a group whose flag is neither true nor false would belong to neither area.
 */
const hasGroups = (isChat: boolean) =>
  inject(GroupCacheService)
    .getGroupWrappers()
    .some(({ group }) => group.rapid === isChat);

const favorites: Area = {
  id: "favorites",
  name: "sidemenu.label.favorites",
  icon: mdiStarOutline,
  filledIcon: mdiStar,
  state: "home.main.app.favorites",
  open: () => inject(NavigationService).navigateToFavorites(),
  section: FavoritesOfMenu,
};

const userDirectory: Area = {
  id: "userDirectory",
  name: "sidemenu.label.directory",
  icon: mdiAccountGroupOutline,
  filledIcon: mdiAccountGroup,
  state: "home.main.app.userdirectory",
  open: () => inject(NavigationService).navigateToUserdirectory(),
  isOffered: () => inject(AppSystemService).maySeeUserDirectory(),
};

/** Whoever has no list but the own one needs no choice of them. */
const tasks: Area = {
  id: "tasks",
  name: "sidemenu.label.tasks",
  icon: mdiCheckCircleOutline,
  filledIcon: mdiCheckCircle,
  state: "home.main.app.tasks",
  open: () => {
    // Without a list of one's own, the screen opens with all tasks. Nobody waits for the
    // navigation, as an area's open answers nothing.
    const ownId = inject(TaskContainersService).getDefaultContainerId();
    void inject(NavigationService).navigateToTaskContainer(ownId ?? ALL_TASKS);
  },
  isOffered: () => Boolean(company().taskEnabled),
  isCurrent: () => isOpen("home.main.app.tasks"),
  count: () => inject(BadgeTotalsService).totals.taskContainer,
  // A getter, as lists may come and go. With one list there is no section and the name leads
  // straight to the tasks; with two, the choice opens below it.
  get section() {
    return inject(TaskContainersService).all.length > 1 ? TaskListsSection : undefined;
  },
};

/** Who sends documents to others finds these here, also where nobody has a list of the own ones. */
const documents: Area = {
  id: "myDocuments",
  name: "sidemenu.label.my-documents",
  icon: mdiFolderOutline,
  filledIcon: mdiFolder,
  state: "home.main.app.my-documents",
  open: () => inject(NavigationService).navigateToMyDocuments(),
  // The setting says what is switched off, so a company that has never set it offers the area.
  // Where it is switched off, a single dispatch definition still brings the area back.
  isOffered: () =>
    !company().myDocumentsLeftSideMenuDisabled || inject(DispatchDefinitionsService).all.length > 0,
  // The screens for dispatching belong here too, so the area stays marked while someone moves
  // between them.
  isCurrent: () =>
    isOpen("home.main.app.my-documents") ||
    isOpen("home.main.app.dispatch-definition") ||
    isOpen("home.main.app.deliver-dispatch-mapping"),
  count: () => inject(BadgeTotalsService).totals.dispatch,
  section: DocumentsOfMenu,
};

/**
 * The function stands below but is hoisted. At this point it reads just the imported icons; the
 * services are asked later.
 */
const forms = areaOfForms("form", "sidemenu.label.forms");
const campaigns = areaOfForms("campaign", "sidemenu.label.campaigns");
const surveys = areaOfForms("survey", "sidemenu.label.surveys");

/** It is no screen of its own, but where the templates of a type stand. */
function areaOfForms(type: FormType, name: TextKey): Area {
  // A function and not a list, so that each member below sees the templates as they are when it is
  // called.
  const templates = () => inject(FormTemplatesService).ofType(type);
  // The id is the plural of the type: "survey" becomes "surveys".
  return {
    id: `${type}s`,
    name,
    icon: FORM_ICONS[type],
    filledIcon: FILLED_FORM_ICONS[type],
    state: "home.main.app.instance-list",
    // There is nowhere to go: the section with the templates opens instead.
    open: () => {},
    // Existing templates are enough, even where the type is not enabled. Without any, the type
    // must be enabled and the person allowed to design it, so that a first one can be made.
    isOffered: () =>
      templates().length > 0 || (inject(FormTemplatesService).isEnabled(type) && mayDesign(type)),
    // Forms, campaigns and surveys share one state, so the route cannot tell them apart. The open
    // template does: its id is looked for among those of this type.
    isCurrent: () => {
      const { formTemplateId } = inject(ActiveItems);
      return templates().some(({ formTemplate }) => formTemplate.id === formTemplateId);
    },
    // A template without badges hands on undefined instead of a number.
    count: () => total(templates().map(({ badges }) => badges?.sum)),
    section: () => h(FormsOfMenu, { type }),
  };
}

/** One calendar leads there at once. */
const calendars: Area = {
  id: "calendars",
  // Name and section hang on the same condition, so the plural appears exactly when a list can be
  // opened.
  get name() {
    return hasCalendarSection() ? "sidemenu.label.calendars" : "sidemenu.label.calendar";
  },
  icon: mdiCalendarMonthOutline,
  filledIcon: mdiCalendarMonth,
  state: "home.main.app.calendar",
  open: () => inject(NavigationService).navigateToCalendar(),
  isOffered: () => Boolean(company().calendarEnabled),
  isCurrent: () => isOpen("home.main.app.calendar"),
  // Without a section, the name itself opens the calendar. Like the name, this is a getter, and
  // spreading the area into a copy would freeze both at their values of that moment.
  get section() {
    return hasCalendarSection() ? CalendarsOfMenu : undefined;
  },
};

/**
 * Someone with one calendar and no right to create more gets false, and so do those with none. A
 * second calendar or the right to create makes it true.
 */
const hasCalendarSection = () =>
  mayCreateCalendars() || inject(CalendarCacheService).getCachedCalendars().length > 1;

const maps: Area = {
  id: "maps",
  name: "sidemenu.label.maps",
  icon: mdiMapOutline,
  filledIcon: mdiMap,
  state: "home.main.app.map",
  // Does nothing, as maps are chosen in the section below the name.
  open: () => {},
  // Depends on the cache alone, so the area appears once maps are in it.
  isOffered: () => inject(MapCacheService).getCachedMaps().length > 0,
  isCurrent: () => isOpen("home.main.app.map"),
  section: MapsOfMenu,
};

const quickLinks: Area = {
  id: "quickLinks",
  name: "sidemenu.label.quick_links",
  icon: mdiLinkVariant,
  filledIcon: mdiLinkVariant,
  state: "home.main.app.links",
  open: () => inject(NavigationService).navigateToLinks(),
  isOffered: () => inject(LinkCacheService).getCachedLinks().length > 0,
  // The screen for external content counts as part of the links, so the area stays marked there.
  isCurrent: () => isOpen("home.main.app.links") || isOpen("home.main.app.externalcontent"),
  section: LinksOfMenu,
};

/** All areas, in the order of the side menu. */
const AREAS = [
  administration,
  start,
  userDirectory,
  favorites,
  channels,
  chats,
  groups,
  rapidGroups,
  tasks,
  documents,
  forms,
  campaigns,
  surveys,
  calendars,
  maps,
  quickLinks,
];

/** Those that people open most, in the order of the tabs. Some have a shorter name there. */
const TABS: Area[] = [
  start,
  { ...channels, isOffered: () => hasNews },
  { ...chats, name: "sidemenu.label.direct_messages" },
  {
    ...userDirectory,
    name: "common.label.user",
    // Takes the place of the chats, whose tab needs the opposite: at most one of the two is
    // offered. The side menu keeps the original area, which does not look at chats.
    isOffered: () => !hasChats() && inject(AppSystemService).maySeeUserDirectory(),
  },
  favorites,
];

/**
 * An area without a condition gives undefined, which becomes true; a false stays false and drops
 * it.
 */
const offered = (areas: Area[]) => areas.filter(({ isOffered }) => isOffered?.() ?? true);

/**
 * Each call filters anew and keeps the order of the list. A result that is held on to does not
 * follow later changes, so call it inside a computed value or a template.
 */
export const offeredAreas = () => offered(AREAS);
export const offeredTabs = () => offered(TABS);
