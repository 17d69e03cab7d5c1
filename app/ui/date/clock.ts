import dayjs, { type Dayjs } from "dayjs";
import { computed, shallowRef } from "vue";

const minutes = shallowRef(0);
const day = computed(() => thisMinute().format("YYYY-MM-DD"));

/** Pages also hide when they are left: nothing is drawn anew then. */
const tick = () => document.hidden || minutes.value++;
setInterval(tick, 60_000);
// Phones and sleeping computers stop their timers: whoever comes back may do so on another day.
for (const event of ["resume", "visibilitychange"]) document.addEventListener(event, tick);

/** The present time, for what must be drawn anew every minute. */
export function thisMinute(): Dayjs {
  void minutes.value;
  return dayjs();
}

/** The present time, for what must be drawn anew only when the day is over. */
export function today(): Dayjs {
  void day.value;
  return dayjs();
}
