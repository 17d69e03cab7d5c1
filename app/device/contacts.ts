import { onDevice } from "./platform-ready";

/** One entry of the phone's address book. */
export interface DeviceContact {
  familyName: string;
  note: string;
  workEmail?: string;
  workPhone?: string;
  url: string;
}

/** Answers whether the app may write into the address book. */
export async function saveDeviceContact(contact: DeviceContact): Promise<boolean> {
  return (await onDevice(({ contacts }) => contacts.save(contact))) === "saved";
}
