import { isRecord } from '../../../vod/merge.ts';
import { theStaticVars } from '../../../vod/staticVars.ts';

type Switch = 0 | 1;

/** Settings of this device, shared by all its players. */
export interface DeviceSettings {
  /** The campaign through which the phone app was installed. */
  referrer?: string;
  debug?: Switch;
  /** A phone number that still has to be verified with a code. */
  pin?: string;
  /** A payment by phone that still has to be confirmed with a code. */
  wpin?: string;
  /** Id of the player who has requested these codes. */
  asker?: string;
  /** Set once the introduction has been shown on this device. */
  landed?: Switch;
  sortBy?: string;
  guildtabId?: number;
  /** The steps of the tutorial that are done, joined by ",". */
  tutor?: string;
  /** The steps of the tutorial that the player has skipped, joined by ",". */
  declined?: string;
  /** Id of a player who was asked for a name and gave none. */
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

/** Settings of the phone app: its volume, and how often it has asked for a rating. */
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

/** Passes the stored record itself, not a copy. A new record is stored with its first setting. */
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

/** Reads the app's settings. If there are none, creates them and passes undefined. */
export function configs(callback: (settings?: AppSettings) => void): void {
  theStaticVars.get('fyn', (settings) => {
    if (!settings) theStaticVars.set('fyn', { music: 0, sound: 0 }).save();
    callback(settings);
  });
}
