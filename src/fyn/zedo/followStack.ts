import { make } from '../../platform/dom.ts';
import { listen } from '../../platform/events.ts';
import type { Widget } from '../../platform/widget.ts';
import { type Barn, type Stack, theInventory } from '../models/inventory.ts';
import { fyn_qtySelector, type QtyOptions } from '../ui/dialogs/qtySelector.ts';

/**
 * Calls back with the current state of a stack whenever the barn has changed. Friends and other tabs can take items
 * from it, too.
 */
export function followStack(
  dialog: Widget,
  slot: string,
  callback: (stack: Stack | undefined) => void,
): void {
  const look = dialog.whileAlive(({ stacks }: Barn) => callback(stacks.find(({ id }) => id === slot)));
  dialog.addCleanup(listen(window, 'fyn.barn', () => theInventory.get(look, () => {})));
}

/** Asks how many items of a stack the player wants to use. The maximum is updated when the stack changes. */
export function askHowMany(
  { id, itemDisplayName: title, count }: Stack,
  use: Pick<QtyOptions, 'action' | 'sellPrice'>,
): fyn_qtySelector {
  const dialog = fyn_qtySelector.on(make('div'), { title, count, ...use });
  followStack(dialog, id, (left) => (left ? dialog.recount(left.count) : dialog.close()));
  return dialog;
}
