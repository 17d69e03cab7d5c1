/*
 * Takes one voice message of a group from the question for the microphone to the sent file.
 * start() asks and hands the answer to record(), stop() turns the recording into a draft, and
 * send() or discard() removes that draft. The draft lives outside the controller, under the
 * group's id, and a watcher turns it into the src to listen to, so a later controller of the same
 * group finds it again. Since asking and stopping take time, each continuation first checks
 * whether the step it belongs to still holds.
 */
import { markRaw, watch } from "vue";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { onSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { vlStorage } from "@/base/storage/vl-storage";
import { finishBeforeReload, warnOnReloadPage } from "@/base/utils/leave-page";
import {
  beginVoiceDraft,
  dropVoiceDraft,
  keepVoiceDraft,
  voiceDraftFor,
} from "@/common/composer/voice-drafts";
import { MessageChangesService } from "@/common/messages/message-changes.service";
import { SecurityService } from "@/common/security/security.service";
import { BASE_CONFIG, Config } from "@/config";
import { Controller } from "@/controller";
import { fromFile, toFile } from "@/device/device-file";
import { type Recording, startRecording } from "@/device/microphone";
import { VibrateService } from "@/device/vibrate.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/**
 * Records a voice message. The microphone is on only while the screen shows that it is. What was said waits
 * for whoever comes back, as half-written words do.
 */
export class VoiceRecorderController extends Controller {
  /**
   * There is no step for "recorded": that follows from an idle step with a src, see state.
   */
  private step: "idle" | "asking" | "running" = "idle";
  seconds = 0;
  /** For listening to it before it is sent. */
  src = "";
  /** It was recorded in this visit. Whoever comes back has something else in mind. */
  isNew = false;
  /**
   * Noted when the recording begins, because at a sign-out the user id may be gone before stop()
   * has its file.
   */
  private speaker = "";
  private recording?: Recording;
  private timer?: ReturnType<typeof setInterval>;

  constructor(private readonly groupId: string) {
    super();
    // As when a call comes in. A phone pauses the app also to ask for the microphone: then nothing is
    // recorded yet.
    const pause = () => void this.stop();
    document.addEventListener("pause", pause);
    // The watcher runs at once, to show a draft left from before, and synchronously, so that src
    // and state are right as soon as a draft is kept or dropped. Ending the controller releases
    // the object URL and stops a running recording.
    this.untilEnd(
      warnOnReloadPage(() => this.step === "running"),
      onSignOut(() => {
        // The file exists only after stop() has finished, so the reload waits for that and then
        // for the storage to be written.
        if (this.recording) finishBeforeReload(this.stop().then(() => vlStorage.flush()));
      }),
      () => document.removeEventListener("pause", pause),
      watch(
        () => voiceDraftFor(groupId),
        (recorded) => this.offer(recorded && toFile(recorded)),
        { immediate: true, flush: "sync" },
      ),
      () => this.offer(),
      () => this.beforeLeave(),
    );
  }

  override beforeLeave(): void {
    this.isNew = false;
    // Nothing can be stopped yet while the question is open. Going back to idle makes start() stop
    // the recording when the answer comes.
    if (this.step === "asking") this.step = "idle";
    void this.stop();
  }

  get state(): "idle" | "asking" | "running" | "recorded" {
    // A draft shows only while nothing else goes on: asking and running win over a src.
    return this.step === "idle" && this.src ? "recorded" : this.step;
  }

  get isActive(): boolean {
    return this.state === "running" || this.state === "recorded";
  }

  get duration(): string {
    // 75 seconds give "1:15", and 5 give "0:05".
    return `${Math.floor(this.seconds / 60)}:${String(this.seconds % 60).padStart(2, "0")}`;
  }

  async start(): Promise<void> {
    // A recorded draft blocks a new start as well, so it has to be sent or discarded first.
    if (this.state !== "idle") return;
    this.step = "asking";
    void inject(VibrateService).vibrateShort();
    const security = inject(SecurityService);
    // Must come before the question, which pauses the app on some phones and would otherwise lock
    // it.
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
      // Whoever has left meanwhile is not bothered with an error about a recording he no longer
      // waits for.
      if (!this.isAsking()) return;
      this.discard();
      this.explain(error);
    }
  }

  async stop(): Promise<void> {
    const { recording } = this;
    if (!recording) return;
    clearInterval(this.timer);
    // Cleared before the first await, so that a second call, from a pause or from onEnd, returns
    // early and does not stop the same recording twice.
    this.recording = undefined;
    // Meanwhile it may have been thrown away, and the next one begun.
    const isOver = () => this.step !== "running" || this.recording;
    try {
      const recorded = await fromFile(await recording.stop());
      if (isOver()) return;
      this.step = "idle";
      // Sets off the watcher, which fills src. With the step already idle, the state goes straight
      // to "recorded".
      keepVoiceDraft(this.groupId, recorded, this.speaker);
    } catch (error) {
      if (isOver()) return;
      this.discard();
      this.explain(error);
    }
  }

  send(): void {
    const recorded = voiceDraftFor(this.groupId);
    if (!recorded) return;
    const file = toFile(recorded);
    void inject(MessageChangesService).sendFile(this.groupId, file, "VOICE", { voice: true });
    // Drops the draft without waiting for the sending, so a second press finds nothing to send.
    this.discard();
  }

  discard(): void {
    clearInterval(this.timer);
    // The file is not wanted, but the microphone still has to be turned off. As the step changes
    // too, a stop() that is still waiting keeps no draft.
    void this.recording?.stop();
    this.recording = undefined;
    this.step = "idle";
    dropVoiceDraft(this.groupId);
  }

  private offer(recorded?: File): void {
    // An object URL holds its file in memory until it is revoked, so the old one goes before
    // another takes its place.
    if (this.src) URL.revokeObjectURL(this.src);
    this.src = recorded ? URL.createObjectURL(recorded) : "";
  }

  private isAsking(): boolean {
    return this.step === "asking";
  }

  private record(recording: Recording): void {
    // markRaw keeps Vue from wrapping the device's object in a proxy.
    this.recording = markRaw(recording);
    // A recording that ends by itself goes the same way as one the person stops, and what was said
    // until then becomes a draft.
    recording.onEnd = () => void this.stop();
    this.seconds = 0;
    this.timer = setInterval(() => this.seconds++, 1000);
    this.speaker = inject(UserService).getUserId() ?? "";
    beginVoiceDraft(this.groupId);
    this.isNew = true;
    this.step = "running";
  }

  private explain(error: unknown): void {
    // Only a refused permission can be put right by the person, so it gets instructions and no log
    // entry. Everything else is logged and shown as unexpected.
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

/**
 * The way to the permission differs between the browser, iOS and other phones, and only the iOS
 * text names the app.
 */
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
