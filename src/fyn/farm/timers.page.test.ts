import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { make } from '../../platform/dom.ts';
import type { FarmAccount, PlotRecord } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import type { Farm } from '../models/account.ts';
import '../ui/texts.ts';
import { plotOf } from './testing.ts';
import { Timers } from './timers.ts';

const SECOND = 1000;
const asked = vi.fn();

beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  vi.spyOn(fyn.api, 'getPlot').mockImplementation(asked);
  asked.mockClear();
});
afterEach(() => vi.useRealTimers());

function farmWith(record: Partial<PlotRecord>, isOwn = true) {
  const plot = plotOf('fern', { occupant: { itemId: 5 }, ...record });
  const farm: Farm = {
    ...({} as FarmAccount),
    gamesId: 'fern',
    relationship: isOwn ? 'self' : 'friend',
    sectors: { sector_0_0: plot },
    freeholds: {},
  };
  const timer = make('span', 'timer');
  const timers = new Timers({ farm, isOwn, elementOf: () => make('div', '', timer) });
  return { timers, timer };
}

test('a plot counts down, then requests its state at growing intervals while there is no response', () => {
  const { timers, timer } = farmWith({ timeRemainTillAction: { timeLeft: 65 } });
  timers.tick();
  expect(timer.textContent).toBe('1m\u00a05s');
  expect(asked).not.toHaveBeenCalled();
  vi.advanceTimersByTime(65 * SECOND);
  const questions = Array.from({ length: 60 }, () => {
    timers.tick();
    vi.advanceTimersByTime(SECOND);
    return asked.mock.calls.length;
  });
  expect(timer.textContent).toBe('');
  expect([0, 1, 2, 5, 6, 13, 14, 59].map((second) => questions[second])).toEqual([1, 1, 2, 2, 3, 3, 4, 5]);
});

const half = { itemId: 7, toxicity: 40, lastHormoneTime: 1_700_000_000 };
const details = { burstProb: 20, toxicityThreshold: 25, halfLife: 1800 };
test.each([
  { what: 'is no longer at risk', occupant: half, details, minutes: 31, questions: 1 },
  { what: 'is still at risk', occupant: half, details, minutes: 5, questions: 0 },
  {
    what: 'is known to be safe',
    occupant: { ...half, status: 'safe' },
    details: { ...details, burstProb: 0 },
    minutes: 31,
    questions: 0,
  },
  { what: 'has burst', occupant: { ...half, burstReason: 'toxicity' }, details, minutes: 31, questions: 0 },
])('a contestant that $what causes $questions requests', ({ occupant, details, minutes, questions }) => {
  const { timers } = farmWith({ type: 'contestPlot', occupant, details });
  vi.advanceTimersByTime(minutes * 60 * SECOND);
  timers.tick();
  timers.tick();
  expect(asked).toHaveBeenCalledTimes(questions);
});
