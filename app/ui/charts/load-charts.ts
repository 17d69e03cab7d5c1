import { loadOnce } from "@/base/utils/load-once";

/** The package comes with the first chart, and only what these charts need of it. */
export const loadCharts = loadOnce(async () => {
  const [charts, { default: dataLabels }] = await Promise.all([
    import("chart.js"),
    import("chartjs-plugin-datalabels"),
  ]);
  const { Chart } = charts;
  Chart.register(
    charts.LineController,
    charts.BarController,
    charts.PieController,
    charts.LineElement,
    charts.PointElement,
    charts.BarElement,
    charts.ArcElement,
    charts.CategoryScale,
    charts.LinearScale,
    dataLabels,
  );
  return Chart;
});
