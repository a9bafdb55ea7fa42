import { listen, raise } from '../platform/events.ts';
import { Wait } from '../widgets/wait.ts';

declare module '../platform/events.ts' {
  interface GcEvents {
    'vod.events.start': { e: number; msg?: string };
    'vod.events.stop': { e: number };
  }
}

/** Tells the page that something takes its time, and when it is over. */
export const Events = {
  GetFriends: 1,

  start(event: number, message?: string): void {
    raise(window, 'vod.events.start', { e: event, msg: message });
  },

  stop(event: number): void {
    raise(window, 'vod.events.stop', { e: event });
  },

  /** Without a handler of one's own, the busy indicator shows the message. */
  onStart(handler: (event: { e: number; msg?: string }) => void = ({ msg }) => msg && Wait.start(msg)): void {
    listen(window, 'vod.events.start', (event) => handler(event));
  },

  onStop(handler: (event: { e: number }) => void = () => Wait.stop()): void {
    listen(window, 'vod.events.stop', (event) => handler(event));
  },
};
