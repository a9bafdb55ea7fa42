import { retryWhenOnline } from '../core/connection.ts';
import { each_a } from '../core/flow.ts';
import type { ApiError } from '../core/http.ts';
import { inGroups } from '../core/records.ts';

/** Every server accepts this many ids in one request. */
export const GROUP = 20;
/** For requests that a whole list waits for: phones allow few connections at once. */
export const LARGE_GROUP = 100;

type Refused = (status?: number, error?: ApiError) => void;
type Ask<R> = (group: string[], success: (reply: R) => void, fail: Refused) => void;

/** After this many lost requests, a group counts as failed: the connection is probably not the cause. */
const MOST_LOSSES = 3;

/**
 * Requests many ids in parallel groups. `take` receives each group with its response, or without one after a failure.
 * If the server rejects a large group, it is split into small ones. A request lost with the connection is sent again
 * once the connection is back, however late.
 */
export function requestInGroups<R extends object>(
  ids: readonly string[],
  size: number,
  ask: Ask<R>,
  take: (group: string[], reply?: R) => void,
  done: () => void,
): void {
  each_a(
    inGroups(ids, size),
    (group, next) => {
      const finish = (reply?: R): void => {
        // A server may silently ignore all ids beyond its limit.
        const isCut = reply && group.findLastIndex((id) => Object.hasOwn(reply, id)) === GROUP - 1;
        const read = isCut ? GROUP : group.length;
        take(group.slice(0, read), reply);
        requestInGroups(group.slice(read), GROUP, ask, take, next);
      };
      let losses = 0;
      const send = (): void =>
        ask(group, finish, (status = 0, error = {}) => {
          const tooLarge = group.length > GROUP && status >= 400 && status < 500;
          if (tooLarge) requestInGroups(group, GROUP, ask, take, next);
          else if (error.unreachable && ++losses < MOST_LOSSES) retryWhenOnline(send);
          else finish();
        });
      send();
    },
    done,
  );
}
