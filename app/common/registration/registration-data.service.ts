import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import type { LoginName } from "@/common/contact/login-name";
import { inject } from "@/registry";

const ROOT = BaseUrl.registration;

type Id = string;

/** A person who is about to become a member. What the app does not know of goes back unchanged. */
export interface RegistrationRecord {
  id: Id;
  /** What the person will sign in with. */
  username: string;
  /** Whether an address or a number is verified. Without either, the app asks for one. */
  emailExists: boolean;
  mobilePhoneNumberExists: boolean;
  firstname?: string;
  lastname?: string;
  alias?: string;
  /** The value of a profile field, under "custom" and the id of the field. */
  [custom: `custom${string}`]: string | undefined;
}

/** What a company asks for beside the code: the value of one of its profile fields. */
export interface MultiFactorAuthEntry {
  customFieldId: Id;
  value: string;
}

export interface NewRegistration extends LoginName {
  /** Continues the one that a code has opened. */
  registrationId?: Id;
  language: string;
}

/** Somebody whom a member invites, by an address, a number or neither. */
export interface Invitee {
  language: string;
  firstname?: string;
  lastname: string;
  alias: string;
  email?: string;
  mobilePhoneNumber?: string;
  notSearchable: boolean;
  superior?: boolean;
  [custom: `custom${string}`]: string | undefined;
}

/** The calls of the registration service. The answer to the password brings the sign-in token. */
export class RegistrationDataService {
  private readonly http = inject(HttpClient);

  createRegistration(registration: NewRegistration): Promise<unknown> {
    return this.http.post(ROOT, registration);
  }

  confirmCode(code: string, secondFactor?: MultiFactorAuthEntry): Promise<RegistrationRecord> {
    const multiFactorAuth = [secondFactor ?? null];
    return this.http.post(`${ROOT}confirmation/code`, { code, multiFactorAuth });
  }

  updateRegistration(registrationId: Id, record: RegistrationRecord): Promise<unknown> {
    return this.http.put(path`${ROOT}confirmation/${registrationId}`, record);
  }

  updateRegistrationPassword(registrationId: Id, password: string): Promise<unknown> {
    return this.http.post(path`${ROOT}confirmation/${registrationId}/password`, { password });
  }

  /** Where the picture of the new member is sent. */
  imageUpload = (registrationId: Id) => path`${ROOT}confirmation/${registrationId}/image`;

  getInvitationCode(userId: Id): Promise<{ code: string }> {
    return this.http.get(path`${ROOT}confirmation/code/user/${userId}`);
  }

  createAppInvitation(invitee: Invitee): Promise<{ userId: Id; code: string }> {
    return this.http.post(`${ROOT}appinvitation`, { ...invitee, username: invitee.email });
  }

  sendAppInvitationReminder(userId: Id, username?: string): Promise<unknown> {
    return this.http.put(`${ROOT}appinvitation/reminder`, { userId, username });
  }
}
