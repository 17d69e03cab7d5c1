/*
 * Describes the menu of the administration as fixed sections of pages, and narrows it to what the
 * company has. The pages are plain data: a text key, an icon, the state to which they lead and,
 * where needed, a kind of form and the tenant property that switches them on. The sections are
 * built once, when the module is loaded. The tenant properties are read anew at each call of
 * offeredAdminMenu, so a menu that was fetched earlier doesn't change with them and has to be
 * asked for again.
 */
import {
  mdiAccountArrowDownOutline,
  mdiAccountArrowUpOutline,
  mdiAccountCircleOutline,
  mdiAccountGroupOutline,
  mdiAccountMultipleOutline,
  mdiApi,
  mdiBullhornOutline,
  mdiCalendarBlankOutline,
  mdiChartBar,
  mdiCheckCircleOutline,
  mdiCogOutline,
  mdiFileExportOutline,
  mdiFormTextbox,
  mdiForumOutline,
  mdiLinkVariant,
  mdiMapOutline,
  mdiMicrosoftWindows,
  mdiPaletteOutline,
  mdiScaleBalance,
  mdiViewDashboardOutline,
} from "@quasar/extras/mdi-v7";
import type { TextKey } from "@/base/language/texts";
import type { StateName } from "@/base/router/app-router";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import type { FormType } from "@/common/forms/form";
import { FORM_ICONS } from "@/common/forms/form-icons";
import { inject } from "@/registry";

/** A page of the administration in its menu. */
export interface AdminPage {
  /**
   * A key and not the text itself: the pages are built once, when the module is loaded, so a
   * finished text would stay in the language of that moment.
   */
  name: TextKey;
  icon: string;
  /**
   * Not unique in the menu: forms, campaigns and surveys share one state and differ by type, so
   * the state alone doesn't tell which of them is open.
   */
  state: StateName;
  /** Of pages that exist once for each kind of form. */
  type?: FormType;
  /** The module of the company to which it belongs. Without one, it is always there. */
  module?: keyof TenantProperties;
}

/**
 * Pages that stand together. Filtering keeps the order of the sections and of their pages, so a
 * page is moved in the menu by moving it in SECTIONS.
 */
interface AdminMenuSection {
  /**
   * Missing for the section with the dashboard, so whoever shows the menu has to cope with a
   * section without a heading.
   */
  title?: TextKey;
  /**
   * The full list in SECTIONS. In what offeredAdminMenu returns, it is a new array with at least
   * one page.
   */
  pages: AdminPage[];
}

