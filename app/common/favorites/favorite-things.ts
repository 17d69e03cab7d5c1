/*
 * Gathers everything that is marked as a favourite into one flat list of things that all look
 * alike to the page. Each kind has a function that reads its records from a cache or service,
 * keeps the marked ones and wraps them with what the page needs to draw, open and unmark them.
 * favoriteThings joins these lists in a fixed order and leaves out task lists and calendars where
 * the tenant has them turned off. Nothing is stored here: names and kinds are read when the list
 * is built, while pictures, marks and actions are functions that run later.
 */
import {
  mdiAccountMultiple,
  mdiBullhorn,
  mdiCalendarMonth,
  mdiCheckCircle,
  mdiFileExportOutline,
  mdiForum,
  mdiLinkVariant,
  mdiMap,
  mdiMapMarkerAccount,
} from "@quasar/extras/mdi-v7";
import { h, type VNode } from "vue";
import { t, type TextKey } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { makeSearchable } from "@/base/utils/make-searchable";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { ChannelChangesService } from "@/common/channels/channel-changes.service";
import ChannelSign from "@/common/channels/channel-sign.vue";
import { DispatchDefinitionsService } from "@/common/document-dispatch/dispatch-definitions.service";
import { FORM_ICONS } from "@/common/forms/form-icons";
import FormMarks from "@/common/forms/form-marks.vue";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import GroupMarks from "@/common/group-lists/group-marks.vue";
import { showGroupMenu } from "@/common/group-lists/group-menu";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import GroupPicture from "@/common/groups/group-picture.vue";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { LinkCacheService } from "@/common/links/link-cache.service";
import LinkPicture from "@/common/links/link-picture.vue";
import { openLink } from "@/common/links/open-link";
import { MapCacheService } from "@/common/maps/map-cache.service";
import { TaskContainersService } from "@/common/tasks/task-containers.service";
import { inject } from "@/registry";
import { showFavoriteMark } from "@/ui/action-sheet/favorite-mark";
import VlCount from "@/ui/count/vl-count.vue";
import { linkTo } from "@/ui/navigation/address";
import { NavigationService, type PageOptions } from "@/ui/navigation/navigation.service";

/** Whatever people can mark, as the page of favourites shows it. */
export interface FavoriteThing {
  /**
   * Unique within its kind at best: whoever needs a key for the whole list should combine it with
   * idName.
   */
  id: string;
  /** What the address of its page calls the id. */
  idName: string;
  name: string;
  /**
   * Already translated, so after a change of language the list has to be built again.
   */
  kind: string;
  icon: string;
  /** Without one, the sign of its kind stands there. */
  picture?: () => VNode;
  /** What waits for the person there. */
  marks?: () => VNode;
  /**
   * Returns nothing to wait for: navigation runs on by itself. Channels and groups pass the
   * options on; the other kinds ignore them.
   */
  open: (options?: PageOptions) => void;
  /** Where it opens, for what people can also open in a new tab. */
  href?: string;
  /** The company has chosen it for everybody: in place of a menu, there is a lock that says so. */
  isLocked?: boolean;
  /** What people can do with it besides opening it. */
  showMenu: (event: Event) => void;
}

/**
 * Makes the handler for kinds without a menu of their own. isFavorite can be fixed to true because
 * callers come here only with records that have passed a filter for the person's own mark.
 */
const menuOf = (title: string, toggle: () => unknown) => (event: Event) =>
  showFavoriteMark({ title, isFavorite: true, toggle }, event);

/**
 * By kind, and those of one kind by name where the company has given them no order. A feature whose records
 * can be marked brings a function that makes things of them, and its place in this order.
 */
