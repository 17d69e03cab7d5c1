import { nameOfWindow, otherOpenWindows } from "@/base/storage/open-windows";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject } from "@/registry";
import { type ChatMessage, isUnsaved } from "./message";

interface UnsavedMessage {
  groupId: string;
  message: ChatMessage;
  /** The window that is sending it. */
  sender?: string;
}

/** What the back end has not got yet is nowhere else. By the sign of the message. */
const unsavedMessages = storedEntry<Record<string, UnsavedMessage>>("unsavedMessages");

/** A recording that was made in the very moment in which its page went is lost. */
const all = () =>
  Object.values(plain(unsavedMessages.value) ?? {}).filter(
    ({ message: { localFile } }) => !localFile || localFile instanceof File,
  );

/** What was written in a group that is gone cannot be sent any more. */
export const hasUnsavedMessages = () =>
  all().some(({ groupId }) => inject(GroupCacheService).existsCachedGroup(groupId));

/** What no other window is sending. */
async function allLeft(): Promise<UnsavedMessage[]> {
  if (all().length === 0) return [];
  const windows = await otherOpenWindows();
  return all().filter(({ sender }) => !sender || !windows.has(sender));
}

export async function leftUnsavedOf(groupId: string): Promise<ChatMessage[]> {
  const left = (await allLeft()).filter((unsaved) => unsaved.groupId === groupId);
  return left.map(({ message }) => ({ ...message, state: "error" }));
}

/** A page that was closed while it sent something had no time left to say so in the lists of groups. */
export async function markGroupsWithUnsaved(): Promise<void> {
  for (const { groupId } of await allLeft()) {
    const wrapper = inject(GroupCacheService).getGroupWrapper(groupId);
    if (wrapper) wrapper.isMessageSendError = true;
  }
}

export function keepUnsaved(
  groupId: string,
  present: readonly ChatMessage[],
  former: readonly ChatMessage[],
): void {
  // Of what was sent, the back end makes the message: it is still to come.
  const unsaved = present.filter((message) => isUnsaved(message) && message.state !== "sent");
  const signs = new Set(unsaved.map(({ cmId }) => cmId));
  const gone = former.filter((message) => isUnsaved(message) && !signs.has(message.cmId));
  if (unsaved.length + gone.length === 0) return;
  unsavedMessages.value ??= {};
  const kept = unsavedMessages.value;
  for (const message of unsaved) {
    kept[message.cmId] ??= { groupId, message };
    const known = kept[message.cmId]!;
    if (message.state === "sending") known.sender = nameOfWindow();
    else if (known.sender === nameOfWindow()) delete known.sender;
  }
  for (const { cmId } of gone) delete kept[cmId];
}
