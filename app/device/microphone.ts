import type { DeviceBridge } from "./bridge";
import { toFile } from "./device-file";
import { vlPlatformReady } from "./platform-ready";

/** A sound that is being recorded. */
export interface Recording {
  /** Ends it, and answers the sound. */
  stop(): Promise<File>;
  /** Calls when it has ended by itself, as when the microphone was unplugged. */
  onEnd?: () => void;
}

/** By the type that a browser has chosen. */
const EXTENSIONS: Record<string, string> = {
  "audio/mp4": "m4a",
  "audio/webm": "weba",
  "audio/ogg": "ogg",
};
/** The one that plays everywhere comes first. */
const TYPES = Object.keys(EXTENSIONS);

export const canRecord = () =>
  Boolean(window.deviceBridge) || ("mediaDevices" in navigator && "MediaRecorder" in window);

/** Begins when the person has allowed it. Fails with a "NotAllowedError" when not. */
export async function startRecording(): Promise<Recording> {
  const { deviceBridge } = window;
  return deviceBridge ? recordOnDevice(deviceBridge) : recordInBrowser();
}

async function recordOnDevice({ microphone }: DeviceBridge): Promise<Recording> {
  await vlPlatformReady();
  if ((await microphone.start()) === "not permitted") {
    throw new DOMException("The phone does not let the app record", "NotAllowedError");
  }
  return { stop: async () => toFile(await microphone.stop()) };
}

async function recordInBrowser(): Promise<Recording> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const turnOff = () => stream.getTracks().forEach((track) => track.stop());
  try {
    const mimeType = TYPES.find((type) => MediaRecorder.isTypeSupported(type));
    const recorder = new MediaRecorder(stream, { mimeType });
    const parts: Blob[] = [];
    recorder.addEventListener("dataavailable", ({ data }) => parts.push(data));
    const recording: Recording = {
      async stop() {
        if (recorder.state !== "inactive") recorder.stop();
        turnOff();
        await ended;
        const type = recorder.mimeType.replace(/;.*/, "");
        return new File(parts, `voice.${EXTENSIONS[type] ?? "m4a"}`, { type });
      },
    };
    const ended = new Promise<void>((resolve) =>
      recorder.addEventListener("stop", () => {
        resolve();
        recording.onEnd?.();
      }),
    );
    recorder.start();
    return recording;
  } catch (error) {
    turnOff();
    throw error;
  }
}