export function favoriteThings(): FavoriteThing[] {
  // Checked before the functions are called, so with tasks turned off the service of the task
  // lists isn't even asked for.
  const { taskEnabled, calendarEnabled } = inject(TenantConfigurationService).getTenantProperties();
  const groups = inject(GroupCacheService).getGroupWrappers();
  // The order here is the order of the list. Groups, calendars and maps are sorted by name;
  // channels, task lists, documents, forms and links keep the order in which their service hands
  // them over. The groups are split by rapid, so each marked group lands in exactly one of the two
  // sections, and each section is sorted for itself.
  return [
    ...channels(),
    ...byName(
      groupsIn(
        groups.filter(({ group }) => !group.rapid),
        "favorites.label.your_group",
      ),
    ),
    ...byName(
      groupsIn(
        groups.filter(({ group }) => group.rapid),
        "favorites.label.direct_message",
      ),
    ),
    ...(taskEnabled ? taskLists() : []),
    ...dispatches(),
    ...forms(),
    ...(calendarEnabled ? byName(calendars()) : []),
    ...byName(maps()),
    ...links(),
  ];
}

function byName(things: FavoriteThing[]): FavoriteThing[] {
  // Compares what makeSearchable makes of the names, not the names as they are shown. toSorted
  // returns a new array and leaves the given one as it was.
  return things.toSorted((one, other) =>
    makeSearchable(one.name) < makeSearchable(other.name) ? -1 : 1,
  );
}

/**
 * Not sorted here, so the order of the cache is what people see.
 */
function channels(): FavoriteThing[] {
  return inject(ChannelCacheService)
    .getChannelWrappers()
    .filter(({ channel }) => channel.favorite)
    .map((wrapper) => ({
      id: wrapper.channel.id,
      idName: "channelId",
      name: wrapper.name,
      kind: t("favorites.label.channel"),
      icon: mdiBullhorn,
      // A function and not a finished node, because Vue needs a fresh node for every rendering.
      picture: () => h(ChannelSign, { wrapper }),
      // The count is read when the mark is drawn, not when the list is built. Without badges it is
      // undefined.
      marks: () => h(VlCount, { count: wrapper.badges?.sum }),
      open: (options) =>
        void inject(NavigationService).navigateToChannel(wrapper.channel.id, options),
      showMenu: menuOf(wrapper.name, () =>
        inject(ChannelChangesService).markChannelAsFavorite(wrapper),
      ),
    }));
}

/**
 * Serves both sections of groups. The caller has already split them by rapid and names the fitting
 * kind; the icon is still chosen for each group, so a rapid one gets the forum and another one the
 * people.
 */
function groupsIn(groups: GroupWrapper[], kind: TextKey): FavoriteThing[] {
  return groups
    .filter(({ group }) => group.favorite)
    .map((wrapper) => ({
      id: wrapper.group.id,
      idName: "groupId",
      name: wrapper.displayName,
      kind: t(kind),
      icon: wrapper.group.rapid ? mdiForum : mdiAccountMultiple,
      picture: () => h(GroupPicture, { wrapper }),
      marks: () => h(GroupMarks, { wrapper }),
      open: (options) => void inject(NavigationService).navigateToGroup(wrapper.group.id, options),
      // Groups have a menu of their own, so menuOf isn't used for them.
      showMenu: (event) => showGroupMenu(wrapper, event),
    }));
}

/**
 * The first map takes the id out of the wrapper, as the name, the address, the page and the menu
 * all need it. nameOf may find no name; an empty one then keeps the name a string, which byName
 * and the page can rely on.
 */
function taskLists(): FavoriteThing[] {
  const containers = inject(TaskContainersService);
  return containers.all
    .filter(({ taskContainer }) => taskContainer.favorite)
    .map((wrapper) => ({ wrapper, id: wrapper.taskContainer.id }))
    .map(({ wrapper, id }) => ({
      id,
      idName: "taskContainerId",
      name: containers.nameOf(id) ?? "",
      kind: t("favorites.label.task_list"),
      icon: mdiCheckCircle,
      marks: () => h(VlCount, { count: wrapper.badges?.sum }),
      open: () => void inject(NavigationService).navigateToTaskContainer(id),
      href: linkTo("taskContainer", id),
      showMenu: menuOf(containers.nameOf(id) ?? "", () => containers.markAsFavorite(wrapper)),
    }));
}

/**
 * The definitions carry the favourite mark themselves, without a wrapper around them. Each has an
 * address, so it can also be opened in a new tab.
 */
