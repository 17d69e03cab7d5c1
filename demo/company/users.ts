/** A person of a demo company, with what only the back end knows. */
export interface DemoUser {
  id: string;
  tenantKey: string;
  username: string;
  mobilePhoneNumber?: string;
  password: string;
  firstname: string;
  lastname: string;
  roles: ("ADMIN" | "SUPERIOR")[];
  wrongPasswords: number;
  lockedUntil: number;
}

/** All demo accounts share it. It opens nothing outside the demo. */
export const DEMO_PASSWORD = "welcome-2026";

export function makeUsers(): DemoUser[] {
  return [
    person("u1", "Ada", "Berg", { roles: ["ADMIN"] }),
    person("u2", "Samir", "Haddad", { roles: ["SUPERIOR"] }),
    person("u3", "Anna", "Müller", { mobilePhoneNumber: "+491701234567" }),
    person("u4", "Tom", "Okafor"),
  ];
}

function person(
  id: string,
  firstname: string,
  lastname: string,
  more: Partial<DemoUser> = {},
): DemoUser {
  return {
    id,
    tenantKey: "corvane",
    username: `${firstname.toLowerCase()}@corvane.example`,
    password: DEMO_PASSWORD,
    firstname,
    lastname,
    roles: [],
    wrongPasswords: 0,
    lockedUntil: 0,
    ...more,
  };
}
