import type { Promotion } from '../../src/fyn/api/endpoints/store.ts';
import { isVip } from '../farms/farm.ts';
import { game } from '../game/service.ts';
import { itemNamed } from '../items/catalogue.ts';
import type { Player } from '../people/player.ts';
import { currentPlayer, ids } from '../server/router.ts';
import { DAY } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { hasRefilled } from './agreements.ts';
import { type Kind, keyOf, PACKS, type Pack } from './packs.ts';

/** Promotions: gifts that come with packs of credits. */

export const CREDITS = itemNamed('Credits').itemId;
/** Milliseconds. How long an exclusive offer for a pack lasts. Then it is another pack's turn. */
const EXCLUSIVE_DURATION = DAY / 8;

export type Gifts = Promotion & Required<Pick<Promotion, 'items'>>;
type Offered = Gifts & { purchaseKey: string };

const offer = (
  kind: Kind,
  pack: Pack,
  id: string,
  rest: Partial<Promotion> & Pick<Gifts, 'items'>,
): Offered => ({
  id,
  _id: id,
  purchaseKey: keyOf(kind, pack),
  ...rest,
});

/** Returns a bonus of credits, as a fraction of the credits in the pack. */
const more = ({ points }: Pack, part: number): Gifts['items'] => [
  { itemId: CREDITS, count: Math.round(points * part) },
];

function promotions(world: World): Offered[] {
  const turn = Math.floor(world.now() / EXCLUSIVE_DURATION);
  return PACKS.flatMap((pack, i) => {
    const { extra } = pack;
    const items = extra ? [{ itemId: itemNamed(extra[0]).itemId, count: extra[1] }] : [];
    const vip = { items: more(pack, 0.2), properties: { dailyVipSpecial: 1 } } as const;
    const rush = {
      items: more(pack, 0.1),
      properties: { exclusive: 1 },
      endTime: (turn + 1) * EXCLUSIVE_DURATION,
    } as const;
    return [
      ...(extra ? [offer('PP', pack, `extra${i}`, { items })] : []),
      ...(turn % PACKS.length === i ? [offer('PP', pack, `rush${turn}`, rush)] : []),
      offer('PP', pack, `vip${i}`, vip),
      offer('IAB', pack, `vipInApp${i}`, vip),
      offer('PPAP', pack, `refill${i}`, { items: more(pack, 0.1) }),
    ];
  });
}

const isFree = ({ properties }: Offered): boolean => !properties;

/** Whether new players see the startup offer. */
export const startupOffer = stateOf((_: World) => ({ isOpen: false }));
const NEWCOMER = 7 * DAY;
const seesStartupOffer = ({ world, created }: Player): boolean =>
  startupOffer(world).isOpen && world.now() - created < NEWCOMER;

/** Extra gifts for new players. They also receive the other gifts of the pack. */
const FOR_NEWCOMERS = PACKS.map((pack, i) =>
  offer('PP', pack, `start${i}`, {
    items: [
      { itemId: itemNamed('Fertilizer').itemId, count: 3 * (i + 1) },
      { itemId: itemNamed('MagicWand').itemId, count: i + 1 },
    ],
    properties: { isStartupPackage: 1 },
  }),
);

/** Returns all gifts that a new player is offered with a pack. */
export function startupGifts(player: Player, key: string): Gifts | undefined {
  const [first, ...others] = [...FOR_NEWCOMERS, ...promotions(player.world).filter(isFree)].filter(
    ({ purchaseKey }) => purchaseKey === key,
  );
  if (!first || !seesStartupOffer(player)) return undefined;
  return { ...first, items: [first, ...others].flatMap(({ items }) => items) };
}

/** How many daily specials a player has bought, by day. */
const boughtSpecials = stateOf((_: Player) => new Map<number, number>());

/** Each day, another pack is the special for VIP players. After buying it, they are offered the next one. */
function specials(player: Player, kind: Kind): { cur: string; next: string } {
  const today = player.world.day();
  const first = today + (boughtSpecials(player).get(today) ?? 0);
  const special = (place: number): string =>
    PACKS.filter((_, i) => place % PACKS.length === i)
      .map((pack) => keyOf(kind, pack))
      .join();
  return { cur: special(first), next: special(first + 1) };
}

/** Returns the gifts that come with a payment, if the player is entitled to them. */
export function promotionFor(player: Player, purchaseKey: string, id: string): Gifts | undefined {
  const { world } = player;
  const named = promotions(world).find((one) => one.id === id && one.purchaseKey === purchaseKey);
  const vip = isVip(player) && specials(player, 'PP').cur === purchaseKey;
  if (named?.properties?.dailyVipSpecial && !vip) return undefined;
  return purchaseKey.startsWith('PPAP_') && !hasRefilled(player) ? undefined : named;
}

export function countSpecial(player: Player, { properties }: Partial<Promotion> = {}): void {
  const today = player.world.day();
  if (properties?.dailyVipSpecial)
    boughtSpecials(player).set(today, (boughtSpecials(player).get(today) ?? 0) + 1);
}

game.on('GET', '/1/promo/category/:channel', (call) => {
  const all = [...promotions(call.world), ...(seesStartupOffer(currentPlayer(call)) ? FOR_NEWCOMERS : [])];
  return Object.fromEntries(
    all.map(({ purchaseKey }) => [purchaseKey, all.filter((one) => one.purchaseKey === purchaseKey)]),
  );
});
game.on('GET', '/1/promo/:ids', ({ world, params }) =>
  ids(params.ids).map((id) => promotions(world).find((one) => one.id === id) ?? {}),
);
game.on('GET', '/1/dailySpecials', (call) => ({
  vip: { paypal: specials(currentPlayer(call), 'PP'), iab: specials(currentPlayer(call), 'IAB') },
}));
