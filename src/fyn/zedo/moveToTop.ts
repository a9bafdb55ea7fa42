import { fyn } from '../fyn.ts';
import { type Stack, theInventory } from '../models/inventory.ts';
import { onError } from '../ui/screen/failures.ts';
import { processNotification } from '../ui/screen/replies.ts';

/** Moves a stack to the top of the barn, and reports whether that has worked. */
export const moveToTop = ({ id }: Stack, done: (fine: boolean) => void): void =>
  fyn.api.positionZedoItem(
    id,
    0,
    (reply) => {
      const fine = !processNotification(reply);
      if (fine) theInventory.moveToTop(id);
      done(fine);
    },
    onError('Zedo', () => done(false)),
  );
