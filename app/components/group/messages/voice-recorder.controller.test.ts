/*
 * Tests the voice recorder against a microphone that answers only when a test says so. Calling
 * start() leaves a question open, and allow() or answer.refuse() settles it, so a test can act in
 * between. The shared isOn tells whether the pretended microphone still runs, which nearly every
 * test compares with the state of the controller. The drafts and their storage are the real
 * modules, so what one controller leaves behind can be picked up by the next.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { dropWritten, takeBack } from "@/base/storage/left-behind";
import { hasVoiceDrafts, voiceDraftFor } from "@/common/composer/voice-drafts";
import { MessageChangesService } from "@/common/messages/message-changes.service";
import { SecurityService } from "@/common/security/security.service";
import type { Recording } from "@/device/microphone";
import { VibrateService } from "@/device/vibrate.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { VoiceRecorderController } from "./voice-recorder.controller";

/** How the person, or the browser, answers the question for the microphone. */
let answer: { allow: (recording: Recording) => void; refuse: (error: Error) => void };
vi.mock("@/device/microphone", () => ({
  startRecording: () =>
    new Promise<Recording>((allow, refuse) => {
      // Handing out both callbacks keeps the promise pending. Without that, nothing could happen
      // between the question and its answer.
      answer = { allow, refuse };
    }),
}));

let isOn: boolean;
const recording: Recording = {
  stop: async () => {
    isOn = false;
    return new File(["x"], "voice.weba", { type: "audio/webm" });
  },
};
/**
 * Turns the microphone on before the promise is settled, as a device would. The controller gets a
 * copy, because it writes its onEnd handler onto the object and the next test must not inherit it.
 */
const allow = () => {
  isOn = true;
  answer.allow({ ...recording });
};
let userId: string | undefined;
const sendFile = vi.fn(async () => undefined);
const alert = vi.fn();
/** Whether the phone's own question may cover the app without locking it. */
let isLockOff: boolean;

beforeEach(() => {
  isOn = false;
  sendFile.mockClear();
  provide(MessageChangesService, { sendFile });
  provide(SecurityService, {
    setAndroidExternalPluginActive: (isActive) => void (isLockOff = isActive),
  });
  userId = "u1";
  provide(UserService, { getUserId: () => userId });
  provide(VibrateService, { vibrateShort: async () => undefined });
  provide(VlPopupService, { alert });
});

// The second send() finds no draft, since the first one dropped it, and so sendFile is called a
// single time.
test("a recording is sent once, as what it is", async () => {
  const voice = new VoiceRecorderController("g1");
  const started = voice.start();
  allow();
  await started;
  expect([voice.state, isOn]).toEqual(["running", true]);
  await voice.stop();
  expect([voice.state, isOn]).toEqual(["recorded", false]);
  voice.send();
  voice.send();
  expect(sendFile.mock.calls).toMatchObject([["g1", { name: "voice.weba" }, "VOICE", {}]]);
});

// The two cases differ in when the person goes. With isEarly the step falls back to idle before
// the answer, and start() itself stops the recording it then gets. Otherwise the recording already
// runs, and discard() has to stop it.
test.each([
  ["leaves while the browser asks", (voice: VoiceRecorderController) => voice.beforeLeave(), true],
  ["throws it away", (voice: VoiceRecorderController) => voice.discard(), false],
])("nothing is recorded once the person %s", async (_, leave, isEarly) => {
  const voice = new VoiceRecorderController("g1");
  const started = voice.start();
  if (isEarly) leave(voice);
  allow();
  await started;
  if (!isEarly) leave(voice);
  expect([voice.state, isOn]).toEqual(["idle", false]);
});

