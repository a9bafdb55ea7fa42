import { string, type TextKey } from '../../core/strings.ts';
import { busy, isBusy } from '../../widgets/busy.ts';
import type { ActionReply, GameError } from '../api/records.ts';
import { onError } from './failures.ts';
import type { fyn_modal } from './modal.ts';
import { processNotification } from './replies.ts';
import { smokeySimple } from './toast.ts';

type Answer = [success: (reply: ActionReply) => void, fail: (error: GameError) => void];

/** Buys what the player has chosen in a layer, however often they tap. The layer goes, and a line says that it is done. */
export function buyOnce(
  layer: fyn_modal,
  context: string,
  said: TextKey,
  request: (...answer: Answer) => void,
  bought: () => void = () => {},
): void {
  if (isBusy(layer)) return;
  const answered = busy(layer);
  request(
    answered((reply) => {
      layer.close();
      if (!processNotification(reply)) smokeySimple(string(said));
      bought();
    }),
    answered(onError(context)),
  );
}
