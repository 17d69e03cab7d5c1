/*
 * Registers the routes that alter a group, its members and its invitations. Each route names a
 * guard made by `allowed`, which has looked up the group before the handler runs; that is why
 * handlers may write `user!` and `find(…)!`. Changes to the group's data go through `change`, so
 * that the news for members and the announcement go out with them. Hiding and favourites concern
 * one person and go past it.
 */
import type { FastifyReply, FastifyRequest } from "fastify";
import type { Group } from "../../app/common/groups/group";
import type { GroupChanges, GroupRestrictions } from "../../app/common/groups/group-data.service";
import { messagesOf } from "../message/messages";
import type { Service } from "../server";
import type { DemoUser } from "../user/users";
import { groupsOf, without } from "./groups";
import { tellOfMembers } from "./member-news";

interface OfGroup {
  Params: { groupId: string };
}

/** The calls that change a group. */
export const groupChanges: Service = (app, world) => {
  const groups = groupsOf(world);

  const change = (groupId: string, user: DemoUser, changes: Partial<Group>) => {
    // Must be read before the change, since `tellOfMembers` compares the two states.
    const before = groups.find(user, groupId)!;
    const after = groups.change(groupId, user, changes);
    tellOfMembers(world, before, after, user.id);
    announce("GROUP_UPDATED", groupId, user);
    return after;
  };
  const announce = (type: string, groupId: string, { id: lastModifiedBy }: DemoUser) =>
    messagesOf(world).announce(groupId, lastModifiedBy, { type, value: { lastModifiedBy } });

  /** A member who has not registered yet. */
  const findInvitee = (groupId: string, owner: DemoUser, userId: string) => {
    const member = world.user(userId);
    // Three things have to hold: not registered yet, in this very group, and of the owner's
    // company. Otherwise the result is undefined, which both invitation routes answer with 404.
    const isInvited = member?.state === "INVITED" && groups.find(member, groupId);
    return isInvited && member.tenantKey === owner.tenantKey ? member : undefined;
  };

  /** For the members of a group; `isForOwners` leaves out all who don't own it. */
  const allowed = (isForOwners: boolean) => ({
    // Membership is checked first, so a stranger gets the same 404 for an existing group as for a
    // missing one, and only members can get the 403. Once a reply is sent, Fastify does not run
    // the handler.
    preHandler: async (request: FastifyRequest<OfGroup>, reply: FastifyReply) => {
      const user = request.user!;
      const group = groups.find(user, request.params.groupId);
      if (!group) return reply.code(404).send();
      if (isForOwners && !groups.mayChange(user, group)) await reply.code(403).send();
    },
  });
  const forMembers = allowed(false);
  const forOwners = allowed(true);

  for (const path of ["/:groupId", "/admin/:groupId"]) {
    app.put<OfGroup & { Body: GroupChanges & Partial<GroupRestrictions> }>(
      path,
      forOwners,
      async ({ params, user, body }) => change(params.groupId, user!, body),
    );
    app.put<OfGroup>(`${path}/trash`, forOwners, async ({ params, user }) => {
      // Comes before the deletion, while there is still a group to announce it to.
      announce("GROUP_TRASHED", params.groupId, user!);
      groups.delete(params.groupId);
      return {};
    });
  }

  app.put<OfGroup>("/:groupId/hide", forMembers, async ({ params, user }) => {
    groups.mark(params.groupId, user!, "hiddenBy");
    return {};
  });

  app.put<OfGroup & { Body: { favorite: boolean } }>(
    "/:groupId/member/favorite",
    forMembers,
    async ({ params, user, body }) =>
      groups.mark(params.groupId, user!, "favoriteOf", body.favorite),
  );

  app.put<OfGroup & { Body: GroupRestrictions }>(
    "/:groupId/member/restriction",
    forMembers,
    async ({ params: { groupId }, user, body }, reply) => {
      const group = groups.find(user!, groupId)!;
      // Touching the owners takes the right to change the group; for the other lists the right to
      // invite is enough. That is why the guard asks for membership only.
      const isAllowed = body.ownerRestriction
        ? groups.mayChange(user!, group)
        : groups.mayInvite(user!, group);
      return isAllowed ? change(groupId, user!, body) : reply.code(403).send();
    },
  );

  app.delete<{ Params: { groupId: string; userId: string } }>(
    "/:groupId/member/:userId",
    forMembers,
    async ({ params: { groupId, userId }, user }, reply) => {
      const group = groups.find(user!, groupId)!;
      // Members may always take themselves out; removing somebody else takes the right to change
      // the group.
      const isAllowed = userId === user!.id || groups.mayChange(user!, group);
      if (!isAllowed) return reply.code(403).send();
      change(groupId, user!, without(userId, group));
      const member = world.user(userId);
      // Asked afresh, as `without` takes out the person but not their user groups: whoever also
      // belongs through one of those is still in.
      return { currentUserInGroup: Boolean(member && groups.find(member, groupId)) };
    },
  );

  app.put<OfGroup & { Body: { userId: string } }>(
    "/:groupId/invitation/reminder",
    forOwners,
    async ({ params, user, body }, reply) => {
      const invitee = findInvitee(params.groupId, user!, body.userId);
      if (!invitee) return reply.code(404).send();
      const { username, mobilePhoneNumber } = invitee;
      // The user name goes first; the phone number is used only for those without one.
      const sentTo = username ? { username } : { mobilePhoneNumber };
      return world.registrations.remind(invitee, sentTo) ? {} : reply.code(409).send();
    },
  );
  app.get<{ Params: { groupId: string; userId: string } }>(
    "/:groupId/member/:userId/invitation/code",
    forOwners,
    async ({ params: { groupId, userId }, user }, reply) => {
      const invitee = findInvitee(groupId, user!, userId);
      return invitee ? { code: world.registrations.codeOf(invitee) } : reply.code(404).send();
    },
  );

  app.put<OfGroup & { Body: { name: string; color: string } }>(
    "/:groupId/change",
    forOwners,
    async ({ params, user, body: { name, color } }) => {
      const { options } = groups.find(user!, params.groupId)!;
      // The other options are carried over, so only the colour changes. `rapid: false` turns a
      // chat into a named group.
      const changes = { name, rapid: false, options: { ...options, color } };
      change(params.groupId, user!, changes);
      return {};
    },
  );
};
