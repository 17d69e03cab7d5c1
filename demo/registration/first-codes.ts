import { FIELD } from "../tenant/profile-fields";
import { makeNewcomer } from "../user/users";
import type { World } from "../world";

/** What lies in the mailbox when the demo starts: one code of each kind. */
export function sendFirstCodes({ registrations, passwordCodes, users }: World): void {
  const member = (username: string) => users.find((user) => user.username === username)!;
  const byEmail = (username: string) => ({ username });

  const ann = { firstname: "Ann", lastname: "Lee", language: "en" };
  registrations.sendCode(makeNewcomer("corvane", ann), undefined, "ABC123");

  const tomas = "tomas@corvane.example";
  registrations.sendCode(member(tomas), byEmail(tomas), "NEW456");

  const anna = "anna@corvane.example";
  registrations.sendCode(member(anna), byEmail(anna), "OLD789");

  const tom = "tom@corvane.example";
  passwordCodes.send(member(tom), byEmail(tom), "KEY246");

  // This company asks for the personnel number too.
  const nils = { firstname: "Nils", lastname: "Holm", language: "en" };
  const baker = makeNewcomer("lindqvist", nils);
  baker[`custom${FIELD.personnelNumber}`] = "10007";
  registrations.sendCode(baker, undefined, "RYE357");
}
