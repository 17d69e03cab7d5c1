import dayjs from "dayjs";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { inject } from "@/registry";
import type { User } from "./user";

/** The first screen stands by then. */
const DELAY = 3000;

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
  for (const { notification, emoji } of fields) {
    void inject(ParticlesService).showEffect(notification!.effect, notification!.text, emoji);
  }
}

/** In a year without a 29th of February, the 28th stands in. */
function isAnniversary(date?: string): boolean {
  const today = dayjs();
  return Boolean(date) && dayjs(date).year(today.year()).isSame(today, "day");
}
