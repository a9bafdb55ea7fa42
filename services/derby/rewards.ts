import { game } from '../game/service.ts';
import { itemNamed } from '../items/catalogue.ts';
import type { Player } from '../people/player.ts';
import { found } from '../server/router.ts';
import { giveBox } from '../teams/boxes.ts';

/** The rewards of a derby. More expensive tickets bring better rewards, but also more opponents. */

const SEATS = [3, 5, 8];
export const seats = (level: number): number => SEATS[level - 1] ?? SEATS[0] ?? 0;

const pile = (key: string, count: number) => ({ itemId: itemNamed(key).itemId, count });
const FOR_CHOICE = ['Fertilizer', 'MagicWand', 'AlarmClock', 'SuperFeed'].map((key) => itemNamed(key).itemId);

const first = (level: number) => [pile('UberFeed', level), pile('MagicWand', level)];
const others = (level: number) => [pile('Hay', 2 * level)];

/** Rewards by the last rank that receives them. The player in second place can choose. */
game.on('GET', '/1/derby/rewards/:tier', ({ params }) => {
  const level = found([1, 2, 3].find((tier) => String(tier) === params.tier));
  return {
    rank: { 1: { items: first(level) }, 2: { numSelect: level }, [seats(level)]: { items: others(level) } },
  };
});

export function reward(player: Player, level: number, place: number): void {
  const type = 'derbyReward';
  if (place !== 2)
    return giveBox(player, player, { type, items: place === 1 ? first(level) : others(level) });
  for (let i = 0; i < level; i++) {
    giveBox(player, player, { type, items: [], choose: { itemSelect: FOR_CHOICE, count: 1 } });
  }
}
