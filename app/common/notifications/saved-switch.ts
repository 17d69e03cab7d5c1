import { t, type TextKey } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { Live } from "@/live";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

interface SwitchWords {
  errorBody: TextKey;
  errorTitle: TextKey;
}

const WORDS: SwitchWords = {
  errorBody: "common.notification.body.save_settings_error",
  errorTitle: "common.notification.title.save_settings_error",
};

/** A setting that is saved as soon as it is switched. It goes back when the back end does not take it. */
export class SavedSwitch extends Live {
  isOn = false;
  isSaving = false;

  constructor(
    private readonly save: (isOn: boolean) => Promise<unknown>,
    private readonly words = WORDS,
  ) {
    super();
  }

  /** Answers whether it is saved. */
  async change(isOn: boolean): Promise<boolean> {
    const before = this.isOn;
    this.isOn = isOn;
    this.isSaving = true;
    try {
      await this.save(isOn);
      return true;
    } catch (error) {
      vlRemoteLogger.error("NotificationSettings: Error saving a switch", error);
      this.isOn = before;
      void inject(NotificationFactory).error(t(this.words.errorBody), t(this.words.errorTitle));
      return false;
    } finally {
      this.isSaving = false;
    }
  }
}
