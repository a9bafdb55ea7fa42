import { Core } from '../core/core.ts';
import type { ApiError } from '../core/http.ts';
import { string } from '../core/strings.ts';
import { make } from '../platform/dom.ts';
import { listen } from '../platform/events.ts';
import { imageAt } from '../platform/images.ts';
import { gc_popup } from './popup.ts';

type Message = string | number | ApiError;
type Icon = string | Element;

/** Alerts that are hidden below the visible one, the newest last. */
const hidden: HTMLElement[] = [];

class AlertBox extends gc_popup {
  protected override create(): void {
    super.create();
    this.addCleanup(() => leave(this.element));
  }
}

/**
 * The message box of the whole game. The game wraps `start` when it starts, so always call it as a method of this
 * object.
 */
export const Alert = {
  Icon: '/gc/kp/static/images/alert.png',
  $alert: undefined as HTMLElement | undefined,

  /** Shows a message above the current one, which returns afterwards. */
  start(
    title: string,
    text: Message,
    icon?: Icon,
    callback?: () => void,
    close?: boolean | 0 | 1,
  ): HTMLElement | undefined {
    const older = Alert.$alert;
    if (older) {
      older.style.display = 'none';
      hidden.push(older);
    }
    return Alert.open(title, text, icon, callback, close);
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
    const box = AlertBox.on(element, { title, close, text: show });
    element.setAttribute('role', 'alertdialog');
    box.closed.addListener(() => {
      if (Alert.$alert === element) Alert.$alert = undefined;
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
  /** Asks for confirmation: the button calls `yes`, every other way to close the box calls `no`. */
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
    popup.addButton(ok || 'Okay', 1).addEventListener('click', () => {
      agreed = true;
      popup.close();
      yes();
    });
  },
};

/** Runs whenever an alert is removed. Shows the newest hidden alert again, unless a new one has opened. */
function leave(alert: HTMLElement): void {
  const place = hidden.indexOf(alert);
  if (place >= 0) return void hidden.splice(place, 1);
  if (Alert.$alert === alert) Alert.$alert = undefined;
  if (Alert.$alert) return;
  Alert.$alert = hidden.pop();
  if (Alert.$alert) Alert.$alert.style.display = '';
}

function picture(icon?: Icon): Element {
  if (icon instanceof Element) return icon;
  const image = imageAt(icon || Core._normalize(Alert.Icon), 'gc_alert');
  // Without a connection, the picture cannot load either.
  image.addEventListener('error', () => image.remove());
  return image;
}

function message(text: Message): HTMLElement[] {
  if (typeof text !== 'object') return [make('div', 'msg', String(text))];
  const { msg, name, status, detail } = text;
  const fallback = Object.keys(text).length ? JSON.stringify(text) : string('error500');
  const shown = msg || name || (status ? `Error: ${status}` : fallback);
  const line = make('div', 'msg', shown);
  if (!detail) return [line];
  const details = make('button', 'details', 'details');
  details.type = 'button';
  listen(details, 'gc.drag.click', (_, event) => {
    event.stopPropagation();
    window.alert(typeof detail === 'string' ? detail : JSON.stringify(detail));
  });
  return [line, details];
}
