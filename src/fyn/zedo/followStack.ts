import { listen } from '../../platform/events.ts';
import type { Widget } from '../../platform/widget.ts';
import { type Barn, type Stack, theInventory } from '../models/inventory.ts';

/** Tells a dialog about its stack whenever the barn has changed: friends and other tabs take from it, too. */
export function followStack(dialog: Widget, slot: string, told: (stack: Stack | undefined) => void): void {
  const look = dialog.whileHere(({ stacks }: Barn) => told(stacks.find(({ id }) => id === slot)));
  dialog.own(listen(window, 'fyn.barn', () => theInventory.get(look, () => {})));
}
