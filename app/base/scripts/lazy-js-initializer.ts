import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject } from "@/registry";

/**
 * Brings scripts of others into the page, such as that of the map service: each once, on first use,
 * and never before the app has started. Packages of our own are imported where they are needed.
 */
export class LazyJsInitializer {
  private readonly update = inject(VlUpdateService);
  private readonly loads = new Map<string, Promise<void>>();

  /** Resolves when the script has run. One that failed is asked for again at the next call. */
  loadJavaScript(id: string, url: string): Promise<void> {
    const present = this.loads.get(id);
    if (present) return present;
    const load = this.started().then(() => insert(id, url));
    this.loads.set(id, load);
    load.catch(() => this.loads.delete(id));
    return load;
  }

  private started(): Promise<void> {
    return new Promise((resolve) => this.update.afterStartup(resolve));
  }
}

function insert(id: string, url: string): Promise<void> {
  const script = document.createElement("script");
  script.id = id;
  script.src = url;
  return new Promise((resolve, reject) => {
    script.onload = () => resolve();
    script.onerror = () => {
      script.remove();
      reject(new Error(`LazyJsInitializer: Error loading ${id}`));
    };
    document.body.append(script);
  });
}
