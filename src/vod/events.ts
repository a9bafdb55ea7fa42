import { listen, raise } from '../platform/events.ts';
import { Wait } from '../widgets/wait.ts';

declare module '../platform/events.ts' {
  interface GcEvents {
    'vod.events.start': { e: number; msg?: string };
    'vod.events.stop': { e: number };
  }
}

/** Events for the start and the end of slow operations. */
export const Events = {
  GetFriends: 1,

  start(event: number, message?: string): void {
    raise(window, 'vod.events.start', { e: event, msg: message });
  },

  stop(event: number): void {
    raise(window, 'vod.events.stop', { e: event });
  },

  /** The default handler shows the message in the busy indicator. */
  onStart(handler: (event: { e: number; msg?: string }) => void = ({ msg }) => msg && Wait.start(msg)): void {
    listen(window, 'vod.events.start', (event) => handler(event));
  },

  onStop(handler: (event: { e: number }) => void = () => Wait.stop()): void {
    listen(window, 'vod.events.stop', (event) => handler(event));
  },
};
