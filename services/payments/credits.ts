import { giveBack } from '../barn/barn.ts';
import { game } from '../game/service.ts';
import { found, ids, me, network, own, page, record, text } from '../ground/router.ts';
import { DAY, newId } from '../ground/values.ts';
import { stateOf } from '../ground/world.ts';
import { itemNamed } from '../items/catalogue.ts';
import { earn, history } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { treatTeam } from '../teams/boxes.ts';
import { refill } from './agreements.ts';
import { askForPayment } from './orders.ts';

/** Packs of credits for real money, what comes with them, and what players have bought. */

interface Pack {
  points: number;
  dollars: number;
  /** The string key of what comes with it, and how many. */
  extra?: [item: string, count: number];
}

export const PACKS: Pack[] = [
  { points: 50, dollars: 4.99 },
  { points: 110, dollars: 9.99, extra: ['MagicWand', 2] },
  { points: 240, dollars: 19.99, extra: ['SuperFeed', 10] },
  { points: 650, dollars: 49.99, extra: ['UberFeed', 10] },
];

const price = (dollars: number): string => dollars.toFixed(2);
/** "PP" is paid once, "PPAP" refills an empty wallet by itself, "MB" comes with the phone bill. */
type Kind = 'PP' | 'PPAP' | 'IAB' | 'MB';
export const keyOf = (kind: Kind, { dollars }: Pack): string =>
  `${kind}_${price(dollars).replace('.', '_')}_USD`;

export const point = (kind: Kind, pack: Pack): object => ({
  purchaseKey: keyOf(kind, pack),
  itemRef: keyOf(kind, pack),
  points: pack.points,
  net: pack.dollars,
  exactPrice: price(pack.dollars),
  finalPrice: price(pack.dollars),
  currency: 'USD',
});

game.on('GET', '/1/pricepoints/:channel/us', ({ params: { channel } }) => {
  if (channel === 'paypal')
    return (['PP', 'PPAP'] as const).flatMap((kind) => PACKS.map((pack) => point(kind, pack)));
  return ['ios', 'android'].flatMap((platform) => PACKS.map((pack) => ({ ...point('IAB', pack), platform })));
});
network.on('GET', '/1/pricepoints/paypal/US', () => PACKS.map((pack) => point('PP', pack)));

const promos = PACKS.flatMap((pack, i) => {
  const { extra } = pack;
  if (!extra) return [];
  const items = [{ itemId: itemNamed(extra[0]).itemId, count: extra[1] }];
  return [
    {
      pack,
      promo: { id: `extra${i}`, _id: `extra${i}`, purchaseKey: keyOf('PP', pack), items, properties: {} },
    },
  ];
});
game.on('GET', '/1/promo/category/:channel', () =>
  Object.fromEntries(promos.map(({ promo }) => [promo.purchaseKey, promo])),
);
game.on('GET', '/1/promo/:ids', ({ params }) =>
  ids(params.ids).map((id) => promos.find(({ promo }) => promo.id === id)?.promo ?? {}),
);

/** Every day, another pack is special for VIP players. */
game.on('GET', '/1/dailySpecials', ({ world }) => {
  const today = Math.floor(world.now() / DAY);
  const special = (kind: 'PP' | 'IAB', day: number): string =>
    keyOf(kind, PACKS[day % PACKS.length] ?? { points: 0, dollars: 0 });
  const of = (kind: 'PP' | 'IAB') => ({ cur: special(kind, today), next: special(kind, today + 1) });
  return { vip: { paypal: of('PP'), iab: of('IAB') } };
});

export interface Transaction {
  guid: string;
  itemRef: string;
  /** 202 until it is paid. */
  response: number;
  /** What it waits for. */
  action?: number;
  created: number;
}
export const transactions = stateOf((_: Player) => [] as Transaction[]);

network.on('GET', '/1/history/me', (call) =>
  page(call, history(me(call), 'vc')).map(({ amount, memo, created }) => ({
    points: amount,
    memo: JSON.stringify(memo),
    app: 'fyn',
    created,
  })),
);
game.on('GET', '/1/user/:owner/fcLog', (call) =>
  page(call, history(own(call), 'fc')).map(({ amount, memo, created }) => ({
    amount,
    memo,
    context: 'other',
    created,
  })),
);

/** A purchase waits for the player at the payment service. A refill that was agreed on before needs no more asking. */
game.on('POST', '/1/paypal/:owner', (call) => {
  const player = own(call);
  const { pk, pId } = record(call);
  const again = text(pk).startsWith('PPAP_');
  const pack = found(PACKS.find((one) => keyOf(again ? 'PPAP' : 'PP', one) === pk));
  if (again) refill(player, pack.dollars);
  const transaction = { guid: newId(), itemRef: text(pk), response: 202, created: call.world.now() };
  transactions(player).unshift(transaction);
  const approve = (): void => complete(player, pack, transaction, text(pId));
  if (again) approve();
  else {
    const order = { what: `${pack.points} credits`, price: `${price(pack.dollars)} dollars`, approve };
    tellWallet(player, { status: 302, url: askForPayment(call.world, order) });
  }
  return {};
});

export function complete(player: Player, pack: Pack, transaction: Transaction, promo = ''): void {
  transaction.response = 200;
  earn(player, 'vc', pack.points, { stringKey: 'titleCreditPurchase' });
  const { extra } = promos.find((one) => one.promo.id === promo)?.pack ?? {};
  if (extra) giveBack(player, itemNamed(extra[0]).itemId, extra[1]);
  tellWallet(player, { status: 200 });
  treatTeam(player);
  if (extra) send(player, { userId: player.userId, targetId: player.userId, system: { promoPrizes: 1 } });
}

function tellWallet(player: Player, notice: { status: number; url?: string }): void {
  send(player, { userId: player.userId, targetId: player.userId, system: { wallet: 1, ...notice } });
}

/** No videos pay here. */
game.on('GET', '/1/applixir/:owner/remaining', () => ({ remaining: 0 }));
