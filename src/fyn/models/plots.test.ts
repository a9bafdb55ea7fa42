/*
 * Checks how plot records from the service become what screens draw: first the status word alone,
 * then the whole preparation with a full, a timed and a nearly empty record, and last the renaming
 * of short keys.
 */
import { expect, test } from 'vitest';
import type { PlotRecord } from '../api/records.ts';
import { getStatus, mapShortKeys, preparePlot } from './plots.ts';

const plot = (changes: Partial<PlotRecord>): PlotRecord => ({
  type: 'dirtPlot',
  land: { id: 9, icon: 'Dirt' },
  occupant: { itemId: 3, icon: 'Corn', state: 'ripe' },
  state: '',
  actions: {},
  details: {},
  ...changes,
});

// The word follows "needs" or "has" and one more character, so needs_water gives water. An empty
// type suppresses it, while a trade outranks the status.
test.each<[status: string | undefined, changes: Partial<PlotRecord>, word: string | null]>([
  ['needs_water', {}, 'water'],
  ['has_bugs', {}, 'bugs'],
  ['has_harvest', {}, 'harvest'],
  ['growing', {}, null],
  [undefined, {}, null],
  ['needs_water', { type: '' }, null],
  ['needs_water', { details: { trade: { user1: 'u', user2: 'v', items: {}, expiry: 1 } } }, 'trade'],
])('the status %s with %o becomes %s', (status, changes, word) => {
  expect(getStatus(plot({ occupant: { itemId: 3, status }, ...changes }))).toBe(word);
});

test('a plot is prepared with its pictures, its treatments and the time when it is ready', () => {
  const occupant = { itemId: 3, icon: 'Corn', state: 'ripe', handled: { moss: { actions: ['wand'] } } };
  const record = plot({ occupant, timeRemainTillAction: { timeLeft: 60 } });
  // Read before the call, so 60 seconds left must end no earlier than this moment plus 60,000 ms.
  const before = Date.now();
  const ready = preparePlot({}, 'fern', record, { s_crd: '0_1', plotType: 'sector' });
  expect(ready).toMatchObject({ s_crd: '0_1', gamesId: 'fern', wanded: true });
  expect([ready.landImgUrl, ready.itemImgUrl]).toEqual([
    '/images/fyn/Dirt/200/200/png',
    '/images/fyn/Corn_ripe/200/200/png',
  ]);
  expect(ready.timeRemainTillAction?.endsAt).toBeGreaterThanOrEqual(before + 60_000);
  // An end time that the record already carries overrides the computed one.
  const timed = plot({ timeRemainTillAction: { timeLeft: 60, endsAt: 7 } });
  const given = preparePlot({}, 'fern', timed, { s_crd: '0_1', plotType: 'sector' });
  expect(given.timeRemainTillAction?.endsAt).toBe(7);
  // An empty plot may arrive with hardly any fields.
  const sent: PlotRecord = JSON.parse('{"type":"dirtPlot"}');
  // Without default details and occupant, the status lookup would throw here. The default item 0
  // yields no picture.
  const empty = preparePlot({}, 'fern', sent, { s_crd: '0_1', plotType: 'sector' });
  expect([empty.itemImgUrl, empty.status, empty.actions]).toEqual([undefined, null, {}]);
});

test('abbreviated field names of a pet become readable at every depth', () => {
  // An array is copied as an object keyed by index, so [2] becomes { 0: 2 }.
  const record = { st: 'ill', ds: { st: 1, rest: [2] } };
  expect(mapShortKeys(record, { st: 'healthStatus', ds: 'donations' })).toEqual({
    healthStatus: 'ill',
    donations: { healthStatus: 1, rest: { 0: 2 } },
  });
});
