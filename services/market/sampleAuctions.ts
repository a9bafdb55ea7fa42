/*
 * Fills a world with 40 auctions whose sellers and bidders are picked from the village by index
 * arithmetic, so the same village gives the same picks. For each one it creates the lot, may
 * attach an automatic rival, gives both bidders money, and only then places their bids.
 */
import { itemNamed } from '../items/catalogue.ts';
import { changeBalance } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { DAY, MINUTE } from '../server/values.ts';
import type { World } from '../server/world.ts';
import { bid, controlAuction, offer } from './auctions.ts';

/** Sample auctions of the villagers: enough for several pages, with rivals who bid against the players. */

const GOODS =
  `Pumpkin Honey Egg Milk Wool Bread Pie Corn Tomato Apple Carrot Wheat GoldenCorn MagicWand Fertilizer
  SuperFeed`.split(/\s+/);
const LISTINGS = 40;
const MANY_BIDS = 30;

export function addSampleAuctions(world: World, village: Player[]): void {
  for (let i = 0; i < LISTINGS; i++) {
    // An empty village gives the index NaN, so nobody is found and the auction is skipped.
    const [seller, bidder, rival] = [0, 7, 13].map((step) => village[(i * 3 + step) % village.length]);
    const key = GOODS[i % GOODS.length];
    if (!seller || !bidder || !rival || !key) continue;
    const currency = i % 4 === 3 ? 'vc' : 'bb';
    const { itemId } = itemNamed(key);
    // The first three auctions ended yesterday.
    const lasts = i < 3 ? -DAY - i * MINUTE : (7 + i * 11) * MINUTE;
    const lot = offer(world, { itemId, quantity: 1 + (i % 5), seller, currency, start: 2 + (i % 7) }, lasts);
    if (i % 2) controlAuction(world, lot.id, { rival: { player: rival, most: 40 } });
    for (const player of [bidder, rival]) changeBalance(player, currency, 1000);
    const bids = i === 4 ? MANY_BIDS : i % 3;
    // The two take turns with rising amounts: 12, 14 and so on up to 70 for the lot with 30 bids.
    // Even the first is above the highest start, 2 + 6 = 8.
    for (let n = 1; n <= bids; n++) bid(lot, n % 2 ? bidder : rival, 10 + n * 2);
  }
}
