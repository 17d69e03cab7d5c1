/*
 * Checks where a user group is found to be in use, with loaders that hand out whatever a test has
 * put into one shared object. The helper asks the service for each of its kinds and shortens the
 * answers to "id in heading". The tests tell two questions apart: which things are listed as
 * usages, and which of them make the group count as in use.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { ChannelCacheService } from "@/common/channels/channel-cache.service";
import { DispatchDefinitionsService } from "@/common/document-dispatch/dispatch-definitions.service";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import { LinkCacheService } from "@/common/links/link-cache.service";
import { MapCacheService } from "@/common/maps/map-cache.service";
import { TaskContainersService } from "@/common/tasks/task-containers.service";
import { inject, provide } from "@/registry";
import { UsagesOfUserGroupService } from "./usages-of-user-group.service";

/** What the company has, by kind. */
const things: Record<string, object[]> = {};
/**
 * Looks into the shared object at the time of the call, so tests can fill it after the services
 * were provided. A kind without an entry gives an empty list.
 */
const load = (kind: string) => vi.fn(async () => (things[kind] ?? []) as never[]);
/**
 * Kept in a constant of its own because the last test checks that it was not called.
 */
const loadMaps = load("maps");
let company: Partial<TenantProperties>;

const nameOf = ({ id }: { id: string }) => id;
/**
 * The group looked for stands second, so a comparison with the first id alone would fail.
 */
const named = { userIds: ["u1"], userGroupIds: ["other", "drivers"] };

beforeEach(() => {
  vi.clearAllMocks();
  // The keys are deleted one by one because the loaders hold on to this same object.
  for (const kind of Object.keys(things)) delete things[kind];
  // Sets no property for maps; the last test expects that they are then not loaded.
  company = {
    groupEnabled: true,
    taskEnabled: true,
    surveyEnabled: true,
    calendarEnabled: true,
    documentDispatchEnabled: true,
  };
  provide(TenantConfigurationService, { getTenantProperties: () => company as TenantProperties });
  provide(ChannelCacheService, {
    loadChannelsForAdminRealm: load("channels"),
    wrap: (channel) => ({ channel, name: channel.id }) as never,
  });
  provide(GroupChangesService, { loadGroupsForAdminRealm: load("groups") });
  provide(GroupCacheService, { wrap: async (group) => ({ group }) as never });
  provide(TaskContainersService, { loadForAdminRealm: load("tasks") });
  provide(FormTemplatesService, { loadFormTemplatesForAdminRealm: load("forms"), nameOf } as never);
  provide(CalendarCacheService, { loadCalendarsForAdminRealm: load("calendars"), nameOf });
  provide(MapCacheService, { loadMapsForAdminRealm: loadMaps, nameOf });
  provide(LinkCacheService, { loadLinksForAdminRealm: load("links"), nameOf });
  provide(DispatchDefinitionsService, {
    loadDocumentDispatchDefinitionsForAdminRealm: load("dispatches"),
    nameOf,
  } as never);
});

async function findAll(): Promise<string[]> {
  const service = inject(UsagesOfUserGroupService);
  // The kinds are searched side by side, but Promise.all keeps the order of service.kinds, so the
  // result does not depend on which loader finishes first.
  const found = await Promise.all(service.kinds.map((kind) => service.find(kind, "drivers")));
  return found.flat().map(({ id, heading }) => `${id} in ${heading.split(".").at(-1)}`);
}

test.each([
  { kind: "channels", thing: { readerRestriction: named, ownerRestriction: named } },
  { kind: "groups", thing: { name: "", authorRestriction: named } },
  { kind: "calendars", thing: { ownerRestriction: named } },
  { kind: "links", thing: { readerRestriction: named } },
  { kind: "forms", thing: { type: "survey", selectRestriction: named }, heading: "surveys" },
  {
    kind: "forms",
    thing: { type: "form", recipients: { L1: [], L2: [{ restriction: named }] } },
    heading: "forms",
  },
  { kind: "dispatches", thing: { ownerRestriction: named }, heading: "document-dispatch" },
])("a group that one of the $kind needs is in use, once", async ({ kind, thing, heading }) => {
  // The first thing carries no restriction at all, which also checks that missing ones are coped
  // with.
  things[kind] = [
    { id: "unused", type: "form", name: "" },
    { id: "used", ...thing },
  ];
  // The array has a single entry, so neither "unused" nor a second mention of "used" would pass.
  // Rows without a heading accept any.
  expect(await findAll()).toEqual([expect.stringMatching(`^used in ${heading ?? ""}`)]);
  expect(await inject(UsagesOfUserGroupService).isInUse("drivers")).toBe(true);
});

test("task lists show, and can do without the group; modules that are off are not asked", async () => {
  // Given as Shop before Harbour and expected the other way round, so the result has to be sorted
  // by name.
  things.tasks = ["Shop", "Harbour"].map((name) => ({
    id: name,
    title: { en: name },
    memberRestriction: named,
  }));
  // Here the group is named only as owner of a link, and the link is not listed; the table above
  // has one that names it as reader, which is.
  things.links = [{ id: "link", readerRestriction: null, ownerRestriction: named }];
  expect(await findAll()).toEqual(["Harbour in task-containers", "Shop in task-containers"]);
  // The task lists were found just now, yet they do not make the group count as in use.
  expect(await inject(UsagesOfUserGroupService).isInUse("drivers")).toBe(false);
  expect(loadMaps).not.toHaveBeenCalled();
});
