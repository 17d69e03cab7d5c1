/*
 * Maps each account state that can be filtered by to its label and its search criteria. A
 * criterion that is left out is not tested: without `invitationSent`, created and invited people
 * both match, and deactivated ones match whatever their state.
 */
import type { TextKey } from "@/base/language/texts";
import type { UserCriteria } from "./user-data.service";

interface StateFilter {
  label: TextKey;
  criteria: Pick<UserCriteria, "state" | "invitationSent" | "enabled">;
}

/** How far somebody has come with the app, and what to ask the back end for. */
export const USER_STATE_FILTERS = {
  user_state_created: {
    label: "common.label.user_created",
    criteria: { state: "INVITED", invitationSent: false, enabled: true },
  },
  user_state_invited: {
    label: "common.label.invited",
    criteria: { state: "INVITED", invitationSent: true, enabled: true },
  },
  user_state_created_or_invited: {
    label: "common.label.user_created_or_invited",
    criteria: { state: "INVITED", enabled: true },
  },
  user_state_confirmed: {
    label: "common.label.registered",
    criteria: { state: "CONFIRMED", enabled: true },
  },
  user_state_deactivated: { label: "common.label.deactivated", criteria: { enabled: false } },
} satisfies Record<string, StateFilter>;

/**
 * `satisfies` checks the entries but keeps their literal keys, so this is a union of the names and
 * not plain `string`.
 */
export type UserStateFilter = keyof typeof USER_STATE_FILTERS;
