import { onScopeDispose, watch } from "vue";
import { ScrollUtilService } from "@/base/screen/scroll-util.service";
import { LazyJsInitializer } from "@/base/scripts/lazy-js-initializer";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BASE_CONFIG, Config } from "@/config";
import { Live } from "@/live";
import { inject } from "@/registry";
import { ModalEngineService } from "@/ui/modal/modal-engine.service";
import { hasUnsavedChanges } from "@/ui/navigation/ask-before-leaving";

/** What the script of the help centre puts into the page. */
interface HelpCentreWidget {
  show(): void;
  hide(): void;
  update(settings: WidgetSettings): void;
}

interface WidgetSettings {
  color: string;
  verticalOffset: string;
  horizontalPosition: "right";
  verticalPosition: "bottom";
}

declare global {
  interface Window {
    helpCentre?: HelpCentreWidget;
  }
}

/**
 * The help centre is an outside service that floats in a corner of the administration. A build without
 * its address and key has none, and phones have no room for it.
 */
export class HelpCenterService extends Live {
  private readonly modals = inject(ModalEngineService);
  private readonly scroll = inject(ScrollUtilService);
  private readonly theme = inject(TenantConfigurationService).theme;
  /** Screens that need the corner for themselves. */
  private readonly hidingIds: string[] = [];

  showHelpCenter(id: string): void {
    const index = this.hidingIds.indexOf(id);
    if (index >= 0) this.hidingIds.splice(index, 1);
  }

  hideHelpCenter(id: string): void {
    if (!this.hidingIds.includes(id)) this.hidingIds.push(id);
  }

  /** Loads it, and shows it as long as the screen that is being set up is there. */
  async accompanyScreen(): Promise<void> {
    const { helpCentreScriptUrl: address, helpCentreKey: key } = BASE_CONFIG.settings;
    if (!address || !key || Config.OS.isMobile) return;
    let hasEnded = false;
    let end = () => {
      hasEnded = true;
    };
    onScopeDispose(() => end());
    const script = new URL(address);
    script.searchParams.set("key", key);
    // Without it, nothing is missing but the help.
    await inject(LazyJsInitializer)
      .loadJavaScript("help-centre-widget", script.href)
      .catch(() => undefined);
    const widget = window.helpCentre;
    if (!widget || hasEnded) return;
    const stops = [
      watch(
        () => this.theme.primaryColor,
        (color) => widget.update(settingsWith(color)),
        { immediate: true },
      ),
      watch(
        () => this.isFree,
        (isFree) => (isFree ? widget.show() : widget.hide()),
        { immediate: true },
      ),
    ];
    end = () => {
      for (const stop of stops) stop();
      widget.hide();
    };
  }

  /** Whether nothing else needs its corner. */
  private get isFree(): boolean {
    return !(
      this.hidingIds.length ||
      this.scroll.isScrolledDown ||
      this.modals.isModalDialogOpen() ||
      hasUnsavedChanges()
    );
  }
}

function settingsWith(color: string): WidgetSettings {
  return {
    color,
    verticalOffset: "15px",
    horizontalPosition: "right",
    verticalPosition: "bottom",
  };
}
