/*
 * Turns three tables into item rows, which the catalogue completes into records. IDs and the
 * numbered keys come from positions, so new entries belong at the end of their table.
 */
import type { CardAction, ItemRecord } from '../../src/fyn/api/records.ts';
import type { Other } from './others.ts';

/** The fish that teams catch, and the tickets and cards for fishing derbies. */

/** With the minimum and maximum weight in kilograms. The best ones come last. */
export const FISH: [key: string, least: number, most: number, sellPrice: number][] = [
  ['Shrimp', 1, 2, 2],
  ['Fish', 1, 6, 4],
  ['TropicalFish', 2, 8, 8],
  ['Squid', 5, 15, 12],
  ['Shark', 20, 60, 40],
];

/**
 * Shrimp is 690 and Shark 694. The weights are skipped here and stay in FISH.
 */
const fish = FISH.map(
  ([key, , , sellPrice], i): Other => ({ itemId: 690 + i, key, kind: 'fish', sellPrice }),
);

const TICKETS = [{ buyPrice: 20 }, { vcPrice: 2 }, { vcPrice: 5 }];

/**
 * The third ticket is 672, DerbyTicket3, with level 3 and a vcPrice of 5. Two more fit before the
 * cards begin at 675.
 */
const tickets = TICKETS.map(
  (price, i): Other => ({
    itemId: 670 + i,
    key: `DerbyTicket${i + 1}`,
    kind: 'derbyTicket',
    level: i + 1,
    ...price,
  }),
);

type Card = [energyRequired: number, category: NonNullable<ItemRecord['actionCategory']>, does: CardAction];

/**
 * The order sets each card's ID and key, so moving a card gives it another identity.
 */
const CARDS: Card[] = [
  [1, 'Fish', { name: 'Fish', numCatches: 1, size: 'small' }],
  [2, 'Fish', { name: 'Fish', numCatches: 1, size: 'medium' }],
  [3, 'Fish', { name: 'Fish', numCatches: 1, size: 'big' }],
  [2, 'Fish', { name: 'Fish', numCatches: 1 }],
  [3, 'Fish', { name: 'Fish', numCatches: 2 }],
  [1, 'Offense', { name: 'Steal', count: 1, target: { type: 'random' } }],
  [2, 'Offense', { name: 'Steal', count: 1, target: { type: 'choose' } }],
  [3, 'Offense', { name: 'Steal', count: 2, target: { type: 'choose' } }],
  [1, 'Offense', { name: 'Block', count: 1 }],
  [2, 'Offense', { name: 'Block', count: 2 }],
  [1, 'Offense', { name: 'Point', count: 1, target: { type: 'choose' } }],
  [1, 'Offense', { name: 'Reveal', target: { type: 'choose' } }],
  [1, 'Offense', { name: 'Reveal', target: { type: 'top' } }],
  [4, 'NaturalDisasters', { name: 'PirateSharkAttack' }],
];

/**
 * The 14 cards take 675 to 688. One more fits before the fish begin at 690.
 */
const cards = CARDS.map(
  ([energyRequired, actionCategory, actionDetails], i): Other => ({
    itemId: 675 + i,
    key: `DerbyCard${i + 1}`,
    kind: 'derbyCard',
    energyRequired,
    actionCategory,
    actionDetails,
  }),
);

export const FISHING_ITEMS: Other[] = [...fish, ...tickets, ...cards];
