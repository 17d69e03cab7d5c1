import { reactive, watch } from "vue";
import { UserService } from "@/base/session/user.service";
import { addLate } from "@/base/storage/left-behind";
import { isSignInOver } from "@/base/storage/sign-in-entries";
import { plain, storedEntry } from "@/base/storage/stored-entry";
import type { DeviceFile } from "@/device/bridge";
import { inject } from "@/registry";

/** What somebody has said and not sent yet, by the group for which it is. */
const recordings = storedEntry<Record<string, DeviceFile>>("newVoiceMessage");
/** The groups for which somebody is speaking. */
const underway = reactive(new Set<string>());

export const hasVoiceDrafts = () =>
  underway.size > 0 || Object.keys(plain(recordings.value) ?? {}).length > 0;

export const voiceDraftFor = (groupId: string) => plain(recordings.value?.[groupId]);

/** Whoever is still speaking is heard out. */
export async function finishedVoiceDraftFor(groupId: string): Promise<DeviceFile | undefined> {
  if (underway.has(groupId)) {
    await new Promise((resolve) => watch(() => underway.has(groupId), resolve, { once: true }));
  }
  return voiceDraftFor(groupId);
}

export function beginVoiceDraft(groupId: string): void {
  underway.add(groupId);
}

/** The sign-in of the speaker may have ended meanwhile, here or in another window. */
export function keepVoiceDraft(groupId: string, recording: DeviceFile, speaker: string): void {
  underway.delete(groupId);
  if (isSignInOver() || inject(UserService).getUserId() !== speaker) {
    addLate(speaker, recordings.name, { [groupId]: recording });
    return;
  }
  recordings.value ??= {};
  recordings.value[groupId] = recording;
}

export function dropVoiceDraft(groupId: string): void {
  underway.delete(groupId);
  if (recordings.value) delete recordings.value[groupId];
}
