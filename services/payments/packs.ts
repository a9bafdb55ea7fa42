import { game } from '../game/service.ts';
import { network } from '../server/router.ts';

/** Packs of credits for real money. */

export interface Pack {
  points: number;
  dollars: number;
  /** The string key and number of the items that come with the pack. */
  extra?: [item: string, count: number];
}

export const PACKS: Pack[] = [
  { points: 50, dollars: 4.99 },
  { points: 110, dollars: 9.99, extra: ['MagicWand', 2] },
  { points: 240, dollars: 19.99, extra: ['SuperFeed', 10] },
  { points: 650, dollars: 49.99, extra: ['UberFeed', 10] },
];

/**
 * PP: a single payment by PayPal. PPAP: an automatic refill of the wallet. PPNP: one month of VIP membership. IAB: a
 * purchase in an app store. MB: a payment by phone bill.
 */
export type Kind = 'PP' | 'PPAP' | 'PPNP' | 'IAB' | 'MB';

export const price = (dollars: number): string => dollars.toFixed(2);
export const keyOf = (kind: Kind, { dollars }: Pick<Pack, 'dollars'>): string =>
  `${kind}_${price(dollars).replace('.', '_')}_USD`;
export const packOf = (kind: Kind, key: unknown): Pack | undefined =>
  PACKS.find((pack) => keyOf(kind, pack) === key);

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
