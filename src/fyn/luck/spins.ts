import { html2text } from '../../platform/foreign.ts';
import type { SpinLoot, SpinReply } from '../api/endpoints/events.ts';
import type { GameError } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { theInventory } from '../models/inventory.ts';
import { theItem } from '../models/items.ts';
import { theSpins } from '../models/social.ts';
import { answersTo } from '../ui/screen/act.ts';
import { showError } from '../ui/screen/failures.ts';

/** What bags can hold, in the order of their pictures. */
export const LOOT_TYPES = ['animals', 'misc', 'seeds', 'bbs'] as const;
export type LootType = (typeof LOOT_TYPES)[number];

const known: readonly (string | undefined)[] = LOOT_TYPES;

/** The picture of a bag. One that nobody knows looks like the first. */
export const pictureOf = (loot?: SpinLoot): number => Math.max(known.indexOf(loot?.type), 0);

const EMPTY = 405;
const BROKEN = 409;

/**
 * Plays a spin. What it brings belongs to the player as soon as the service has answered, whoever still looks. Without a
 * result, the player has heard why.
 */
export function spin(kind: 'daily' | 'super', stopped: (loot?: SpinLoot[]) => void): void {
  const fail = (error: GameError): void => showError('Spin', error);
  const nothing = (): void => stopped();
  // Whoever comes back before the answer must not find this one again.
  theSpins.drop();
  fyn.api.spin(
    kind,
    ...answersTo(
      {
        context: 'Spin',
        done: ({ loot }: SpinReply) => {
          theInventory.expireAll();
          if (Array.isArray(loot) && loot.length) return complete(kind, loot, stopped);
          fail({ status: Array.isArray(loot) ? EMPTY : BROKEN });
          stopped();
        },
        tell: fail,
        refused: nothing,
        doubted: nothing,
      },
      () => theSpins.drop(),
    ),
  );
}

/** Items look as in the catalogue. Without it, as the service has drawn them. */
function complete(kind: 'daily' | 'super', list: SpinLoot[], done: (loot: SpinLoot[]) => void): void {
  const all = list.map((loot) => ({
    ...loot,
    name: html2text(loot.name ?? ''),
    // Every super spin wins.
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
