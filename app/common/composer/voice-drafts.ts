import { plain, storedEntry } from "@/base/storage/stored-entry";
import type { DeviceFile } from "@/device/bridge";

/** What somebody has said and not sent yet, by the group for which it is. */
const recordings = storedEntry<Record<string, DeviceFile>>("newVoiceMessage");

export const hasVoiceDrafts = () => Object.keys(plain(recordings.value) ?? {}).length > 0;

export const voiceDraftFor = (groupId: string) => plain(recordings.value?.[groupId]);

export function keepVoiceDraft(groupId: string, recording: DeviceFile): void {
  recordings.value ??= {};
  recordings.value[groupId] = recording;
}

export function dropVoiceDraft(groupId: string): void {
  if (recordings.value) delete recordings.value[groupId];
}
