import { Core } from '../core/core.ts';
import type { ApiError } from '../core/http.ts';
import { make } from '../platform/dom.ts';
import { listen } from '../platform/events.ts';
import { gc_popup } from './popup.ts';

type Message = string | number | ApiError;
type Icon = string | Element;

/** The message box of the whole game. The game's start wraps `start`: call it through this object. */
export const Alert = {
  Icon: '/gc/kp/static/images/alert.png',
  $alert: undefined as HTMLElement | undefined,

  /** Shows a message above the one that is up, which comes back afterwards. */
  start(
    title: string,
    text: Message,
    icon?: Icon,
    callback?: () => void,
    close?: boolean | 0 | 1,
  ): HTMLElement | undefined {
    const older = Alert.$alert;
    if (older) older.style.display = 'none';
    const newer = Alert.open(title, text, icon, callback, close);
    if (older) {
      listen(newer, 'close', () => {
        older.style.display = '';
        Alert.$alert = older;
      });
    }
    return newer;
  },

  open(
    title: string,
    text: Message,
    icon?: Icon,
    callback?: () => void,
    close?: boolean | 0 | 1,
  ): HTMLElement {
    const element = make('div', 'gc_alert');
    const show = (body: HTMLElement): void => body.append(picture(icon), ...message(text));
    gc_popup.on(element, { title, close, text: show });
    element.setAttribute('role', 'alertdialog');
    listen(element, 'close', () => {
      Alert.$alert = undefined;
      callback?.();
    });
    element.parentElement?.classList.add('shade');
    Alert.$alert = element;
    return element;
  },

  stop(): void {
    if (Alert.$alert) gc_popup.of(Alert.$alert)?.close();
  },
};

export const Confirm = {
  /** Asks for agreement: the button calls `yes`, any other way out `no`. */
  start(
    title: string,
    text: Message,
    icon: Icon | undefined,
    ok: string | undefined,
    yes: () => void,
    no: () => void,
  ): void {
    let agreed = false;
    const element = Alert.start(title, text, icon, () => {
      if (!agreed) no();
    });
    const popup = element && gc_popup.of(element);
    if (!popup) return;
    popup.footer().style.display = '';
    listen(popup.addButton(ok ?? 'Okay', 1), 'gc.drag.click', () => {
      agreed = true;
      popup.close();
      yes();
    });
  },
};

function picture(icon: Icon = Core._normalize(Alert.Icon)): Element {
  if (typeof icon !== 'string') return icon;
  return Object.assign(make('img', 'gc_alert'), { src: icon, alt: '' });
}

function message(text: Message): HTMLElement[] {
  if (typeof text !== 'object') return [make('div', 'msg', String(text))];
  const { msg, name, status, detail } = text;
  const words = msg || name || (status ? `Error: ${status}` : JSON.stringify(text));
  const line = make('div', 'msg', words);
  if (!detail) return [line];
  const details = make('button', 'details', 'details');
  details.type = 'button';
  listen(details, 'gc.drag.click', (_, event) => {
    event.stopPropagation();
    window.alert(typeof detail === 'string' ? detail : JSON.stringify(detail));
  });
  return [line, details];
}
