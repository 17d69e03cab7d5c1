import { markRaw } from "vue";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { MessageChangesService } from "@/common/messages/message-changes.service";
import { SecurityService } from "@/common/security/security.service";
import { BASE_CONFIG, Config } from "@/config";
import { Controller } from "@/controller";
import { type Recording, startRecording } from "@/device/microphone";
import { VibrateService } from "@/device/vibrate.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** Records a voice message. The microphone is on only while the screen shows that it is. */
export class VoiceRecorderController extends Controller {
  state: "idle" | "asking" | "running" | "recorded" = "idle";
  seconds = 0;
  /** For listening to it before it is sent. */
  src = "";
  private file?: File;
  private recording?: Recording;
  private timer?: ReturnType<typeof setInterval>;

  constructor(private readonly groupId: string) {
    super();
    // What was said until a call came in waits for whoever comes back. A phone pauses the app also to ask
    // for the microphone: then nothing is recorded yet.
    const leave = () => void this.stop();
    document.addEventListener("pause", leave);
    this.untilEnd(
      () => document.removeEventListener("pause", leave),
      () => this.discard(),
    );
  }

  override beforeLeave(): void {
    this.discard();
  }

  get isActive(): boolean {
    return this.state === "running" || this.state === "recorded";
  }

  get duration(): string {
    return `${Math.floor(this.seconds / 60)}:${String(this.seconds % 60).padStart(2, "0")}`;
  }

  async start(): Promise<void> {
    if (this.state !== "idle") return;
    this.state = "asking";
    void inject(VibrateService).vibrateShort();
    const security = inject(SecurityService);
    security.setAndroidExternalPluginActive(true, true);
    try {
      const recording = await startRecording().finally(() =>
        // Most phones need not ask, and never come back from the question.
        security.setAndroidExternalPluginActive(false),
      );
      // The person may have left before there was an answer.
      if (this.isAsking()) this.record(recording);
      else await recording.stop();
    } catch (error) {
      if (!this.isAsking()) return;
      this.discard();
      this.explain(error);
    }
  }

  async stop(): Promise<void> {
    const { recording } = this;
    if (!recording) return;
    clearInterval(this.timer);
    this.recording = undefined;
    // Meanwhile it may have been thrown away, and the next one begun.
    const isOver = () => this.state !== "running" || this.recording;
    try {
      const file = await recording.stop();
      if (isOver()) return;
      this.file = file;
      this.src = URL.createObjectURL(file);
      this.state = "recorded";
    } catch (error) {
      if (isOver()) return;
      this.discard();
      this.explain(error);
    }
  }

  send(): void {
    if (!this.file) return;
    void inject(MessageChangesService).sendFile(this.groupId, this.file, "VOICE", { voice: true });
    this.discard();
  }

  discard(): void {
    clearInterval(this.timer);
    void this.recording?.stop();
    this.recording = undefined;
    if (this.src) URL.revokeObjectURL(this.src);
    this.src = "";
    this.file = undefined;
    this.state = "idle";
  }

  private isAsking(): boolean {
    return this.state === "asking";
  }

  private record(recording: Recording): void {
    this.recording = markRaw(recording);
    recording.onEnd = () => void this.stop();
    this.seconds = 0;
    this.timer = setInterval(() => this.seconds++, 1000);
    this.state = "running";
  }

  private explain(error: unknown): void {
    if (error instanceof DOMException && error.name === "NotAllowedError") {
      void inject(VlPopupService).alert(
        t("messages.voicemessage.popover.title.no_permission"),
        howToPermit(),
        t("common.button.ok_got_it"),
      );
      return;
    }
    vlRemoteLogger.error("MessagesController: Voice message, error: ", error);
    void inject(NotificationFactory).unexpectedError();
  }
}

function howToPermit(): string {
  if (Config.IsBuildTargetBrowser) {
    return t("messages.voicemessage.popover.body.no_permission_webapp");
  }
  return Config.OS.isIOS
    ? t("messages.voicemessage.popover.body.no_permission_ios", {
        appName: BASE_CONFIG.settings.appName,
      })
    : t("messages.voicemessage.popover.body.no_permission_not_ios");
}
