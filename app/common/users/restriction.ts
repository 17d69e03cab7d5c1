type Id = string;

/** Some people, named one by one or by user groups: who may see, write, own or work on something. */
export interface Restriction {
  userIds: Id[];
  userGroupIds: Id[];
  /** Addresses of people outside the app, where a form goes to them by mail. */
  emails?: string[];
}

/** The back end may leave out a list, or the whole restriction. */
export type StoredRestriction = Partial<Restriction> | null | undefined;

/** The same record with both lists in place, so that an editor can change them. */
export function completeRestriction(stored: StoredRestriction): Restriction {
  const { userIds, userGroupIds } = stored ?? {};
  return Object.assign(stored ?? {}, {
    userIds: userIds ?? [],
    userGroupIds: userGroupIds ?? [],
  });
}

/** Adds an id to a list of a restriction, in which each stands once. */
export function addOnce(ids: Id[], id: Id): void {
  if (!ids.includes(id)) ids.push(id);
}

/** Who may read something, who may write there and who looks after it. */
export const restrictionsOf = ({
  readerRestriction,
  authorRestriction,
  ownerRestriction,
}: Partial<
  Record<"readerRestriction" | "authorRestriction" | "ownerRestriction", StoredRestriction>
>) => [readerRestriction, authorRestriction, ownerRestriction];

/** Everybody whom at least one of them names. */
export function unite(restrictions: readonly StoredRestriction[]): Restriction {
  return {
    userIds: restrictions.flatMap((restriction) => restriction?.userIds ?? []),
    userGroupIds: restrictions.flatMap((restriction) => restriction?.userGroupIds ?? []),
  };
}
