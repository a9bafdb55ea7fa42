import { isUnanswered } from '../../../core/http.ts';
import { empty } from '../../../core/records.ts';
import type { Widget } from '../../../platform/widget.ts';
import { forThisPlayer } from '../../../vod/users.ts';
import { isBusy, showBusy } from '../../../widgets/busy.ts';
import type { ActionReply, GameError, PlotCrd } from '../../api/records.ts';
import { resync } from '../../models/resync.ts';
import { deed } from './deeds.ts';
import { onError } from './failures.ts';
import { processNotification } from './replies.ts';

export type Request<R extends ActionReply = ActionReply> = (
  success: (reply: R) => void,
  fail: (error: GameError) => void,
) => void;

/** How something ends that acts on the service. The player knows of a refusal and of a doubt already. */
export interface Outcome<R extends ActionReply = ActionReply> {
  context?: string;
  /** Has words of its own for what the service refuses. */
  tell?: (error: GameError) => void;
  /** It is done, and the caches know what it has changed. */
  done: (reply: R) => void;
  refused?: (error: GameError) => void;
  /** The answer was lost, so that nobody knows. What offers to do it again has to go, or the player pays twice. */
  doubted?: () => void;
}

interface Layer extends Widget {
  close?(): void;
}

/**
 * Does what a widget offers and the service has to do: buys, posts, sends. It happens once, however often the player taps:
 * the widget is its mutex. Nothing is optimistic: the caches change with the answer, which is taken up even where the player
 * has left meanwhile. After a lost answer, there is no retry: what may have changed is read anew, and a layer closes by
 * itself.
 *
 *     act(layer, (...answer) => fyn.api.doBuyItem(id, 1, 'vc', ...answer), { context: 'Store', done: () => layer.close() });
 *
 * The widget takes no other taps until then. What stands in a row of several acts for itself, with `Widget.on(row)`: a player
 * goes through the rows faster than the answers come.
 */
export function act<R extends ActionReply>(widget: Layer, request: Request<R>, outcome: Outcome<R>): void {
  if (isBusy(widget)) return;
  const settled = showBusy(widget);
  request(...answersTo({ doubted: () => widget.close?.(), ...outcome }, settled));
}

/** The callbacks of a request that acts on the service. `settled` runs first, and whatever goes wrong after it. */
export function answersTo<R extends ActionReply>(
  { context = '', tell = onError(context), done, refused = () => {}, doubted = () => {} }: Outcome<R>,
  settled: () => void = () => {},
  crd?: PlotCrd,
): Parameters<Request<R>> {
  const end = deed();
  // The next player on the device hears nothing of it.
  const taken = forThisPlayer((reply: R) => {
    settled();
    let isRefused = false;
    try {
      isRefused = takeUp(reply, crd);
    } finally {
      // What the service has done is done, also where the client stumbles over the answer.
      if (isRefused) refused(reply);
      else done(reply);
    }
  });
  const failed = forThisPlayer((error: GameError) => {
    settled();
    if (isUnanswered(error)) {
      onError(context)({ ...error, stringKey: 'bodyMayHaveWorked' });
      doubted();
    } else {
      tell(error);
      refused(error);
    }
  });
  return [
    (reply) => {
      end(true);
      taken(reply);
    },
    (error) => {
      end(!isUnanswered(error));
      failed(error);
    },
  ];
}

/** As `processNotification`. An answer that does not tell what is left of the money leaves that to be asked. */
function takeUp(reply: ActionReply, crd?: PlotCrd): boolean {
  if (empty(reply)) resync();
  return processNotification(reply, crd);
}
