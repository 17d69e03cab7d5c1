/*
 * Searches channels, groups, task lists, form templates, calendars, maps, links and document
 * dispatches for those whose restrictions name a given user group. Each kind pairs its headings
 * and required modules with a loader that brings everything of that kind, restrictions included.
 * `find` runs one loader, keeps what names the group and strips the restrictions, so that callers
 * get a name, a picture or icon and a way to open the editor. `isInUse` runs several kinds at once
 * and reduces them to yes or no. The service keeps no results itself: each `find` calls its loader
 * again.
 */
import {
  mdiCalendarMonth,
  mdiCheckCircle,
  mdiFileExportOutline,
  mdiMap,
} from "@quasar/extras/mdi-v7";
import { h, type VNode } from "vue";
import { sortedByName } from "@/base/language/sort-names";
import type { TextKey } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import ChannelSign from "@/common/channels/channel-sign.vue";
import { DispatchDefinitionsService } from "@/common/document-dispatch/dispatch-definitions.service";
import { FILLED_FORM_ICONS } from "@/common/forms/form-icons";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import GroupPicture from "@/common/groups/group-picture.vue";
import { LinkCacheService } from "@/common/links/link-cache.service";
import LinkPicture from "@/common/links/link-picture.vue";
import { MapCacheService } from "@/common/maps/map-cache.service";
import { TaskContainersService } from "@/common/tasks/task-containers.service";
import { restrictionsOf, type StoredRestriction, unite } from "@/common/users/restriction";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

/** Something that names a user group where it says who may see, write or get it. */
export interface Usage {
  id: string;
  name: string;
  /**
   * One of the headings of its kind. The dialog compares the two by equality, so a usage with a
   * heading from elsewhere would stand under none.
   */
  heading: TextKey;
  icon?: string;
  /** In place of the icon. */
  picture?: () => VNode;
  /** Opens its editor, and answers whether anything may have changed. */
  edit(): Promise<unknown>;
}

/**
 * `heading` may be left out where the kind has a single one, and `find` fills it in.
 * `restrictions` serves the filter there and does not reach the callers.
 */
type Found = Omit<Usage, "heading"> & { heading?: TextKey; restrictions: StoredRestriction[] };

/** What is loaded in one go. */
export interface UsageKind {
  /**
   * Never empty, as `find` takes the first for usages that name none, and the dialog shows the
   * first when loading has failed.
   */
  headings: [TextKey, ...TextKey[]];
  /** One of these modules has to be on. */
  modules?: (keyof TenantProperties)[];
  /** A group that only these use can go. */
  canDoWithout?: true;
  /** All of the company, in the order in which people know them. */
  load(): Promise<Found[]>;
}

/** Finds what a user group is used for. */
export class UsagesOfUserGroupService {
  private readonly modals = inject(VlModalService);

  /**
   * The kinds appear in this order. The loaders are arrow functions because `find` takes `load`
   * out of its kind and calls it on its own, where a plain method would lose `this`. Nothing is
   * loaded before that call.
   */
  private readonly all: UsageKind[] = [
    { headings: ["app-admin-sidemenu.link.label.channels"], load: () => this.loadChannels() },
    {
      headings: ["app-admin-sidemenu.link.label.managed_groups"],
      modules: ["groupEnabled"],
      load: () => this.loadGroups(),
    },
    {
      headings: ["app-admin-sidemenu.link.label.task-containers"],
      modules: ["taskEnabled"],
      canDoWithout: true,
      // `canDoWithout` takes this kind out of `isInUse` alone. It stays in `kinds`, so the dialog
      // still lists the task lists that name the group.
      load: () => this.loadTaskLists(),
    },
    {
      headings: ["common.label.forms", "common.label.campaigns", "common.label.surveys"],
      modules: ["formEnabled", "campaignEnabled", "surveyEnabled"],
      // One loader serves three modules. As soon as one of them is on, the templates are loaded
      // together, and each chooses its heading by its type.
      load: () => this.loadFormTemplates(),
    },
    {
      headings: ["app-admin-sidemenu.link.label.calendars"],
      modules: ["calendarEnabled"],
      load: () => this.loadCalendars(),
    },
    {
      headings: ["app-admin-sidemenu.link.label.maps"],
      modules: ["mapEnabled"],
      load: () => this.loadMaps(),
    },
    { headings: ["app-admin-sidemenu.link.label.links"], load: () => this.loadLinks() },
    {
      headings: ["document-dispatch.navbar.label.document-dispatch"],
      modules: ["documentDispatchEnabled"],
      load: () => this.loadDispatches(),
    },
  ];

