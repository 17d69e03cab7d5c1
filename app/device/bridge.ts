import type { BiometricKind, BiometricQuestion } from "./biometrics";
import type { CalendarAccess, DeviceCalendar, DeviceDate, NewDeviceDate } from "./calendar";
import type { PhotoWish } from "./camera";
import type { DeviceContact } from "./contacts";
import type { DeviceEmail } from "./email";
import type { PushPayload, PushRegistration } from "./push";
import type { SharedMessage } from "./sharing";
import type { RatingQuestions, StorePlaces } from "./store-rating";

/** The permissions of Android that the app asks for. */
export type AndroidPermission = "CAMERA" | "READ_CALENDAR" | "WRITE_CALENDAR";

/** A file that is handed over whole. */
export interface DeviceFile {
  name: string;
  dataUrl: string;
}

/**
 * What the phone does for the app. Its web view puts this object into the page before the app's own
 * script runs, and raises "pause", "resume", "active", "online" and "offline" on the document. Only
 * the files of this folder talk to it.
 */
export interface DeviceBridge {
  readonly platform: "ios" | "android";
  /** Resolves when all the rest can be used. */
  readonly ready: Promise<void>;
  readonly facts: { osVersion: string; model: string };

  app: {
    getVersionNumber(): Promise<string>;
    getVersionCode(): Promise<string>;
    /** Android. While somebody listens, the button does nothing else. */
    onBackButton(listener: () => void): void;
    moveToBackground(): Promise<void>;
    /** Also tells of the link that has started the app. */
    onOpenLink(listener: (link: string) => void): void;
  };

  /** Where early versions of the app have kept their small items, the sign-in token among them. */
  oldStorage: {
    getAll(): Promise<Record<string, unknown>>;
    clear(): Promise<void>;
  };

  screen: {
    hideSplash(): void;
    leaveFullScreen(): void;
  };

  statusBar: {
    show(): void;
    hide(): void;
    setBackgroundColor(color: string): void;
    setLightContent(isLight: boolean): void;
  };

  keyboard: {
    readonly isVisible: boolean;
    show(): void;
    hide(): void;
    /** The bar with the arrows and the control that closes a list of choices. */
    setAccessoryBar(isShown: boolean): void;
    setDark(isDark: boolean): void;
    /** Tells how many pixels of the page it is about to cover, counted from below. */
    onWillShow(listener: (height: number) => void): void;
    onWillHide(listener: () => void): void;
  };

  /** Android. */
  permissions: {
    has(permission: AndroidPermission): Promise<boolean>;
    request(permission: AndroidPermission): Promise<boolean>;
  };

  /** By what the phone knows its owner. */
  biometrics: {
    /** Nothing where none is set up. */
    getKind(): Promise<BiometricKind | undefined>;
    /** Answers whether it was the owner. Android pauses the app meanwhile. */
    check(question: BiometricQuestion): Promise<boolean>;
  };

  /** Android phones whose maker keeps apps from running unless their user allows it. */
  autoStart: {
    hasSetting(): Promise<boolean>;
    openSetting(): void;
  };

  push: {
    /** iOS asks its user for permission. */
    register(): Promise<PushRegistration>;
    unregister(): Promise<void>;
    onMessage(listener: (payload: PushPayload) => void): void;
    /** With 0, Android also takes away what it has shown. */
    setBadge(count: number): Promise<void>;
    /** Android. Takes away what the phone shows of a message. */
    clear(notId: string): Promise<void>;
    finish(notId: string): Promise<void>;
  };

  browser: {
    /** Answers whether any app has taken the address. */
    openOutside(address: string): Promise<boolean>;
    /**
     * In the browser view of the phone or, without one, in a plain one, from which Android hands PDF
     * documents on. Resolves when it is closed.
     */
    openOverApp(address: string, colors: { bar?: string; button?: string }): Promise<void>;
    /**
     * In a plain view without the cookies of earlier visits, which shows once a page needs the person.
     * The first address that begins with the return address closes it, and is not loaded. Fails when
     * any other page cannot be loaded.
     */
    openForAnswer(address: string, returnAddress: string): Promise<string | undefined>;
  };

  vibration: {
    /** iOS. The tick that goes with a choice. */
    tick(): void;
    vibrate(milliseconds: number): void;
  };

  sounds: {
    /** By its number among the sounds of the phone. */
    play(sound: number): void;
  };

  clipboard: {
    copy(text: string): Promise<void>;
  };

  camera: {
    /** Whether its owner lets the app use it, for photos and for codes. */
    isAllowed(): Promise<boolean>;
    /**
     * Asks its owner for permission, and fails without. A photo, upright and at most 1536 pixels wide and
     * high, or a video. It is not put among the photos of the phone. Nothing when the person leaves the
     * camera before.
     */
    take(wish: PhotoWish): Promise<DeviceFile | undefined>;
  };

  microphone: {
    /**
     * Records a sound, and keeps the phone awake meanwhile. Asks its owner for permission, for which
     * Android pauses the app.
     */
    start(): Promise<"recording" | "not permitted">;
    /** Ends it. Answers the sound, as an ".m4a" file. */
    stop(): Promise<DeviceFile>;
  };

  scanner: {
    /** Shows what the camera sees until it has read a code. Nothing when the person leaves before. */
    scanQrCode(): Promise<string | undefined>;
  };

  calendar: {
    /** iOS asks its user the first time. */
    isAllowed(access: CalendarAccess): Promise<boolean>;
    list(): Promise<DeviceCalendar[]>;
    find(from: Date, to: Date): Promise<(DeviceDate & { id: string })[]>;
    create(calendarId: string, date: NewDeviceDate): Promise<void>;
    change(id: string, date: DeviceDate): Promise<void>;
    open(date: Date): void;
  };

  contacts: {
    save(contact: DeviceContact): Promise<"saved" | "not permitted">;
  };

  photos: {
    save(dataUrl: string): Promise<"saved" | "not permitted">;
  };

  email: {
    canSend(): Promise<boolean>;
    compose(email: DeviceEmail): Promise<{ isSent?: boolean }>;
  };

  sharing: {
    /** The list of all apps that take such things. Resolves when it is closed. */
    share(content: { text: string; subject: string; file?: DeviceFile }): Promise<void>;
    canShareWith(app: string, message: SharedMessage): Promise<boolean>;
    shareWith(app: string, message: SharedMessage): Promise<void>;
  };

  storeRating: {
    /**
     * Asks whether the person likes the app and, if so, for a rating without leaving it: once, after the
     * app was opened five times. Answers whether somebody who does not like it wants to say why.
     */
    ask(questions: RatingQuestions, store: StorePlaces): Promise<boolean>;
    /** Where people write what they think of the app. */
    openStore(store: StorePlaces): Promise<void>;
  };

  documents: {
    /**
     * Has a file opened by another app, and keeps it under its key where the system may delete it.
     * Android makes a copy for the other app.
     */
    open(file: DeviceFile, key?: string): Promise<void>;
    /** Answers whether the file is still kept. */
    openKept(key: string): Promise<boolean>;
    /** Deletes all kept files, and the copies made for other apps. */
    deleteAll(): Promise<void>;
  };
}

declare global {
  interface Window {
    deviceBridge?: DeviceBridge;
  }
}
