import { string, type TextKey } from '../../../core/strings.ts';
import type { ActionReply } from '../../api/records.ts';
import type { fyn_modal } from '../dialogs/modal.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import { type SendRequest, sendChange } from '../screen/sendChange.ts';

/** Buys what the player has chosen in a dialog, then closes the dialog and confirms with a toast. */
export function buyOnce(
  layer: fyn_modal,
  context: string,
  confirmation: TextKey,
  send: SendRequest,
  bought: (reply: ActionReply) => void = () => {},
): void {
  const done = (reply: ActionReply): void => {
    layer.close();
    smokeySimple(string(confirmation));
    bought(reply);
  };
  sendChange(layer, send, { context, onSuccess: done });
}
