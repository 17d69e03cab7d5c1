/** 75.4 seconds are "01:15". */
export function formatTime(seconds: number): string {
  // Media elements report NaN or Infinity while a length is unknown.
  if (!Number.isFinite(seconds)) return "00:00";
  // Minutes run past 59: 3675 seconds give "61:15".
  return [seconds / 60, seconds % 60]
    .map((part) => String(Math.floor(part)).padStart(2, "0"))
    .join(":");
}
