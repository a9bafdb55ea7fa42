import { each_a } from '../core/flow.ts';
import type { ApiError } from '../core/http.ts';
import { whenBack } from '../core/line.ts';
import { inGroups } from '../core/records.ts';

/** Every service takes so many ids at once. */
export const GROUP = 20;
/** For what a whole list waits for: a phone has few connections. */
export const LARGE_GROUP = 100;

type Refused = (status?: number, error?: ApiError) => void;
type Ask<R> = (group: string[], success: (reply: R) => void, fail: Refused) => void;

/** What is lost so often is not the line's fault. */
const MOST_LOSSES = 3;

/**
 * Asks for many ids with several requests at once. `take` hears each group with its reply, or with none. A larger group
 * than the service likes is asked for again in small ones, and one that was lost when the line is back, however late.
 */
export function askInGroups<R extends object>(
  ids: readonly string[],
  size: number,
  ask: Ask<R>,
  take: (group: string[], reply?: R) => void,
  done: () => void,
): void {
  each_a(
    inGroups(ids, size),
    (group, next) => {
      const answered = (reply?: R): void => {
        // A service may read no more ids than it takes at once, without a word.
        const isCut = reply && group.findLastIndex((id) => Object.hasOwn(reply, id)) === GROUP - 1;
        const read = isCut ? GROUP : group.length;
        take(group.slice(0, read), reply);
        askInGroups(group.slice(read), GROUP, ask, take, next);
      };
      let losses = 0;
      const send = (): void =>
        ask(group, answered, (status = 0, error = {}) => {
          const tooLarge = group.length > GROUP && status >= 400 && status < 500;
          if (tooLarge) askInGroups(group, GROUP, ask, take, next);
          else if (error.unreachable && ++losses < MOST_LOSSES) whenBack(send);
          else answered();
        });
      send();
    },
    done,
  );
}
