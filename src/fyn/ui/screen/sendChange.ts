import { isResponseLost } from '../../../core/http.ts';
import { empty } from '../../../core/records.ts';
import type { Widget } from '../../../platform/widget.ts';
import { forThisPlayer } from '../../../vod/users.ts';
import { isBusy, showBusy } from '../../../widgets/busy.ts';
import type { ActionReply, GameError, PlotCrd } from '../../api/records.ts';
import { resync } from '../../models/resync.ts';
import { onError } from './failures.ts';
import { processNotification } from './replies.ts';
import { trackChange } from './trackChange.ts';

/** Sends a request. The endpoints of `fyn.api` take these callbacks after their own arguments. */
export type SendRequest<R extends ActionReply = ActionReply> = (
  success: (reply: R) => void,
  fail: (error: GameError) => void,
) => void;

/** Result of a request that changes data. It is unknown if the response was lost. */
export type ChangeResult = 'succeeded' | 'refused' | 'unknown';

/**
 * Callbacks for the result of a request that changes data. The player has already been informed about a refusal or a
 * lost response.
 */
export interface ResultCallbacks<R extends ActionReply = ActionReply> {
  context?: string;
  /** Replaces the default message for an error from the server. */
  explainError?: (error: GameError) => void;
  /** Runs after success, when the caches are up to date. */
  onSuccess: (reply: R) => void;
  onRefused?: (error: GameError) => void;
  /**
   * The response was lost, so the result is unknown. Remove the control that repeats the action, or the player may pay
   * twice.
   */
  onLostResponse?: () => void;
}

interface Layer extends Widget {
  close?(): void;
}

/**
 * Sends a request that changes data on behalf of a widget, such as a purchase or a post. It is sent once, however often
 * the player taps: the widget acts as a mutex. There are no optimistic updates: the caches change with the response,
 * even if the player has left the screen. A lost response causes no retry: the data that may have changed is fetched
 * again, and a dialog closes itself.
 *
 *     sendChange(layer, (...callbacks) => fyn.api.doBuyItem(id, 1, 'vc', ...callbacks), { context: 'Store', onSuccess: () => layer.close() });
 *
 * Until the response, the widget ignores other taps. If every row of a list has its own action, use `Widget.on(row)`:
 * players tap rows faster than responses arrive.
 */
export function sendChange<R extends ActionReply>(
  widget: Layer,
  send: SendRequest<R>,
  outcome: ResultCallbacks<R>,
): void {
  if (isBusy(widget)) return;
  const settled = showBusy(widget);
  send(...responseCallbacks({ onLostResponse: () => widget.close?.(), ...outcome }, settled));
}

/**
 * Returns the callbacks for a request that changes data. `settled` runs before the response is processed, so it runs
 * even if that fails.
 */
export function responseCallbacks<R extends ActionReply>(
  {
    context = '',
    explainError = onError(context),
    onSuccess,
    onRefused = () => {},
    onLostResponse = () => {},
  }: ResultCallbacks<R>,
  settled: () => void = () => {},
  crd?: PlotCrd,
): Parameters<SendRequest<R>> {
  const end = trackChange();
  // Ignored if another player has signed in since.
  const succeeded = forThisPlayer((reply: R) => {
    settled();
    let isRefused = false;
    try {
      isRefused = processReply(reply, crd);
    } finally {
      // The server has carried out the action, even if processing the response throws.
      if (isRefused) onRefused(reply);
      else onSuccess(reply);
    }
  });
  const failed = forThisPlayer((error: GameError) => {
    settled();
    if (isResponseLost(error)) {
      // A payment has its own text, which leads to the list of payments.
      onError(context)({ ...error, stringKey: error.stringKey ?? 'bodyMayHaveWorked' });
      onLostResponse();
    } else {
      explainError(error);
      onRefused(error);
    }
  });
  return [
    (reply) => {
      end(true);
      succeeded(reply);
    },
    (error) => {
      end(!isResponseLost(error));
      failed(error);
    },
  ];
}

/**
 * Like `processNotification`. An empty response does not say what has changed, so the player's data is fetched again.
 */
function processReply(reply: ActionReply, crd?: PlotCrd): boolean {
  if (empty(reply)) resync();
  return processNotification(reply, crd);
}