test("what was said waits for whoever comes back to its group, and for nobody else", async () => {
  const voice = new VoiceRecorderController("g1");
  const started = voice.start();
  allow();
  await started;
  // Leaving stops the recording but does not wait for the file, so the state has to be polled
  // before the controller ends.
  voice.beforeLeave();
  await vi.waitFor(() => expect([voice.state, isOn]).toEqual(["recorded", false]));
  voice.end();
  expect(new VoiceRecorderController("g2").state).toBe("idle");
  // A new controller reads the draft of its group at once, in its constructor. That is why g1 is
  // "recorded" from the start while g2 stays "idle".
  const later = new VoiceRecorderController("g1");
  expect([later.state, hasVoiceDrafts()]).toEqual(["recorded", true]);
  later.send();
  expect(sendFile).toHaveBeenCalledOnce();
  expect([later.state, hasVoiceDrafts()]).toEqual(["idle", false]);
});

// In both cases the user id is gone before the recording has stopped. The draft must therefore be
// kept under the speaker noted at the start, and takeBack("u1") shows whether it is there.
test.each([
  ["waits for its speaker when the sign-in ends", false, "voice.weba"],
  ["is gone with a sign-out that drops it", true, undefined],
])("what is being said counts as unsent, and %s", async (_, isDropped, name) => {
  const voice = new VoiceRecorderController("g1");
  const started = voice.start();
  allow();
  await started;
  expect(hasVoiceDrafts()).toBe(true);
  if (isDropped) dropWritten("u1");
  userId = undefined;
  voice.end();
  await vi.waitFor(() => expect(hasVoiceDrafts()).toBe(false));
  takeBack("u1");
  expect(voiceDraftFor("g1")?.name).toBe(name);
});

// Here voice.end() is not called: the sign-out event alone has to stop the microphone and put the
// draft away.
test("what is being said when another window ends the sign-in waits for its speaker, too", async () => {
  const voice = new VoiceRecorderController("g1");
  const started = voice.start();
  allow();
  await started;
  // There, he has dropped what he knew of.
  dropWritten("u1");
  localStorage.setItem("vlTime-signInId", String(Date.now() + 1));
  appEvents.emit("user:sign-out");
  await vi.waitFor(() => expect([hasVoiceDrafts(), isOn]).toEqual([false, false]));
  takeBack("u1");
  expect(voiceDraftFor("g1")?.name).toBe("voice.weba");
});

test("what was said until a call came in waits to be sent", async () => {
  const voice = new VoiceRecorderController("g1");
  const started = voice.start();
  // The lock is held off as soon as start() is called, before any answer, and comes back once
  // there is one.
  expect(isLockOff).toBe(true);
  allow();
  await started;
  expect(isLockOff).toBe(false);
  document.dispatchEvent(new Event("pause"));
  await vi.waitFor(() => expect([voice.state, isOn]).toEqual(["recorded", false]));
  // A second pause finds no running recording, so stop() returns at once and leaves the draft as
  // it is.
  document.dispatchEvent(new Event("pause"));
  expect(voice.state).toBe("recorded");
});

test("a recording that the phone cannot hand over leaves nobody in front of a dead button", async () => {
  const unexpectedError = vi.fn();
  provide(NotificationFactory, { unexpectedError });
  const voice = new VoiceRecorderController("g1");
  const started = voice.start();
  // The recording begins as usual, and it is only its stop() that rejects. The controller then
  // throws the attempt away and reports one unexpected error.
  answer.allow({ stop: () => Promise.reject(new Error("interrupted")) });
  await started;
  await voice.stop();
  expect([voice.state, unexpectedError.mock.calls.length]).toEqual(["idle", 1]);
});

test("who has not allowed it learns how to", async () => {
  const voice = new VoiceRecorderController("g1");
  const started = voice.start();
  // This name of a DOMException is what leads to the explaining popup instead of the general
  // error. The lock must be back on after a refusal, too.
  answer.refuse(new DOMException("", "NotAllowedError"));
  await started;
  expect([voice.state, alert.mock.calls.length, isLockOff]).toEqual(["idle", 1, false]);
});
