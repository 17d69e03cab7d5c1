import { loadOnce } from "@/base/utils/load-once";

/** The package comes with the first chart. */
export const loadCharts = loadOnce(async () => (await import("./chart-package")).Chart);
