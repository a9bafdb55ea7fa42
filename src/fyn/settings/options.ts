import { GC } from '../../core/gc.ts';
import { isText, serverText, string } from '../../core/strings.ts';
import { theStaticVars } from '../../vod/staticVars.ts';
import type { UserSettings } from '../api/endpoints/account.ts';
import { fyn } from '../fyn.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { type DeviceSettings, getStaticVars, setStaticVar } from '../ui/screen/deviceSettings.ts';
import './texts.ts';

/** A setting that is on or off. */
export interface Option {
  id: string;
  text: string;
  on: boolean;
  /** Saves the new state. */
  set: (on: boolean, failed: () => void) => void;
}

/** Prefix of the settings for push notifications. The value 1 turns a notification off. */
const PUSH = 'PushNotify';

type Switches = Pick<
  DeviceSettings,
  'audio' | 'timer' | 'regularFeed' | 'superFeed' | 'vorev' | 'snow' | 'hw' | 'heirloom'
>;

/** Returns the options that are stored on this device, with their default values. */
export function gameOptions(heirlooms: boolean, callback: (options: Option[]) => void): void {
  const defaults: Switches = {
    audio: 1,
    timer: 1,
    regularFeed: 0,
    superFeed: 0,
    vorev: 1,
    ...(fyn.user.isVIP && { snow: 1 }),
    ...(GC.native.hardware && { hw: 1 }),
    ...(heirlooms && { heirloom: 0 }),
  };
  getStaticVars((settings) => {
    const keys = Object.keys(defaults) as (keyof Switches)[];
    callback(
      keys.map((id) => ({
        id,
        text: textOf(id),
        on: Boolean(settings[id] ?? defaults[id]),
        set: (on) => {
          setStaticVar(id, on ? 1 : 0);
          if (!theStaticVars.lasting) smokeySimple(string('bodyNotKept'));
          if (id === 'hw') GC.native.hardware?.(on ? 1 : 0, () => {});
        },
      })),
    );
  });
}

interface PendingSwitch {
  on: boolean;
  failed: () => void;
  /** The API client that has sent the change. Responses for an earlier session never arrive. */
  session: object;
  /** True until the server has confirmed the change. If the player leaves and comes back, they see their choice. */
  isOpen: boolean;
}

/** The player's latest choice for each switch. */
const pendingSwitches = new Map<string, PendingSwitch>();

function pendingSwitch(id: string): PendingSwitch | undefined {
  const pending = pendingSwitches.get(id);
  return pending?.session === fyn.api ? pending : undefined;
}

export interface ServerOptions {
  push: Option[];
  user: Option[];
}

/** Returns all options that the server stores for the account. */
export function serverOptions(settings: UserSettings): ServerOptions {
  const options = Object.keys(settings).map((id): Option => {
    const pending = pendingSwitch(id);
    const set: Option['set'] = (on, failed) => {
      const latest = { on, failed, session: fyn.api, isOpen: true };
      pendingSwitches.set(id, latest);
      send(id, latest);
    };
    return { id, text: textOf(id), on: pending?.isOpen ? pending.on : isOn(id, settings), set };
  });
  return { push: options.filter(isPush), user: options.filter((option) => !isPush(option)) };
}

function send(id: string, { on }: PendingSwitch): void {
  const settled = (isSaved: boolean): void => {
    const pending = pendingSwitch(id);
    // The player has changed the switch again. That request may have overtaken this one, so it is repeated.
    if (pending && pending.on !== on) return send(id, pending);
    if (!pending?.isOpen) return;
    pending.isOpen = false;
    if (isSaved) return smokeySimple(string('bodyUpdated'));
    pendingSwitches.delete(id);
    pending.failed();
  };
  const failed = (): void => settled(false);
  // The response may have been lost, so the saved value is loaded.
  const checkSaved = (): void =>
    fyn.api.getUserSettings((stored) => settled(isOn(id, stored) === on), failed);
  fyn.api.putUserSetting(id, on === isPush({ id }) ? 0 : 1, () => settled(true), checkSaved);
}

const isPush = ({ id }: Pick<Option, 'id'>): boolean => id.startsWith(PUSH);
const isOn = (id: string, settings: UserSettings): boolean =>
  Boolean(Number(settings[id])) !== isPush({ id });

function textOf(id: string): string {
  const key = [`set_${id}`, `set_${id.replace(PUSH, '')}`].find(isText);
  return key ? serverText(key) : id;
}
