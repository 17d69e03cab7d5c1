import { CallbackList } from "@/base/events/callback-list";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { Config } from "@/config";
import { classifyScreen, type ScreenDimensions } from "./screen-dimensions";

/**
 * Follows the size of the window. Screens read it from `Config.ScreenDimensions`, which redraws
 * them; who has to do something when it changes registers a callback.
 */
export class VlScreenDimensionsService {
  private readonly callbacks = new CallbackList<ScreenDimensions>();

  constructor() {
    this.measure();
    addEventListener("resize", () => this.measure());
  }

  /** Calls now and after every change of size, until the answered function is called. */
  onInitAndResize(callback: (screen: ScreenDimensions) => void): () => void {
    const end = this.callbacks.add(callback);
    callback(Config.ScreenDimensions);
    return end;
  }

  /** As `onInitAndResize`, for one element. */
  onInitAndResizeElement(
    element: HTMLElement,
    callback: (width: number, height: number) => void,
  ): () => void {
    const observer = new ResizeObserver(() => callback(element.offsetWidth, element.offsetHeight));
    observer.observe(element);
    return () => observer.disconnect();
  }

  /** How many pixels the phone's own signs take at the top of the page. */
  calculateSafeAreaInsetTopValue(): number {
    return readInset("--vlSafeAreaTop");
  }

  calculateSafeAreaInsetBottomValue(): number {
    return readInset("--vlSafeAreaBottom");
  }

  private measure(): void {
    const { clientWidth, clientHeight } = document.documentElement;
    const screen = Config.ScreenDimensions;
    if (clientWidth === screen.width && clientHeight === screen.height) return;
    Object.assign(screen, classifyScreen(clientWidth, clientHeight, readTextSize()));
    if (clientWidth === 0 || clientHeight === 0) {
      vlRemoteLogger.error(
        `VlScreenDimensionsService: Error getting screen dimensions, screen width: ${clientWidth}, height: ${clientHeight}`,
      );
      return;
    }
    this.callbacks.call(screen);
  }
}

/** 1 unless the person has set another in the browser. The widths in the style sheets follow it, too. */
function readTextSize(): number {
  return parseFloat(getComputedStyle(document.documentElement).fontSize) / 16 || 1;
}

function readInset(variable: string): number {
  const value = getComputedStyle(document.documentElement).getPropertyValue(variable);
  return Math.max(0, parseInt(value) || 0);
}
