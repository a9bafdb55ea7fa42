import { now } from '../core/clock.ts';
import { dateText } from '../core/dates.ts';
import type { ApiError } from '../core/http.ts';
import { path } from '../core/path.ts';
import { error, string } from '../core/strings.ts';
import { isSetAside } from '../platform/errors.ts';
import { http } from '../vod/http.ts';
import { User } from '../vod/user/user.ts';
import { Alert } from '../widgets/alert.ts';
import { gc_popup } from '../widgets/popup.ts';
import './texts.ts';

const LONGEST = 20;
/** A request may name hundreds of things. */
const WIDEST = 100;
/**
 * The browser's words for a layout that took two rounds, and for a fault in the script of another site, such as an ad's:
 * the game goes on.
 */
const HARMLESS = /^(ResizeObserver loop|Script error)/;
/** Names under which addresses and messages carry a key, also where one address stands escaped inside another. */
const SECRET = String.raw`(?:^|[^a-z\d]|%(?:25)*[\da-f]{2})(?:api-?key|ak|u?pin|icode|zelv|password|\w*token)`;
const IS = String.raw`(?:=|%(?:25)*3d|["']\s*:\s*["']?)`;
const VALUE = String.raw`(?:(?!%(?:25)*2[36])[^&#"'\s])+`;
/** Addresses that end in a code, a PIN or a token, or in somebody's own address. */
const PATH = String.raw`/(?:icodes(?:/\w+(?=/))?|updates|zelv|reference|redeem|devices|emails)/`;
const SECRETS = new RegExp(`(${SECRET}${IS}|${PATH})${VALUE}`, 'gi');

export interface Report {
  error: string;
  url: string;
  /** What the client did last, oldest first. */
  stack: string[];
}

/** A trail of the client's last steps, without secrets, and the way to report a fault with it. */
export const _stack = {
  _list: [] as string[],

  add(entry: string): void {
    _stack._list = [..._stack._list, redact(entry).slice(0, WIDEST)].slice(-LONGEST);
  },

  /** Hands the trail over, and begins a new one. */
  get(): string[] {
    return _stack._list.splice(0);
  },

  /** Reports a fault. Never fails itself. */
  submit(fault: string): Report {
    const report = { error: redact(fault), url: redact(location.href), stack: _stack.get() };
    try {
      User.instance.post(
        path`/1/bugs`,
        report,
        () => {},
        () => {},
      );
    } catch {
      // Nobody is there yet who could be told.
    }
    return report;
  },
};

export const redact = (text: string): string => text.replace(SECRETS, '$1...');

/** What the player is told when something went wrong that nobody expected. */
export const excuse = (): string => string('error500');

/** What the player is told about a failed request of an operation, such as "Login". */
export const failureText = (context: string, status: number, failure?: ApiError): string =>
  failure?.unreachable ? string('errorNetwork') : error(context, status);

/** What the player is told about a failure that names its own reason, or none. */
export function reasonOf(failure: ApiError): ApiError {
  if (failure.unreachable) return { msg: string('errorNetwork') };
  return { ...failure, msg: failure.msg || excuse() };
}

/** Until when the player may not write, and why. */
export function tellBan({ reason = '', duration = 0 }: ApiError): void {
  const expire = dateText('yyyy-MM-dd HH:mm', now() + duration);
  Alert.start(string('titleBan'), string('msgBan', { expire, reason }));
}

/**
 * Tells the player that their session is over. However the message goes, also with the screen beneath it, the way to the
 * next session follows: nothing else works any more.
 */
export function tellSignedOut(signIn: () => void): void {
  const shown = Alert.start(string('titleSignedout'), string('error401')) ?? Alert.$alert;
  const popup = shown && gc_popup.of(shown);
  if (popup) popup.own(signIn);
  else signIn();
}

type OnError = (message: string) => void;

let onError: OnError = (message) => {
  const { error: detail } = _stack.submit(message);
  Alert.start('Error', { msg: excuse(), detail }, undefined, () => location.reload());
};
let handling = false;

/** Puts another hook for unexpected errors in place of the one in force. */
export function setErrorHook(hook: OnError): void {
  onError = hook;
}

/**
 * Hears all errors that nobody has caught, and notes the screens and the requests that may have led there. A fault of the hook
 * itself goes no further than the console.
 */
export function watchErrors(): void {
  window.addEventListener('hashchange', () => _stack.add(location.hash));
  // What is looked for may be somebody's name.
  http.asked.hear((request) => _stack.add(request.replace(/\?.*/, '')));
  const hear = (message: string): void => {
    if (handling || HARMLESS.test(message) || isSetAside(message)) return;
    handling = true;
    try {
      onError(message);
    } finally {
      handling = false;
    }
  };
  window.addEventListener('error', (event) => event.message && hear(event.message));
  window.addEventListener('unhandledrejection', ({ reason }) => hear(String(reason)));
}
