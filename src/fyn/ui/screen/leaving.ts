import { backSoon, isDown } from '../../../core/line.ts';
import { settle } from '../../../platform/promises.ts';
import { apiError } from './failures.ts';
import { opening } from './opening.ts';

/**
 * Leads to another page, or loads this one anew, once that can be had. Otherwise the browser would show a page of its own,
 * from which the phone app knows no way back.
 */
export function leaveGame(leave: () => void): void {
  const again = (): void => leaveGame(leave);
  const answered = opening();
  settle(
    backSoon(),
    answered(() => (isDown() ? apiError({ unreachable: true }, again) : leave())),
    reportError,
  );
}
