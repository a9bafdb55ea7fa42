/*
 * Tests `Derby` without a network or real time. `Player` replaces the socket with a stub and
 * serves cards from the `Card` list, while fake timers drive the recharge and the pause between
 * cards. Before each test a new derby enters its first round. The tests then advance the clock,
 * play cards and pass answers to the callbacks that `func` has recorded.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ItemId } from '../api/records.ts';
import { Card, Derby } from './headless.ts';

const [FISH, THEFT] = [
  Card.add({ itemId: 1, energyRequired: 2, actionCategory: 'Fish' }),
  Card.add({
    itemId: 2,
    energyRequired: 1,
    actionCategory: 'Offense',
    actionDetails: { name: 'Steal', target: { type: 'choose' } },
  }),
] as const;

/** Milliseconds. Cards that are played faster are rejected. */
const SPAM = 500;

const func = vi.fn<NonNullable<Derby['gsock']>['func']>();

class Player extends Derby {
  override onSpam = vi.fn();
  override onPending = vi.fn();
  override connect(): void {
    this.gsock = { online: () => true, disconnect: () => {}, func };
  }
  override getItem(id: ItemId, success: (card: Card) => void): void {
    const card = Card.get(id);
    if (card) success(card);
  }
}

let derby: Player;

beforeEach(() => {
  vi.useFakeTimers();
  func.mockReset();
  derby = new Player('me');
  derby.active({ derbyId: 'd', host: 'sea', port: 1, er: 4 });
  const energy = { level: 3, time: 0 };
  const lb = ['me', 'you', 'out'].map((userId) => ({
    userId,
    score: -1,
    status: userId === 'out' ? ('ELIMINATED' as const) : ('ACTIVE' as const),
  }));
  const round = { number: 1, start: Date.now() / 1000, duration: 8 };
  derby.update({ id: 'd', status: 'ACTIVE', lb, energy, round, cards: [1, 2] });
});

afterEach(() => {
  derby.close();
  vi.useRealTimers();
});

test('energy recharges by itself, twice as fast in the last light, until the player is eliminated', () => {
  expect(derby.players.map(({ userId }) => userId)).toEqual(['you']);
  // `er: 4` means 0.1 units every 400 ms. The first step comes at 450 ms and the 20th at 8050 ms,
  // so the level is 3 + 2 = 5.
  vi.advanceTimersByTime(8060);
  expect(derby.energy).toBeCloseTo(5);
  // At the normal rate, 4200 ms would give only about 6; steps of 200 ms give about 7.
  vi.advanceTimersByTime(4200);
  expect(derby.energy).toBeGreaterThan(6.8);
  derby.update({ id: 'd', status: 'ELIMINATED' });
  expect(derby.gsock).toBeUndefined();
  expect(vi.getTimerCount()).toBe(0);
});

test('a card is played once, returns to the hand without a response, and is replaced after a success', () => {
  // The derby counts its creation as the last play, so even the first card has to wait.
  vi.advanceTimersByTime(SPAM);
  expect(derby.use(0, undefined, FISH)).toBe(true);
  expect(derby.energy).toBeLessThan(1.5);
  expect(derby.use(1, { userId: 'you' }, THEFT)).toBe(false);
  expect(derby.onSpam).toHaveBeenCalled();
  vi.advanceTimersByTime(SPAM);
  expect(derby.use(0, undefined, FISH)).toBe(false);
  expect(derby.onPending).toHaveBeenCalledWith(0, FISH);

  // This answer has no data, so `use` adds the card id with which `action` finds the slot. The
  // energy spent is not refunded: the next attempt has about 1.3 units for a cost of 2.
  func.mock.calls[0]?.[2]({ status: 504 });
  expect([derby.playing.size, derby.cards[0]]).toEqual([0, FISH]);
  vi.advanceTimersByTime(SPAM);
  expect(() => derby.use(0, undefined, FISH)).toThrow('Insufficient Energy');

  // The failed attempt restarted the pause too, since `use` sets `ts` before it compares the
  // energy.
  vi.advanceTimersByTime(SPAM);
  expect(derby.use(1, { userId: 'you' }, THEFT)).toBe(true);
  expect(func.mock.lastCall?.[0]).toMatchObject({ cardId: 2, targets: ['you'] });
  func.mock.lastCall?.[2]({ derbyAction: 1, data: { energy: { level: 4 }, replaceCard: [2, 1] } });
  expect([derby.energy, derby.cards[1]]).toEqual([4, FISH]);
});
