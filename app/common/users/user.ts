import type { TimeOfDay } from "@/ui/date/server-date";

type Id = string;

/** A person, as the back end knows and sends one. */
export interface User {
  id: Id;
  /** The e-mail address with which the person signs in. */
  username: string;
  email?: string;
  /** Also true when the address itself is withheld. */
  emailExists: boolean;
  mobilePhoneNumber?: string;
  /** Also true when the number itself is withheld. */
  mobilePhoneNumberExists: boolean;
  firstname?: string;
  lastname?: string;
  /** Stands for the name where both names are missing. */
  alias?: string;
  language: string;
  /** The language into which the person wants contents translated. */
  languageTranslation?: string;
  timezone: string;
  state: UserState;
  /** Of somebody who has not registered yet: whether the invitation is out. */
  invitationSent: boolean;
  enabled: boolean;
  /** The person has given up the account without help. */
  lockedSelf: boolean;
  admin: boolean;
  superior: boolean;
  blockedByMe: boolean;
  /** Not listed in the directory. */
  notSearchable: boolean;
  /** Signs in through the company's identity provider. */
  outboundAuthenticationEnabled: boolean;
  /** Differs after every change of the record. */
  lastModified: string | number;
  presence?: UserPresence;

  // Only in one's own record
  tosRequired?: boolean;
  /** The terms to accept, sent back as it came. */
  tosVersion?: unknown;
  /** Each entry may arrive as JSON text. */
  frontendProperties?: FrontendProperties;

  /** The value of a profile field, under "custom" and the id of the field. */
  [custom: `custom${string}`]: string | undefined;
}

type UserState = "CONFIRMED" | "INVITED" | "DELETED";

/** What a person has set for the own app, on all devices. */
export interface FrontendProperties {
  accessibility?: {
    showTextToSpeechForRichContent: boolean;
    showTextToSpeechForChatAndComments: boolean;
  };
}

/** When a person wants to be left alone. */
export interface UserPresence {
  pause?: { until: string };
  schedule?: PresenceSchedule;
  /** Others may see how long the absence lasts. */
  detailsEnabled?: boolean;
}

/** The hours of each weekday in which the person can be reached; a day without is a day off. */
export type PresenceSchedule = Partial<Record<Weekday, AvailableHours | null>> & {
  /** Until this moment the schedule makes nobody absent. */
  availableUntil?: string | null;
};

export type Weekday =
  "monday" | "tuesday" | "wednesday" | "thursday" | "friday" | "saturday" | "sunday";

/** From 00:00 until 00:00 is the whole day. */
interface AvailableHours {
  from: TimeOfDay;
  until: TimeOfDay;
}

/** An address under which calendar programs find the person's dates. */
export interface UserCalendarFeed {
  url: string;
  groupEnabled: boolean;
  companyEnabled: boolean;
}
