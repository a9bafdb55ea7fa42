import { isConnectionDown, waitForConnection } from '../../../core/connection.ts';
import { settle } from '../../../platform/promises.ts';
import { apiError } from './failures.ts';
import { opening } from './opening.ts';

/**
 * Opens another page, or reloads this one, once the connection works. Offline, the browser would show its own error
 * page, from which the phone app cannot return.
 */
export function leaveGame(leave: () => void): void {
  const again = (): void => leaveGame(leave);
  const answered = opening();
  settle(
    waitForConnection(),
    answered(() => (isConnectionDown() ? apiError({ unreachable: true }, again) : leave())),
    reportError,
  );
}
