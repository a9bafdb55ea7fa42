import { html2text } from '../../platform/sanitize.ts';
import type { SpinLoot, SpinReply } from '../api/endpoints/events.ts';
import type { GameError } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { theInventory } from '../models/inventory.ts';
import { theItem } from '../models/items.ts';
import { theSpins } from '../models/social.ts';
import { showError } from '../ui/screen/failures.ts';
import { responseCallbacks } from '../ui/screen/sendChange.ts';

/** Types of bags, in the order of their pictures. */
export const LOOT_TYPES = ['animals', 'misc', 'seeds', 'bbs'] as const;
export type LootType = (typeof LOOT_TYPES)[number];

const known: readonly (string | undefined)[] = LOOT_TYPES;

/** Returns the index of a bag's picture. Unknown types look like the first one. */
export const pictureOf = (loot?: SpinLoot): number => Math.max(known.indexOf(loot?.type), 0);

/** Statuses whose error texts also fit responses without prizes, or without a list of them. */
const EMPTY = 405;
const BROKEN = 409;

/**
 * Plays a spin. The player gets the prizes even if they have left the screen. After an error, which is reported here,
 * `stopped` receives no result.
 */
export function spin(kind: 'daily' | 'super', stopped: (loot?: SpinLoot[]) => void): void {
  const fail = (error: GameError): void => showError('Spin', error);
  const nothing = (): void => stopped();
  // If the player leaves and returns before the response, the cache must not offer this spin again.
  theSpins.invalidate();
  fyn.api.spin(
    kind,
    ...responseCallbacks(
      {
        context: 'Spin',
        onSuccess: ({ loot }: SpinReply) => {
          theInventory.expireAll();
          if (Array.isArray(loot) && loot.length) return complete(kind, loot, stopped);
          fail({ status: Array.isArray(loot) ? EMPTY : BROKEN });
          stopped();
        },
        explainError: fail,
        onRefused: nothing,
        onLostResponse: nothing,
      },
      () => theSpins.invalidate(),
    ),
  );
}

/** Completes the prizes with the pictures of the catalogue. If it cannot be loaded, they keep those of the server. */
function complete(kind: 'daily' | 'super', list: SpinLoot[], done: (loot: SpinLoot[]) => void): void {
  const all = list.map((loot) => ({
    ...loot,
    name: html2text(loot.name ?? ''),
    // Super spins always win.
    win: kind === 'super' || Boolean(loot.win),
  }));
  const ids = all.flatMap(({ id }) => id ?? []);
  if (!ids.length) return done(all);
  theItem.all(
    ids,
    (items) =>
      done(
        all.map((loot) => ({
          ...loot,
          url: items.find(({ itemId }) => itemId === loot.id)?.itemImgUrl ?? loot.url,
        })),
      ),
    () => done(all),
  );
}
