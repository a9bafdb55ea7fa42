/** What the phone app around the game offers to the pages. In a browser it never gets ready, and offers nothing. */
export interface NativeShell {
  /** 1 once the app has announced itself. */
  ready: 0 | 1;
  /** The device's push token, and the app that it belongs to. */
  token?: string;
  app?: string;
  onReady?: () => void;
  onToken?: (token: string, app: string | undefined) => void;

  /** The pages run inside the app, with its bridge there from the start. */
  inline?: boolean;
  /** The server that the app's pages talk to. */
  host?: string;
  audio?: NativeAudio;
  hideSplash?: () => void;
  exitApp?: () => void;
  /** Switches faster drawing on or off, where the phone has it. */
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
  /** The phone's own forms for letters and text messages, which the player sends or not. */
  mailForm?: (letter: Letter & { to: string }, fail: () => void) => void;
  textForm?: (number: string, text: string, fail: () => void) => void;
  /** Takes a picture, or lets the player choose one, and gives it as JPEG in Base64. */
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

/** A person in the phone's address book, with a number or, where it was asked for those, an e-mail address. */
export interface AddressEntry {
  name: string;
  number: string;
}

type Tell<T> = (answer: T) => void;
type Failed = () => void;

/** The app's way to the people in the phone's address book. */
export interface PhonePlugin {
  /** From 3 on, it writes to them by e-mail, before by text message. */
  version: number;
  /** The country that the phone is set to. */
  locale?(success: Tell<string | undefined>, fail: Failed): void;
  /** The phone's own number. */
  me(success: Tell<string | undefined>, fail: Failed): void;
  /** Those with numbers, as they are dialled from a country: the phone's own, unless another one is named. */
  address(success: Tell<AddressEntry[] | undefined>): void;
  address(countryId: string, success: Tell<AddressEntry[] | undefined>): void;
  /** The same, as they stand there. */
  all?(success: Tell<AddressEntry[] | undefined>): void;
  emails(success: Tell<AddressEntry[]>, fail: Failed): void;
  sms(numbers: string[], names: string[], text: string, success: () => void, fail: Failed): void;
  email(letter: Letter & { to: string[]; bcc: string[] }, success: () => void, fail: Failed): void;
}

export interface CameraRequest {
  source: 'camera' | 'album';
  /** Turns the picture as the camera was held. */
  correctOrientation: boolean;
  /** Lets the player cut it first. */
  allowEdit: boolean;
  saveToAlbum: boolean;
  width: number;
  height: number;
  /** In percent. */
  quality: number;
}

/** What the app places on the framework's root. */
export interface NativeValues {
  /** What led the player to the game: an invitation's token, or a campaign. */
  Referrer?: string;
  amazon?: boolean;
  amazonPushRegId?: string;
  /** Switches purchases off. */
  disableBilling?: boolean;
  /** The store of the phone's maker. An order for what it does not know gives false. */
  InAppStore?: { order(purchaseKey: string, platform: string, payload: { userId: string }): unknown };
  UnityAds?: { showAds(userId: string, success: () => void, fail: () => void): void };
  /** The app's own store of settings. */
  Settings?: { del(key: string): void };
  /** The app's own answer to coming back from the background: it reloads the page. */
  reload?: () => void;
}

/** News from the device, which the app raises on the window as "gc.vod". */
export interface NativeNews {
  key: string;
  value?: unknown;
}

/** Where the pages run, as the app's own runtime says. */
export interface NativeRuntime {
  isNative: boolean;
  platform: string;
}

/** Asks one of the app's services for something. */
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

/** An entry of the phone's address book, as its plug-in gives it. */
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
    /** A window that the app opened for the game has loaded a page. */
    loadstop: Event & { url: string };
    /** The player has closed it. */
    exit: Event;
  }
}

export const contactsPlugin = (): ContactsPlugin | undefined => navigator.contacts;
export const nativeRuntime = (): NativeRuntime | undefined => window.nativeRuntime;
export const nativeCall = (): NativeCall | undefined => window.nativeCall;
