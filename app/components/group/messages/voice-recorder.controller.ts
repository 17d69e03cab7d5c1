import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { MessagesSenderService } from "@/common/messages/messages-sender.service";
import { Config } from "@/config";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

const TYPE = "audio/mp4";

export const canRecordVoice = () =>
  Config.IsBuildTargetBrowser && "mediaDevices" in navigator && "MediaRecorder" in window;

/** Records a voice message. The microphone is on only while the screen shows that it is. */
export class VoiceRecorderController extends Controller {
  state: "idle" | "asking" | "running" | "recorded" = "idle";
  seconds = 0;
  /** For listening to it before it is sent. */
  src = "";
  private file?: File;
  private stream?: MediaStream;
  private recorder?: MediaRecorder;
  private timer?: ReturnType<typeof setInterval>;

  constructor(private readonly groupId: string) {
    super();
    this.untilEnd(() => this.discard());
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
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      // The person may have left before the browser had its answer.
      if (this.isAsking()) this.record(stream);
      else turnOff(stream);
    } catch (error) {
      if (!this.isAsking()) return;
      this.discard();
      this.explain(error);
    }
  }

  stop(): void {
    this.recorder?.stop();
  }

  send(): void {
    if (!this.file) return;
    void inject(MessagesSenderService).sendFile(this.groupId, this.file, "VOICE", { voice: true });
    this.discard();
  }

  discard(): void {
    this.turnOff();
    if (this.src) URL.revokeObjectURL(this.src);
    this.src = "";
    this.file = undefined;
    this.state = "idle";
  }

  private isAsking(): boolean {
    return this.state === "asking";
  }

  private record(stream: MediaStream): void {
    this.stream = stream;
    const mimeType = MediaRecorder.isTypeSupported(TYPE) ? TYPE : undefined;
    const recorder = new MediaRecorder(stream, { mimeType });
    const parts: Blob[] = [];
    recorder.addEventListener("dataavailable", ({ data }) => parts.push(data));
    // It also stops by itself, when the microphone is unplugged.
    recorder.addEventListener("stop", () => {
      if (this.recorder === recorder) this.keep(parts);
    });
    recorder.start();
    this.recorder = recorder;
    this.seconds = 0;
    this.timer = setInterval(() => this.seconds++, 1000);
    this.state = "running";
  }

  private keep(parts: Blob[]): void {
    this.turnOff();
    this.file = new File(parts, "voice.mp4", { type: TYPE });
    this.src = URL.createObjectURL(this.file);
    this.state = "recorded";
  }

  private turnOff(): void {
    clearInterval(this.timer);
    this.recorder = undefined;
    if (this.stream) turnOff(this.stream);
    this.stream = undefined;
  }

  private explain(error: unknown): void {
    if (error instanceof DOMException && error.name === "NotAllowedError") {
      void inject(VlPopupService).alert(
        t("messages.voicemessage.popover.title.no_permission"),
        t("messages.voicemessage.popover.body.no_permission_webapp"),
        t("common.button.ok_got_it"),
      );
      return;
    }
    vlRemoteLogger.error("MessagesController: Voice message in browser, error: ", error);
    void inject(NotificationFactory).unexpectedError();
  }
}

function turnOff(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
