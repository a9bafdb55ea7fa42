import { isRecord } from '../../../vod/merge.ts';
import { theStaticVars } from '../../../vod/staticVars.ts';

type Switch = 0 | 1;

/** What the game remembers on this device, whoever plays. */
export interface DeviceSettings {
  /** The campaign through which the phone app was installed. */
  referrer?: string;
  debug?: Switch;
  /** A phone number that awaits its code. */
  pin?: string;
  /** A payment by phone that awaits its code. */
  wpin?: string;
  /** Who has asked for those codes. */
  asker?: string;
  /** Whoever has seen what the game is about is not shown it again. */
  landed?: Switch;
  sortBy?: string;
  guildtabId?: number;
  /** The steps of the tutorial that are done, joined by ",". */
  tutor?: string;
  /** Those of them that the player did not care for. */
  declined?: string;
  /** Who has been asked for a name, and gave none. */
  nameless?: string;
  audio?: Switch;
  timer?: Switch;
  regularFeed?: Switch;
  superFeed?: Switch;
  vorev?: Switch;
  snow?: Switch;
  hw?: Switch;
  heirloom?: Switch;
}

/** The app's own record: its volume, and how often it has asked for a rating. */
export interface AppSettings {
  music: number;
  sound: number;
  rate?: number;
}

declare module '../../../vod/staticVars.ts' {
  interface StaticValues {
    fyn5: DeviceSettings;
    fyn: AppSettings;
  }
}

/** Gives the stored record itself. A new one is stored with its first setting. */
export function getStaticVars(callback: (settings: DeviceSettings) => void): void {
  theStaticVars.get('fyn5', (settings) => callback(isRecord(settings) ? settings : {}));
}

export function setStaticVar<K extends keyof DeviceSettings>(key: K, value: DeviceSettings[K]): void {
  change((settings) => {
    settings[key] = value;
  });
}

export function delStaticVar(key: keyof DeviceSettings): void {
  change((settings) => {
    delete settings[key];
  });
}

function change(edit: (settings: DeviceSettings) => void): void {
  getStaticVars((settings) => {
    edit(settings);
    theStaticVars.set('fyn5', settings).save();
  });
}

/** Reads the app's record, and makes one where there is none. The first time, the caller gets nothing. */
export function configs(callback: (settings?: AppSettings) => void): void {
  theStaticVars.get('fyn', (settings) => {
    if (!settings) theStaticVars.set('fyn', { music: 0, sound: 0 }).save();
    callback(settings);
  });
}
