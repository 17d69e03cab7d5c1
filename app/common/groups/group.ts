import type { Restriction } from "@/common/users/restriction";

type Id = string;

/** A group, or a chat, as the back end knows and sends one. Its members are all whom a restriction reaches. */
export interface Group {
  id: Id;
  /** Empty for a chat, which is named after its members. */
  name: string;
  /** Rich text. */
  description: string;
  options?: GroupOptions;
  /** It is a chat. */
  rapid: boolean;
  /** Begun for two people: it needs no welcome. */
  one2one?: boolean;
  /** It is looked after in the administration. */
  managed: boolean;
  /** For the signed-in person. */
  favorite: boolean;
  /** Those who may read. */
  readerRestriction: Restriction;
  /** Those who may write, too. */
  authorRestriction: Restriction;
  /** Those who may do everything. All members of a chat stand here. */
  ownerRestriction: Restriction;
  /** Missing where the group has no picture. */
  imageUpdatedAt?: string;
  createdAt: string;
  /** The same moment, in milliseconds. */
  creationDate: number;
  createdBy: Id;
  /** Differs after every change of the record, its members and its picture. */
  lastModified: string;
  lastModifiedBy: Id;
}

export interface GroupOptions {
  /** The number of one of the company's colours; "-1" is none of them. */
  color: string;
  messageCreateByOwnerOnly?: boolean;
  groupInvitationByAnyUser?: boolean;
  eventCreationByAnyUser?: boolean;
}

/** What somebody says of a group that is to be created; the back end knows the rest. */
export type NewGroup = Partial<Group> & Pick<Group, "name" | "rapid" | "ownerRestriction">;
