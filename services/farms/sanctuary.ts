import type { ItemRecord, Occupant } from '../../src/fyn/api/records.ts';
import { showBarn } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { me, Refusal, record } from '../ground/router.ts';
import { stateOf } from '../ground/world.ts';
import { ITEMS, itemNamed } from '../items/catalogue.ts';
import { currencyOf, sell, showMoney } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { choice } from '../store/choice.ts';
import { offerOf } from '../store/offers.ts';
import { farmer } from './account.ts';
import { freeholds } from './freeholds.ts';
import { tally, tellOwner } from './help.ts';
import { unfit } from './plots.ts';

/** The sanctuary. Once it is full of helpers, every harvest is richer for a while, and then they fly off. */

const BOOST = 3_600_000;

const sanctuary = stateOf((_: Player) => ({
  size: 0,
  elves: 0,
  deployers: [] as string[],
  /** Until when harvests are richer. */
  boost: 0,
}));

const sizes = (): ItemRecord[] => ITEMS.filter(({ itemTypeName }) => itemTypeName === 'sanctuary');
const building = (player: Player): ItemRecord => sizes()[sanctuary(player).size] ?? itemNamed('Sanctuary');

export const isBoosted = (player: Player): boolean => sanctuary(player).boost > player.world.now();
export const boostEnd = (player: Player): number => sanctuary(player).boost;
export const sanctuaryOf = (player: Player): { key: string; occupant: Partial<Occupant> } => ({
  key: building(player).itemStringKey,
  occupant: { elves: sanctuary(player).elves },
});

game.on('POST', '/1/sanctuary/:owner/cupid/:id', (call) => {
  const player = me(call);
  const owner = farmer(call.world, call.params.owner);
  const place = sanctuary(owner);
  const room = (building(owner).inventorySize ?? 0) - place.elves;
  if (room <= 0) throw new Refusal(406, 'It is full.', { stringKey: 'labelFull' });
  const body = record(call);
  const { item, use } = choice(player, call.params.id, body);
  if (item.itemTypeName !== 'cupid') throw unfit();
  const count = Math.min(Number(body.quantity ?? 1), room);
  use(count, () => {
    place.elves += count;
  });
  place.deployers.unshift(player.userId);
  if (count === room) fill(owner);
  if (owner !== player) tellOwner(owner, player, '0_2', 'cupid');
  const answer = new Answer().account(owner.userId, { freeholds: freeholds(owner) });
  return showBarn(showMoney(answer, player), player);
});

function fill(owner: Player): void {
  const place = sanctuary(owner);
  place.boost = owner.world.now() + BOOST;
  owner.world.at(place.boost, () => {
    place.elves = 0;
  });
}

game.on('GET', '/sanctuary/:owner/deployers', ({ world, params }) =>
  tally(sanctuary(farmer(world, params.owner)).deployers, 10),
);

game.on('GET', '/1/sanctuary/:owner/upgrade', (call) => {
  const [next, ...later] = sizes().slice(sanctuary(me(call)).size + 1);
  return { store: next ? [offerOf(next)] : [], required: [], locked: later };
});
game.on('POST', '/1/sanctuary/:owner/upgrade/:id', (call) => {
  const player = me(call);
  const place = sanctuary(player);
  const next = sizes()[place.size + 1];
  if (String(next?.itemId) !== call.params.id)
    throw new Refusal(406, 'This comes later.', { stringKey: 'labelLocked' });
  sell(player, currencyOf(record(call).payType), next?.vcPrice ?? 0, () => place.size++);
  return showMoney(new Answer().account(player.userId, { freeholds: freeholds(player) }), player);
});
