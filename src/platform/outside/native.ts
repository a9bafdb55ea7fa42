/** What the phone app around the game offers to the pages. In a browser, all but the first two stay absent. */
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
  phone?: { version: string };
  audio?: NativeAudio;
  hardware?: unknown;
  hideSplash?: () => void;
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
  /** The app's version, and the campaign through which it was installed. */
  version?: string;
  referrer?: string;
}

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
}

export const contactsPlugin = (): ContactsPlugin | undefined => navigator.contacts;