  /** Those that the company has. To ask for others would end in the message that they are off. */
  get kinds(): UsageKind[] {
    // Read at each access, so a change of the company's modules counts from the next call on.
    const company = inject(TenantConfigurationService).getTenantProperties();
    // One module that is on is enough: with only `surveyEnabled`, the kind with forms, campaigns
    // and surveys stays. Without `modules`, as for channels and links, the optional call gives
    // undefined and `?? true` keeps the kind.
    return this.all.filter(({ modules }) => modules?.some((name) => company[name]) ?? true);
  }

  /**
   * Rejects when the loader does, so that an empty list means that nothing was found, not that
   * nothing could be loaded.
   */
  async find({ headings, load }: UsageKind, userGroupId: string): Promise<Usage[]> {
    const all = await load();
    // The restrictions of one entry are united first, so it appears once even if several of them
    // name the group. The default heading comes before the spread and gives way to the entry's
    // own: a template of type "survey" keeps "common.label.surveys" and does not end up under
    // forms.
    return all
      .filter(({ restrictions }) => unite(restrictions).userGroupIds.includes(userGroupId))
      .map(({ restrictions: _, ...usage }) => ({ heading: headings[0], ...usage }));
  }

  /** Whether something would be missing the group. Rejects where that cannot be told. */
  async isInUse(userGroupId: string): Promise<boolean> {
    const kinds = this.kinds.filter(({ canDoWithout }) => !canDoWithout);
    // The kinds load side by side, and one failure rejects the whole answer. Callers must not take
    // that for "not in use".
    const found = await Promise.all(kinds.map((kind) => this.find(kind, userGroupId)));
    return found.some((usages) => usages.length > 0);
  }

  private async loadChannels(): Promise<Found[]> {
    const cache = inject(ChannelCacheService);
    const channels = await cache.loadChannelsForAdminRealm();
    // Sorted before wrapping, while `position` can be read from the channel itself.
    return byPosition(channels)
      .map((channel) => cache.wrap(channel))
      .map((wrapper) => ({
        id: wrapper.channel.id,
        name: wrapper.name,
        // A function, not a finished node, as Vue needs a new VNode wherever and whenever one is
        // rendered.
        picture: () => h(ChannelSign, { wrapper, size: "small" }),
        restrictions: restrictionsOf(wrapper.channel),
        // Passes on what the dialog answers. The list of usages is loaded again only if that is
        // truthy.
        edit: () => this.modals.showEditChannel({ channelWrapper: wrapper }),
      }));
  }

  private async loadGroups(): Promise<Found[]> {
    const cache = inject(GroupCacheService);
    const groups = await inject(GroupChangesService).loadGroupsForAdminRealm();
    // Wrapping is awaited here, unlike for channels. One group that cannot be wrapped makes the
    // whole kind fail.
    const wrappers = await Promise.all(groups.map((group) => cache.wrap(group)));
    return byName(
      wrappers.map((groupWrapper) => ({
        id: groupWrapper.group.id,
        name: groupWrapper.group.name,
        picture: () => h(GroupPicture, { wrapper: groupWrapper, size: "small" }),
        restrictions: restrictionsOf(groupWrapper.group),
        // Its settings are saved one by one.
        edit: async () => {
          // The dialog's own answer is dropped. `true` has the usages loaded again after it
          // closes, even if nothing was changed.
          await this.modals.showGroupSettings({ groupWrapper, calledFromAppAdminRealm: true });
          return true;
        },
      })),
    );
  }

