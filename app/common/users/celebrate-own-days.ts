import dayjs from "dayjs";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { wait } from "@/base/utils/wait";
import { inject } from "@/registry";
import type { User } from "./user";

/** The first screen stands by then. */
const DELAY = 3000;
/** So long a greeting can be read. */
const GREETING = 5000;

let hasCelebrated = false;

/** Greets people on their birthday and on other days that the company has chosen, once a start. */
export function celebrateOwnDays(user: User): void {
  if (!hasCelebrated) setTimeout(() => void celebrate(user), DELAY);
}

async function celebrate(user: User): Promise<void> {
  const fields = inject(AppSystemService)
    .getUserProfileCustomFields()
    .filter(({ type, notification }) => type === "date" && notification?.show)
    .filter(({ customFieldId }) => isAnniversary(user[`custom${customFieldId}`]));
  if (hasCelebrated || fields.length === 0) return;
  hasCelebrated = true;
  const { ParticlesService } = await import("@/ui/celebrations/particles.service");
  const effects = inject(ParticlesService);
  // One after the other: of two at once, the second would end the first.
  for (const { notification, emoji } of fields) {
    const { effect, text } = notification!;
    await Promise.all([effects.showEffect(effect, text, emoji), wait(GREETING)]);
  }
}

/** In a year without a 29th of February, the 28th stands in. */
function isAnniversary(date?: string): boolean {
  const today = dayjs();
  return Boolean(date) && dayjs(date).year(today.year()).isSame(today, "day");
}
