import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { FLIGHTS, fly } from "./flying-things";
import { letRise, type RisingThing } from "./rising-things";

const FADE = 500;
const RISING_TIME = 8000;

const isFlight = (effect: string): effect is keyof typeof FLIGHTS => effect in FLIGHTS;
const isRising = (effect: string): effect is RisingThing =>
  effect === "balloons" || effect === "hearts";

/** Lets something fly over the screen on a day that is worth it. The app can be used beneath it. */
export class ParticlesService {
  private readonly notifications = inject(NotificationFactory);
  /** What is on the screen, by its kind. Each call takes it away. */
  private readonly running = new Map<"flight" | "rising", () => void>();

  /**
   * Resolves when the effect has ended. While one of its kind is there, that one ends and no other
   * begins. Without a language, the greeting is in that of the app.
   */
  async showEffect(
    effect: string,
    greeting?: LanguageContainer,
    emoji?: string,
    language?: string,
  ): Promise<void> {
    if (!isFlight(effect) && !isRising(effect)) return;
    const kind = isFlight(effect) ? "flight" : "rising";
    const end = this.running.get(kind);
    if (end) {
      this.notifications.hide();
      return end();
    }
    this.greet(greeting, emoji, language);
    // Some people feel sick when the screen moves.
    if (matchMedia("(prefers-reduced-motion: reduce)").matches) return;
    const take = isFlight(effect) ? showFlight(effect) : showRising(effect);
    const time = isFlight(effect) ? FLIGHTS[effect].seconds * 1000 : RISING_TIME;
    await new Promise<void>((resolve) => {
      const endThis = () => {
        clearTimeout(timer);
        this.running.delete(kind);
        take();
        resolve();
      };
      const timer = setTimeout(endThis, time);
      this.running.set(kind, endThis);
    });
  }

  private greet(greeting?: LanguageContainer, emoji?: string, language?: string): void {
    const text = inject(VlLanguageService).getLanguageContentViaContainer(greeting, language);
    const words = [emoji, text].filter(Boolean).join(" ");
    if (words) this.notifications.celebrate(words);
  }
}

function showFlight(effect: keyof typeof FLIGHTS): () => void {
  const flight = FLIGHTS[effect];
  const canvas = document.createElement("canvas");
  const take = lay(canvas, "ground" in flight ? flight.ground : undefined);
  const stop = fly(canvas, flight);
  return () => {
    take();
    setTimeout(stop, FADE);
  };
}

function showRising(effect: RisingThing): () => void {
  const overlay = document.createElement("div");
  overlay.id = "effect-animated-elements";
  Object.assign(overlay.style, { display: "flex", flexWrap: "wrap", overflow: "hidden" });
  const take = lay(overlay);
  letRise(overlay, effect);
  return take;
}

/** Over everything, and in nobody's way. */
function lay(element: HTMLElement, background = "none"): () => void {
  Object.assign(element.style, {
    position: "fixed",
    inset: "0",
    zIndex: "3999",
    width: "100%",
    height: "100%",
    background,
    pointerEvents: "none",
    transition: `opacity ${FADE}ms`,
  });
  element.ariaHidden = "true";
  document.body.append(element);
  return () => {
    element.style.opacity = "0";
    setTimeout(() => element.remove(), FADE);
  };
}
