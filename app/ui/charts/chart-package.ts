import {
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  LinearScale,
  LineController,
  LineElement,
  PieController,
  PointElement,
} from "chart.js";
import dataLabels from "chartjs-plugin-datalabels";

// What other charts need stays out of the built file.
Chart.register(LineController, BarController, PieController);
Chart.register(LineElement, PointElement, BarElement, ArcElement);
Chart.register(CategoryScale, LinearScale, dataLabels);

export { Chart };
