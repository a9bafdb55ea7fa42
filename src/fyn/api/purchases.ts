import { now } from '../../core/clock.ts';
import { type ApiError, isUnanswered } from '../../core/http.ts';
import { number, tableOf } from '../../vod/shapes.ts';
import { Shared } from './shared.ts';

/** In milliseconds: no request waits longer. Who has loaded the page anew meanwhile can order the same again then. */
export const ANSWER = 30_000;
/** In milliseconds: a page that goes hears its requests fail before it is gone. That ends nothing. */
export const GOING = 1000;

/** Hears how a request has ended. Without a failure, it is done. */
export type Over = (failure?: ApiError) => void;

/** What the player has ordered with the game's own money and has no answer to yet. */
export class Purchases {
  private readonly shared = new Shared('', tableOf(number));

  add(what: string): Over {
    const since = now();
    this.shared.write({ ...this.open(), [what]: since });
    const end = (): void => {
      const { [what]: begun, ...others } = this.open();
      if (begun === since) this.shared.write(others);
    };
    return (failure) => {
      if (failure && isUnanswered(failure)) setTimeout(end, GOING);
      else end();
    };
  }

  /** When each of them has begun. A time far ahead is none of ours: the clock was wrong then. */
  open(): Record<string, number> {
    const isOpen = ([, since]: [string, number]): boolean => Math.abs(now() - since) < ANSWER;
    return Object.fromEntries(Object.entries(this.shared.read() ?? {}).filter(isOpen));
  }
}