function dispatches(): FavoriteThing[] {
  const definitions = inject(DispatchDefinitionsService);
  return definitions.all
    .filter(({ favorite }) => favorite)
    .map((definition) => ({
      id: definition.id,
      idName: "dispatchDefinitionId",
      name: definitions.nameOf(definition),
      kind: t("favorites.label.document"),
      icon: mdiFileExportOutline,
      open: () =>
        void inject(NavigationService).navigateToDocumentDispatchDefinition(definition.id),
      href: linkTo("documentDispatchDefinition", definition.id),
      showMenu: menuOf(definitions.nameOf(definition), () =>
        definitions.markDocumentDispatchDefinitionAsFavorite(definition),
      ),
    }));
}

/**
 * The template gives id, name and icon, while the marks and the toggle need the whole wrapper;
 * that is why both are carried along. The icon follows the type of the template.
 */
function forms(): FavoriteThing[] {
  const service = inject(FormTemplatesService);
  return service
    .getCachedFormTemplateWrappers()
    .filter(({ formTemplate }) => formTemplate.favorite)
    .map((wrapper) => ({ wrapper, template: wrapper.formTemplate }))
    .map(({ wrapper, template }) => ({
      id: template.id,
      idName: "formTemplateId",
      name: service.nameOf(template),
      kind: t("favorites.label.form"),
      icon: FORM_ICONS[template.type],
      marks: () => h(FormMarks, { wrapper }),
      open: () => void inject(NavigationService).navigateToFormTemplate(template.id),
      href: linkTo("formTemplate", template.id),
      showMenu: menuOf(service.nameOf(template), () => service.markFormTemplateAsFavorite(wrapper)),
    }));
}

/**
 * The id goes by a plural name in the address here, unlike with the other kinds: calendarIds.
 * There is no href, so a calendar offers no new tab.
 */
function calendars(): FavoriteThing[] {
  const cache = inject(CalendarCacheService);
  return cache
    .getCachedCalendars()
    .filter(({ favorite }) => favorite)
    .map((calendar) => ({
      id: calendar.id,
      idName: "calendarIds",
      name: cache.nameOf(calendar),
      kind: t("favorites.label.calendar"),
      icon: mdiCalendarMonth,
      open: () => void inject(NavigationService).navigateToCalendar(calendar.id),
      showMenu: menuOf(cache.nameOf(calendar), () => cache.markCalendarAsFavorite(calendar)),
    }));
}

/**
 * A map that has the location of users enabled gets the icon with a person on it; the others get
 * the plain map.
 */
function maps(): FavoriteThing[] {
  const cache = inject(MapCacheService);
  return cache
    .getCachedMaps()
    .filter(({ favorite }) => favorite)
    .map((map) => ({
      id: map.id,
      idName: "mapId",
      name: cache.nameOf(map),
      kind: t("favorites.label.map"),
      icon: map.userLocationEnabled ? mdiMapMarkerAccount : mdiMap,
      open: () => void inject(NavigationService).navigateToMap(map.id),
      href: linkTo("map", map.id),
      showMenu: menuOf(cache.nameOf(map), () => cache.markMapAsFavorite(map)),
    }));
}

/**
 * A link is listed when the person or the company has marked it. If both have, the company wins:
 * with favorite and favoriteCompany both true, the thing is locked and showMenu calls
 * markLinkAsFavorite directly instead of opening a menu. Only links can be locked.
 */
function links(): FavoriteThing[] {
  const cache = inject(LinkCacheService);
  return cache
    .getCachedLinks()
    .filter(({ favorite, favoriteCompany }) => favorite || favoriteCompany)
    .map((link) => ({
      id: link.id,
      idName: "linkId",
      name: cache.nameOf(link),
      kind: t("favorites.label.link"),
      icon: mdiLinkVariant,
      picture: () => h(LinkPicture, { link }),
      // Links open through openLink and not through the navigation, so there are no page options
      // to hand on and no href.
      open: () => openLink(link),
      isLocked: link.favoriteCompany,
      showMenu: link.favoriteCompany
        ? () => void cache.markLinkAsFavorite(link)
        : menuOf(cache.nameOf(link), () => cache.markLinkAsFavorite(link)),
    }));
}