  private async loadTaskLists(): Promise<Found[]> {
    const taskContainers = await inject(TaskContainersService).loadForAdminRealm();
    return byName(
      taskContainers.map((taskContainer) => ({
        id: taskContainer.id,
        name: inject(VlLanguageService).getLanguageContentViaContainer(taskContainer.title) ?? "",
        icon: mdiCheckCircle,
        restrictions: [taskContainer.memberRestriction],
        // The container goes to the editor as it was loaded, not just its id.
        edit: () => this.modals.showAddOrEditTaskContainer({ taskContainer }),
      })),
    );
  }

  private async loadFormTemplates(): Promise<Found[]> {
    const service = inject(FormTemplatesService);
    const templates = await service.loadFormTemplatesForAdminRealm();
    return byPosition(templates).map((formTemplate) => {
      const { id, type, recipients, selectRestriction, startRestriction } = formTemplate;
      // The recipients come as several lists under different keys. They become one list, which is
      // empty if there are no recipients, so that a group named in just one of them is found, too.
      const lists = Object.values(recipients ?? {}).flat();
      return {
        id,
        name: service.nameOf(formTemplate),
        heading: `common.label.${type}s` as const,
        icon: FILLED_FORM_ICONS[type],
        restrictions: [
          selectRestriction,
          startRestriction,
          ...lists.map(({ restriction }) => restriction),
        ],
        edit: () => this.modals.showAddOrEditFormTemplate({ formTemplate }),
      };
    });
  }

  /**
   * Sorted by the name that is shown, which `nameOf` gives, and not by a field of the calendar.
   */
  private async loadCalendars(): Promise<Found[]> {
    const cache = inject(CalendarCacheService);
    const calendars = await cache.loadCalendarsForAdminRealm();
    return byName(
      calendars.map((calendar) => ({
        id: calendar.id,
        name: cache.nameOf(calendar),
        icon: mdiCalendarMonth,
        restrictions: restrictionsOf(calendar),
        edit: () => this.modals.showAddOrEditCalendar({ calendar }),
      })),
    );
  }

  private async loadMaps(): Promise<Found[]> {
    const cache = inject(MapCacheService);
    const maps = await cache.loadMapsForAdminRealm();
    return byName(
      maps.map((map) => ({
        id: map.id,
        name: cache.nameOf(map),
        icon: mdiMap,
        restrictions: restrictionsOf(map),
        edit: () => this.modals.showAddOrEditMap({ map }),
      })),
    );
  }

  /**
   * For a link only the restriction of its readers is looked at.
   */
  private async loadLinks(): Promise<Found[]> {
    const cache = inject(LinkCacheService);
    const links = await cache.loadLinksForAdminRealm();
    return byName(
      links.map((link) => ({
        id: link.id,
        name: cache.nameOf(link),
        picture: () => h(LinkPicture, { link }),
        restrictions: [link.readerRestriction],
        edit: () => this.modals.showAddOrEditLink({ link }),
      })),
    );
  }

  private async loadDispatches(): Promise<Found[]> {
    const service = inject(DispatchDefinitionsService);
    const definitions = await service.loadDocumentDispatchDefinitionsForAdminRealm();
    // Stays in the order in which the service answers, while the other loaders sort by name or
    // position.
    return definitions.map((documentDispatchDefinition) => ({
      id: documentDispatchDefinition.id,
      name: service.nameOf(documentDispatchDefinition),
      icon: mdiFileExportOutline,
      restrictions: [documentDispatchDefinition.ownerRestriction],
      edit: () =>
        this.modals.showAddOrEditDocumentDispatchDefinition({ documentDispatchDefinition }),
    }));
  }
}

/**
 * Sorts a copy, so an array that a cache may still hold keeps its order. Equal positions stay as
 * they came.
 */
const byPosition = <T extends { position: number }>(all: T[]) =>
  all.toSorted((one, other) => one.position - other.position);

/**
 * Stands below the class that uses it, which works because the loaders run only after the module
 * has been evaluated.
 */
const byName = (all: Found[]) => sortedByName(all, ({ name }) => name);
