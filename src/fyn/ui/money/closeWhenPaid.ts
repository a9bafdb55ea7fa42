import { now } from '../../../core/clock.ts';
import { listen } from '../../../platform/events.ts';
import type { fyn_modal } from '../dialogs/modal.ts';

/**
 * Closes a question about a payment when an earlier payment succeeds. The player may have asked again because that one
 * was slow, and would pay twice. Late messages about payments from before the question do not close it.
 */
export function closeWhenPaid(question: fyn_modal): void {
  const opened = now();
  question.addCleanup(listen(window, 'fyn.paid', (paid) => paid < opened || question.close()));
}
