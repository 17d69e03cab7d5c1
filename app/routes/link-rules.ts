/*
 * Ties the paths of external links to the actions they start. When applyUrlRules finds a path
 * here, it leads to the first screen and runs the action only once that stands and the link's
 * company is loaded.
 */
import { DeeplinkService } from "@/components/external-links/deeplink.service";
import { ExternalLinkService } from "@/components/external-links/external-link.service";
import { inject } from "@/registry";

type Query = Partial<Record<string, string>>;

const links = () => inject(ExternalLinkService);

/**
 * With ?c=12&code=34 the 12 counts; code is read only when c is absent.
 */
const register = ({ c, code }: Query) => links().confirmRegistration(c ?? code);
const resetPassword = ({ c, code }: Query) => links().gotoStateForgotpassword(c ?? code);

/** What the links do that the back end puts into e-mails and text messages, by their paths. */
export const linkRules: Partial<Record<string, (query: Query) => unknown>> = {
  "/c": register,
  "/external/register": register,
  "/external/invitation": register,
  "/external/invitation/smscode": register,
  "/external/target": (query) => inject(DeeplinkService).handleTarget(query),
  "/external/calendar": ({ eventId }) => links().gotoGroupEvent(eventId),
  "/external/calendar/organisation": ({ entryId }) =>
    links().gotoOrganisationCalendarEntry(entryId),
  "/external/form": ({ formId }) => links().gotoForm(formId),
  "/external/document-dispatch-inbox": () => links().gotoDocumentMyDocuments(),
  "/external/forgotpassword": resetPassword,
  "/p": resetPassword,
};
