import { isUnanswered } from '../../../core/http.ts';
import { empty } from '../../../core/records.ts';
import { string, type TextKey } from '../../../core/strings.ts';
import type { Widget } from '../../../platform/widget.ts';
import { isBusy, showBusy } from '../../../widgets/busy.ts';
import type { ActionReply, GameError } from '../../api/records.ts';
import { resync } from '../../models/resync.ts';
import type { fyn_modal } from '../dialogs/modal.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import { onError } from '../screen/failures.ts';
import { processNotification } from '../screen/replies.ts';

export type Request = (success: (reply: ActionReply) => void, fail: (error: GameError) => void) => void;

interface Outcome {
  /** What the service may lack, or what else went wrong, is told before. */
  context: string;
  paid: (reply: ActionReply) => void;
  failed?: (error?: GameError) => void;
}

/**
 * Pays for something that a widget sells, once, however often the player taps. What the answer changes is taken up even
 * where the player has left meanwhile: the money is gone.
 */
export function pay(widget: Widget, request: Request, { context, paid, failed = () => {} }: Outcome): void {
  if (isBusy(widget)) return;
  const settled = showBusy(widget);
  request(
    (reply) => {
      settled();
      if (!takeUpTrade(reply)) paid(reply);
    },
    (error) => {
      settled();
      onError(context, failed)(doubted(error));
    },
  );
}

/** As `processNotification`. An answer that does not tell what is left of the money leaves that to be asked. */
export function takeUpTrade(reply: ActionReply): boolean {
  if (empty(reply)) resync();
  return processNotification(reply);
}

/** Without an answer, the money may be gone all the same: whoever takes that for a failure pays twice. */
export const doubted = (error: GameError): GameError =>
  isUnanswered(error) ? { ...error, stringKey: 'bodyMayHaveWorked' } : error;

/** Buys what the player has chosen in a layer. The layer goes, and a line says that it is done. */
export function buyOnce(
  layer: fyn_modal,
  context: string,
  said: TextKey,
  request: Request,
  bought: () => void = () => {},
): void {
  const paid = (): void => {
    layer.close();
    smokeySimple(string(said));
    bought();
  };
  pay(layer, request, { context, paid });
}
