import { GC } from '../../core/gc.ts';
import { isText, serverText, string } from '../../core/strings.ts';
import { theStaticVars } from '../../vod/staticVars.ts';
import type { UserSettings } from '../api/endpoints/account.ts';
import { fyn } from '../fyn.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { type DeviceSettings, getStaticVars, setStaticVar } from '../ui/screen/deviceSettings.ts';
import './texts.ts';

/** Something that is on or off. */
export interface Option {
  id: string;
  text: string;
  on: boolean;
  /** Saves the new state. */
  set: (on: boolean, failed: () => void) => void;
}

/** Notices that a phone shows: 1 keeps one of them away. */
const PUSH = 'PushNotify';

type Switches = Pick<
  DeviceSettings,
  'audio' | 'timer' | 'regularFeed' | 'superFeed' | 'vorev' | 'snow' | 'hw' | 'heirloom'
>;

/** What this device remembers, with what holds before anybody has chosen. */
export function gameOptions(heirlooms: boolean, callback: (options: Option[]) => void): void {
  const usual: Switches = {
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
    const keys = Object.keys(usual) as (keyof Switches)[];
    callback(
      keys.map((id) => ({
        id,
        text: textOf(id),
        on: Boolean(settings[id] ?? usual[id]),
        set: (on) => {
          setStaticVar(id, on ? 1 : 0);
          if (!theStaticVars.lasting) smokeySimple(string('bodyNotKept'));
          if (id === 'hw') GC.native.hardware?.(on ? 1 : 0, () => {});
        },
      })),
    );
  });
}

interface Wish {
  on: boolean;
  failed: () => void;
  /** An answer to an earlier session never comes. */
  session: object;
  /** The service has yet to take it up. Who leaves and comes back finds it so all the same. */
  isOpen: boolean;
}

/** What the player has last made of each switch. */
const wishes = new Map<string, Wish>();

function wishFor(id: string): Wish | undefined {
  const wish = wishes.get(id);
  return wish?.session === fyn.api ? wish : undefined;
}

export interface ServerOptions {
  push: Option[];
  user: Option[];
}

/** What the service keeps for the account, whatever it knows. */
export function serverOptions(settings: UserSettings): ServerOptions {
  const options = Object.keys(settings).map((id): Option => {
    const wish = wishFor(id);
    const set: Option['set'] = (on, failed) => {
      const latest = { on, failed, session: fyn.api, isOpen: true };
      wishes.set(id, latest);
      send(id, latest);
    };
    return { id, text: textOf(id), on: wish?.isOpen ? wish.on : isOn(id, settings), set };
  });
  return { push: options.filter(isPush), user: options.filter((option) => !isPush(option)) };
}

function send(id: string, { on }: Wish): void {
  const settled = (isSaved: boolean): void => {
    const wish = wishFor(id);
    // On its way to the service, what the player has chosen since may have overtaken it.
    if (wish && wish.on !== on) return send(id, wish);
    if (!wish?.isOpen) return;
    wish.isOpen = false;
    if (isSaved) return smokeySimple(string('bodyUpdated'));
    wishes.delete(id);
    wish.failed();
  };
  const failed = (): void => settled(false);
  // An answer may have been lost on its way: the service knows what has become of it.
  const doubt = (): void => fyn.api.getUserSettings((stored) => settled(isOn(id, stored) === on), failed);
  fyn.api.putUserSetting(id, on === isPush({ id }) ? 0 : 1, () => settled(true), doubt);
}

const isPush = ({ id }: Pick<Option, 'id'>): boolean => id.startsWith(PUSH);
const isOn = (id: string, settings: UserSettings): boolean =>
  Boolean(Number(settings[id])) !== isPush({ id });

function textOf(id: string): string {
  const key = [`set_${id}`, `set_${id.replace(PUSH, '')}`].find(isText);
  return key ? serverText(key) : id;
}
