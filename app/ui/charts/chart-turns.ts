import { untilDrawn } from "@/base/utils/until-drawn";

/** A screen with twenty charts still answers while they appear: one is drawn at a time. */
class ChartTurns {
  private last = Promise.resolve();

  next(): Promise<void> {
    return (this.last = this.last.then(untilDrawn));
  }
}

export const chartTurns = new ChartTurns();
