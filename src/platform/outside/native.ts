/** What the phone app offers to the pages. In a browser, `ready` stays 0 and everything else is missing. */
export interface NativeShell {
  /** 1 once the app has reported that it is ready. */
  ready: 0 | 1;
  /** The device's push token, and the app that it belongs to. */
  token?: string;
  app?: string;
  onReady?: () => void;
  onToken?: (token: string, app: string | undefined) => void;

  /** The pages are part of the app, and its functions are available from the start. */
  inline?: boolean;
  /** The server that the app's pages use. */
  host?: string;
  audio?: NativeAudio;
  hideSplash?: () => void;
  exitApp?: () => void;
  /** Switches hardware acceleration on or off, if the phone supports it. */
  hardware?(on: 0 | 1, done: () => void): void;
  deviceId?: (success: (id: string) => void, fail: () => void) => void;
  contacts?: (success: (contacts: unknown) => void, fail: (status: number, error: object) => void) => void;
  emails?: (
    success: (contacts: Contact<string>[]) => void,
    fail: (status: number, error: object) => void,
  ) => void;
  phones?: (
    success: (contacts: Contact<Phone>[]) => void,
    fail: (status: number, error: object) => void,
  ) => void;
  phone?: PhonePlugin;
  /** Open the phone's own forms for emails and text messages. The player decides whether to send them. */
  mailForm?: (letter: Letter & { to: string }, fail: () => void) => void;
  textForm?: (number: string, text: string, fail: () => void) => void;
  /** Takes a picture, or lets the player choose one, and returns it as JPEG in Base64. */
  camera?: (
    request: CameraRequest,
    success: (picture?: string) => void,
    fail: (reason: unknown) => void,
  ) => void;
  /** The app's version, and the campaign through which it was installed. */
  version?: string;
  referrer?: string;
}

interface Letter {
  subject: string;
  body: string;
}

/**
 * A person in the phone's address book. `number` is a phone number or, in the results of `emails`, an email address.
 */
export interface AddressEntry {
  name: string;
  number: string;
}

type Tell<T> = (answer: T) => void;
type Failed = () => void;

/** Access to the phone's address book. */
export interface PhonePlugin {
  /** From version 3 on, invitations are sent by email, before that by text message. */
  version: number;
  /** Returns the country that is set on the phone. */
  locale?(success: Tell<string | undefined>, fail: Failed): void;
  /** Returns the phone's own number. */
  me(success: Tell<string | undefined>, fail: Failed): void;
  /** Returns the people with phone numbers, as they are dialled from a country: the phone's own, or the given one. */
  address(success: Tell<AddressEntry[] | undefined>): void;
  address(countryId: string, success: Tell<AddressEntry[] | undefined>): void;
  /** Returns the same people with their numbers as stored. */
  all?(success: Tell<AddressEntry[] | undefined>): void;
  emails(success: Tell<AddressEntry[]>, fail: Failed): void;
  sms(numbers: string[], names: string[], text: string, success: () => void, fail: Failed): void;
  email(letter: Letter & { to: string[]; bcc: string[] }, success: () => void, fail: Failed): void;
}

export interface CameraRequest {
  source: 'camera' | 'album';
  /** Rotates the picture to match the orientation of the camera. */
  correctOrientation: boolean;
  /** Lets the player crop the picture first. */
  allowEdit: boolean;
  saveToAlbum: boolean;
  width: number;
  height: number;
  /** Percent. */
  quality: number;
}

/** What the app adds to the global object `GC`. */
export interface NativeValues {
  /** How the player came to the game: the token of an invitation, or a campaign. */
  Referrer?: string;
  amazon?: boolean;
  amazonPushRegId?: string;
  /** Disables payments. */
  disableBilling?: boolean;
  /** The phone's app store. `order` returns false for an unknown product. */
  InAppStore?: { order(purchaseKey: string, platform: string, payload: { userId: string }): unknown };
  UnityAds?: { showAds(userId: string, success: () => void, fail: () => void): void };
  /** The app's own settings storage. */
  Settings?: { del(key: string): void };
  /** The app's own handler for its return from the background, which reloads the page. */
  reload?: () => void;
}

/** An event from the device, which the app dispatches on the window as "gc.vod". */
export interface NativeNews {
  key: string;
  value?: unknown;
}

/** The platform on which the pages run, as the app reports it. */
export interface NativeRuntime {
  isNative: boolean;
  platform: string;
}

/** Calls one of the app's services. */
export type NativeCall = (
  success: (answer?: unknown) => void,
  fail: (status?: unknown) => void,
  service: string,
  action: string,
  args: unknown[],
) => void;

export interface NativeAudio {
  preloadFX(id: string, file: string, success: () => void, fail: () => void): void;
  play(id: string): void;
}

export interface Contact<V> {
  name: string;
  vals: V[];
}

export interface Phone {
  val: string;
  type?: string;
}

/** An entry of the phone's address book, as the plug-in returns it. */
export interface PhoneContact {
  name?: { formatted?: string };
  emails?: { value?: string; type?: string }[] | null;
  phoneNumbers?: { value?: string; type?: string }[] | null;
}

export interface ContactsPlugin {
  find(
    fields: string[],
    success: (contacts: PhoneContact[]) => void,
    fail: () => void,
    options: { multiple: boolean },
  ): void;
}

declare global {
  interface Navigator {
    contacts?: ContactsPlugin;
  }
  interface Window {
    nativeRuntime?: NativeRuntime;
    nativeCall?: NativeCall;
    /** The app's newer bridge. */
    GVod?: { version(success: (version?: string) => void): void };
  }
  interface WindowEventMap {
    'gc.vod': CustomEvent<NativeNews>;
    /** A window that the app has opened for the game has loaded a page. */
    loadstop: Event & { url: string };
    /** The player has closed that window. */
    exit: Event;
  }
}

export const contactsPlugin = (): ContactsPlugin | undefined => navigator.contacts;
export const nativeRuntime = (): NativeRuntime | undefined => window.nativeRuntime;
export const nativeCall = (): NativeCall | undefined => window.nativeCall;
