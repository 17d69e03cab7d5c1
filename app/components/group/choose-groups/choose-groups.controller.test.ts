/*
 * Takes one dialog through choosing, searching and sending, with its services provided as small
 * objects over one shared list of wrappers. They have to be provided before the controller is
 * created, because its fields inject the cache and the notifications at once. The send function
 * fails first and succeeds afterwards, which shows that a failed attempt keeps both the choice and
 * the dialog.
 */
import { expect, test, vi } from "vitest";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ChooseGroupsController } from "./choose-groups.controller";

/**
 * An id that begins with "c" makes the group rapid, and the controller lists those as chats.
 */
const wrapper = (id: string, displayName: string, more?: object) =>
  ({ group: { id, rapid: id.startsWith("c") }, displayName, ...more }) as GroupWrapper;

test("a message goes to groups and people, and what was chosen before stays chosen", async () => {
  const known = [
    wrapper("g1", "Works council"),
    wrapper("g2", "Drivers"),
    wrapper("g3", "Notices", { isCurrentUserNotAllowedToWriteMessages: true }),
    wrapper("c1", "Boateng, Kwame"),
  ];
  provide(GroupCacheService, {
    getGroupWrappers: () => known,
    getGroupWrapper: (id) => known.find(({ group }) => group.id === id),
  });
  provide(NotificationFactory, { showWithSpinner: () => undefined, hide: () => undefined });
  // The controller keeps only ids and looks the wrappers up when it sends, so a new chat has to be
  // in the list as well.
  provide(GroupChangesService, {
    startDirectMessage: async () => (known.push(wrapper("c2", "Okafor, Tom")), known.at(-1)!),
  });
  const close = vi.fn();
  const send = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true);
  const parameters = { filterGroupsWithoutWriteMessagePermission: true, send };
  const vm = new ChooseGroupsController(parameters, close);
  const names = (wrappers: GroupWrapper[]) => wrappers.map(({ displayName }) => displayName);

  expect(names(vm.groups)).toEqual(["Drivers", "Works council"]);
  vm.toggle(vm.groups[0]!);
  vm.toggle(vm.chats[0]!);
  // The second tap undoes the first, so this chat must be missing from the targets below.
  vm.toggle(vm.chats[0]!);
  await vm.choosePerson("tom");
  expect([vm.searchInput, names(vm.chats)]).toEqual(["Okafor, Tom", ["Okafor, Tom"]]);

  // What could not be sent is still there for another try.
  expect(await vm.send("<p>Look</p>")).toBe(false);
  expect(close).not.toHaveBeenCalled();
  expect(await vm.send("<p>Look</p>")).toBe(true);
  expect(close).toHaveBeenCalledOnce();
  const [targets, comment] = send.mock.lastCall!;
  expect([names(targets), comment]).toEqual([["Drivers", "Okafor, Tom"], "<p>Look</p>"]);
});
