/** The mean of the days around each day: eight before and after it, in long periods a tenth of them. */
export function movingAverage(values: readonly number[]): number[] {
  const { length } = values;
  const reach = Math.max(8, length / 10);
  return values.map((_, index) => {
    const around = values.slice(
      Math.floor(Math.max(0, index - reach)),
      Math.floor(Math.min(length, index + reach + 1)),
    );
    return around.reduce((sum, value) => sum + value, 0) / around.length;
  });
}
