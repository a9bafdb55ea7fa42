import { now } from '../core/clock.ts';
import { dateText } from '../core/dates.ts';
import type { ApiError } from '../core/http.ts';
import { path } from '../core/path.ts';
import { error, string } from '../core/strings.ts';
import { handleRedirectedError } from '../platform/errors.ts';
import { http } from '../vod/http.ts';
import { User } from '../vod/user/user.ts';
import { Alert } from '../widgets/alert.ts';
import { gc_popup } from '../widgets/popup.ts';
import './texts.ts';

const MAX_STEPS = 20;
/** Characters. A request may contain hundreds of ids. */
const MAX_STEP_LENGTH = 100;
/**
 * Browser messages that do not affect the game: a `ResizeObserver` needs a second round of layout, or there is an error
 * in another site's script, such as an ad's.
 */
const HARMLESS = /^(ResizeObserver loop|Script error)/;
/** Names of secret values in addresses and messages, even if one address is escaped inside another. */
const SECRET = String.raw`(?:^|[^a-z\d]|%(?:25)*[\da-f]{2})(?:api-?key|ak|u?pin|icode|zelv|password|\w*token)`;
const IS = String.raw`(?:=|%(?:25)*3d|["']\s*:\s*["']?)`;
const VALUE = String.raw`(?:(?!%(?:25)*2[36])[^&#"'\s])+`;
/** Addresses that end in a code, a PIN, a token or an email address. */
const PATH = String.raw`/(?:icodes(?:/\w+(?=/))?|updates|zelv|reference|redeem|devices|emails)/`;
const SECRETS = new RegExp(`(${SECRET}${IS}|${PATH})${VALUE}`, 'gi');

export interface Report {
  error: string;
  url: string;
  /** The client's last steps, oldest first. */
  stack: string[];
}

/** Log of the client's last steps, without secrets, and the function that reports an error with it. */
export const _stack = {
  _list: [] as string[],

  add(entry: string): void {
    _stack._list = [..._stack._list, redact(entry).slice(0, MAX_STEP_LENGTH)].slice(-MAX_STEPS);
  },

  /** Returns the log and clears it. */
  get(): string[] {
    return _stack._list.splice(0);
  },

  /** Reports an error to the server. Never throws. */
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
      // The user object does not exist yet, so the report cannot be sent.
    }
    return report;
  },
};

export const redact = (text: string): string => text.replace(SECRETS, '$1...');

/** Returns the message for unexpected errors. */
export const unexpectedErrorText = (): string => string('error500');

/** Returns the message for a failed request. `context` is an operation, such as "Login". */
export function failureText(context: string, status: number, failure?: ApiError): string {
  // A successful status without a valid response comes from a proxy, such as the sign-in page of a hotel's Wi-Fi.
  const isReplaced = status >= 200 && status < 300;
  return failure?.unreachable || isReplaced ? string('errorNetwork') : error(context, status);
}

/** Returns the failure with its own message, or with a general one if it has none. */
export function reasonOf(failure: ApiError): ApiError {
  if (failure.unreachable) return { msg: string('errorNetwork') };
  return { ...failure, msg: failure.msg || unexpectedErrorText() };
}

/** Tells the player why they may not write, and until when. */
export function showBan({ reason = '', duration = 0 }: ApiError): void {
  const expire = dateText('yyyy-MM-dd HH:mm', now() + duration);
  Alert.start(string('titleBan'), string('msgBan', { expire, reason }));
}

/**
 * Tells the player that the session has ended. `signIn` runs however the message is closed, even together with the
 * screen below it, because nothing else works without a session.
 */
export function showSignedOut(signIn: () => void): void {
  const shown = Alert.start(string('titleSignedout'), string('error401')) ?? Alert.$alert;
  const popup = shown && gc_popup.of(shown);
  if (popup) popup.addCleanup(signIn);
  else signIn();
}

type OnError = (message: string) => void;

let onError: OnError = (message) => {
  const { error: detail } = _stack.submit(message);
  Alert.start('Error', { msg: unexpectedErrorText(), detail }, undefined, () => location.reload());
};
let handling = false;

/** Replaces the handler for unexpected errors. */
export function setErrorHook(hook: OnError): void {
  onError = hook;
}

/**
 * Handles all uncaught errors. Also logs the screens and requests that may have led to them. An error in the handler
 * itself appears only in the console.
 */
export function watchErrors(): void {
  window.addEventListener('hashchange', () => _stack.add(location.hash));
  // The query may contain a search for someone's name.
  http.requestSent.addListener((request) => _stack.add(request.replace(/\?.*/, '')));
  const onMessage = (message: string): void => {
    if (handling || HARMLESS.test(message) || handleRedirectedError(message)) return;
    handling = true;
    try {
      onError(message);
    } finally {
      handling = false;
    }
  };
  window.addEventListener('error', (event) => event.message && onMessage(event.message));
  window.addEventListener('unhandledrejection', ({ reason }) => onMessage(String(reason)));
}