/** All pages, as the menu shows them. */
const SECTIONS: AdminMenuSection[] = [
  {
    pages: [
      {
        name: "app-admin-sidemenu.link.label.dashboard",
        icon: mdiViewDashboardOutline,
        state: "app-admin.main.dashboard",
      },
    ],
  },
  {
    title: "app-admin-sidemenu.link.label.statistics",
    pages: [
      {
        name: "app-admin-sidemenu.link.label.statistics-user-engagement",
        icon: mdiChartBar,
        state: "app-admin.main.statistics-user",
      },
      {
        name: "app-admin-sidemenu.link.label.statistics-communication",
        icon: mdiBullhornOutline,
        state: "app-admin.main.statistics-communication",
      },
      {
        name: "app-admin-sidemenu.link.label.statistics-collaboration",
        icon: mdiForumOutline,
        state: "app-admin.main.statistics-collaboration",
      },
    ],
  },
  {
    title: "app-admin-sidemenu.header.label.content",
    pages: [
      {
        name: "app-admin-sidemenu.link.label.channels",
        icon: mdiBullhornOutline,
        state: "app-admin.main.channels",
      },
      {
        name: "app-admin-sidemenu.link.label.managed_groups",
        icon: mdiAccountMultipleOutline,
        state: "app-admin.main.managed-groups",
        module: "groupEnabled",
      },
      {
        name: "app-admin-sidemenu.link.label.task-containers",
        icon: mdiCheckCircleOutline,
        state: "app-admin.main.task-containers",
        module: "taskEnabled",
      },
      templatesPage("form", "common.label.forms"),
      templatesPage("campaign", "common.label.campaigns"),
      templatesPage("survey", "common.label.surveys"),
      {
        name: "app-admin-sidemenu.link.label.calendars",
        icon: mdiCalendarBlankOutline,
        state: "app-admin.main.calendar",
        module: "calendarEnabled",
      },
      {
        name: "app-admin-sidemenu.link.label.maps",
        icon: mdiMapOutline,
        state: "app-admin.main.map",
        module: "mapEnabled",
      },
      {
        name: "app-admin-sidemenu.link.label.links",
        icon: mdiLinkVariant,
        state: "app-admin.main.links",
      },
      {
        name: "document-dispatch.navbar.label.document-dispatch",
        icon: mdiFileExportOutline,
        state: "app-admin.main.document-dispatch",
        module: "documentDispatchEnabled",
      },
    ],
  },
  {
    title: "app-admin-sidemenu.link.label.users",
    pages: [
      {
        name: "app-admin-sidemenu.link.label.user-administration",
        icon: mdiAccountCircleOutline,
        state: "app-admin.main.user-administration",
      },
      {
        name: "common.label.user_groups",
        icon: mdiAccountGroupOutline,
        state: "app-admin.main.user-groups",
      },
      {
        name: "app-admin-sidemenu.link.label.user-profile-custom-fields",
        icon: mdiFormTextbox,
        state: "app-admin.main.user-profile-fields",
      },
      {
        name: "app-admin-sidemenu.link.label.user-import",
        icon: mdiAccountArrowUpOutline,
        state: "app-admin.main.user-import",
      },
      {
        name: "app-admin-sidemenu.link.label.user-export",
        icon: mdiAccountArrowDownOutline,
        state: "app-admin.main.user-export",
      },
      {
        name: "app-admin-sidemenu.link.label.active-directory",
        icon: mdiMicrosoftWindows,
        state: "app-admin.main.active-directory",
      },
    ],
  },
  {
    title: "app-admin-sidemenu.header.label.system",
    pages: [
      {
        name: "app-admin-sidemenu.link.label.app-configuration-design",
        icon: mdiPaletteOutline,
        state: "app-admin.main.configuration-design",
      },
      {
        name: "app-admin-sidemenu.link.label.app-configuration-legal",
        icon: mdiScaleBalance,
        state: "app-admin.main.configuration-legal",
      },
      {
        name: "app-admin-sidemenu.link.label.app-configuration-gateway-api",
        icon: mdiApi,
        state: "app-admin.main.gateway-api",
      },
      {
        name: "app-admin-sidemenu.link.label.app-configuration",
        icon: mdiCogOutline,
        state: "app-admin.main.configuration",
      },
    ],
  },
];

/**
 * Builds the pages that lead to the form templates, one for each kind of form. It has to stay a
 * function declaration: SECTIONS calls it further up while the module is still being loaded, and a
 * const with an arrow function couldn't be used there yet.
 */
function templatesPage(type: FormType, name: TextKey): AdminPage {
  // The kind survey gives surveyEnabled. With as const, the type is made of the possible names and
  // not just string, so a kind of form without such a tenant property doesn't compile.
  const module = `${type}Enabled` as const;
  return { name, icon: FORM_ICONS[type], state: "app-admin.main.form-templates", type, module };
}

/** The pages of the modules that the company has. */
export function offeredAdminMenu(): AdminMenuSection[] {
  // Read here and not beside SECTIONS, because the service would otherwise be needed as soon as
  // the module is imported.
  const company = inject(TenantConfigurationService).getTenantProperties();
  // New section objects are built and SECTIONS stays whole, so a page that is left out now can be
  // back at the next call. A page without a module stays, one with a module only if its property
  // is truthy, so a missing property counts as switched off. With taskEnabled alone, the content
  // section keeps channels, task containers and links. Empty sections can be dropped only after
  // their pages are filtered, otherwise a heading could stand there with nothing below it.
  return SECTIONS.map(({ title, pages }) => ({
    title,
    pages: pages.filter(({ module }) => !module || company[module]),
  })).filter(({ pages }) => pages.length > 0);
}
