/*
 * Checks two rules of the derby with tables of cases: how energy grows over time, and how a card's
 * data turns into what is displayed. The text module is imported only for its side effect of
 * registering the texts.
 */
import { expect, test } from 'vitest';
import type { CardAction, ItemRecord } from '../api/records.ts';
import { detailsOf } from './cards.ts';
import { energyAt } from './energy.ts';
import './texts.ts';

/**
 * The round runs from 100 to 120, and the last light follows.
 */
const DAY = { start: 100, duration: 20 };

// A rate of 4 means one energy per 4 units of time, or per 2 in the last light. From 116 to 124,
// the first 4 units give 1 and the last 4 give 2, so 0 becomes 3. Time before the start does not
// count.
test.each([
  ['stays until the round starts', 90, { level: 2, time: 80 }, 4, 2],
  ['recharges over time', 108, { level: 2, time: 100 }, 4, 4],
  ['recharges at the default rate if the server sends none', 108, { level: 2, time: 90 }, undefined, 4],
  ['recharges twice as fast in the last light', 124, { level: 0, time: 116 }, 4, 3],
  ['recharges from its latest update, even in the last light', 126, { level: 1, time: 124 }, 4, 2],
  ['never exceeds the maximum', 199, { level: 4, time: 100 }, 4, 5],
])('energy %s', (_, time, energy, rate, level) => {
  expect(energyAt(time, energy, DAY, rate)).toBeCloseTo(level);
});

type Category = ItemRecord['actionCategory'];
const CARDS: [Category, CardAction, object][] = [
  ['Fish', { name: 'Fish', numCatches: 2 }, { fg: 'derby_fish_random', strength: 2 }],
  ['Fish', { name: 'Fish', numCatches: 1, size: 'big' }, { fg: 'derby_fish_big', strength: undefined }],
  [
    'Offense',
    { name: 'Steal', count: 2, target: { type: 'choose' } },
    { fg: 'derby_card_Steal2', choose: true },
  ],
  ['Offense', { name: 'Steal', count: 1, target: { type: 'random' } }, { name: 'Steal (R)', choose: false }],
  ['Offense', { name: 'Reveal', target: { type: 'top' } }, { fg: 'derby_card_Revealtop' }],
  ['NaturalDisasters', { name: 'PirateSharkAttack' }, { fg: 'derby_card_PirateSharkAttack' }],
];

test.each(CARDS)('a card of type %s %o shows its effect', (actionCategory, actionDetails, expected) => {
  const card = detailsOf({ itemId: 7, energyRequired: 3, actionCategory, actionDetails });
  // Only the listed properties are compared, so a card may have more.
  expect(card).toMatchObject({ id: 7, energyRequired: 3, bg: `derby_cardbg_${actionCategory}`, ...expected });
});
