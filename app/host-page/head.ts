import { APPEARANCE, readLocalItem } from "@/base/storage/stored-names";
import { addMissingFunctions } from "./add-missing-functions";
import { beginLoading } from "./begin-loading";

/** Stands in the head of the page, and runs before anything else. */
addMissingFunctions();
try {
  beginLoading();
} catch {
  // The app does it itself.
}

/** The page is dark from its first moment, if that was chosen or the system is dark. */
const chosen = readLocalItem<string>(APPEARANCE);
const isDark =
  chosen === "DARK" || (chosen !== "LIGHT" && matchMedia("(prefers-color-scheme: dark)").matches);
document.documentElement.classList.toggle("dark-mode", isDark);
document.querySelector<HTMLMetaElement>("meta[name=color-scheme]")!.content = isDark
  ? "dark"
  : "light";
