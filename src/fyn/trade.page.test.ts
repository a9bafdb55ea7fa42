/*
 * Plays random purchases, sales, harvests and plantings, then compares two views of the same
 * player. `shown` reads the client's models, which the deeds are expected to keep up to date,
 * while `booked` asks the API directly. Deeds run one at a time, each awaited before the next,
 * with failures and clock jumps mixed in. All random choices come from one seeded generator.
 */
import { beforeEach, expect, test } from 'vitest';
import { http } from '../vod/http.ts';
import { ask, newWorld } from '../vod/testing.ts';
import { theUser } from '../vod/users.ts';
import { createApi } from './api/fynAPI.ts';
import type { ActionReply, GameError, InventoryReply } from './api/records.ts';
import { harvest, place } from './farm/plots/actions/operations.ts';
import { fyn } from './fyn.ts';
import { type Farm, theAccount } from './models/account.ts';
import { type Barn, theInventory } from './models/inventory.ts';
import { costsOf, type StoreItem, theStoreSummary } from './models/store.ts';
import { theWallet } from './models/wallet.ts';
import { onError } from './ui/screen/failures.ts';
import { processNotification } from './ui/screen/replies.ts';
import { sell } from './zedo/sell.ts';

/**
 * Differs from run to run. The title of the test contains it; put that number here to repeat the
 * same rolls.
 */
const SEED = Date.now() % 1e9;
const STEPS = 300;
const HOURS = 6 * 3_600_000;

/** The same numbers for the same seed. */
function dice(seed: number): (sides: number) => number {
  let state = seed;
  return (sides) => {
    // With seed 1 the state becomes 48,282, and `roll(6)` returns 0. Results range from 0 to
    // `sides - 1`. The product stays below 2^53, so the arithmetic is exact.
    state = (state * 48_271 + 11) % 2_147_483_647;
    return state % sides;
  };
}

/**
 * Turns a pair of callbacks into a promise. The error is written out as JSON so that a failing
 * test shows its contents.
 */
const answered = <T>(question: (success: (answer: T) => void, fail: (error: GameError) => void) => void) =>
  new Promise<T>((done, fail) => question(done, (error) => fail(new Error(JSON.stringify(error)))));
/**
 * Only waits for the end. The deeds call `done` after a failure too, as a failed deed is part of
 * the test.
 */
const ended = (work: (done: () => void) => void): Promise<void> => new Promise(work);
const barn = (): Promise<Barn> => answered<Barn>((...back) => theInventory.get(...back));
const farm = (): Promise<Farm> => answered<Farm>((...back) => theAccount.get(theUser.userId, ...back));
/**
 * This model reports a bare status, which is wrapped to fit the error that `answered` expects.
 */
const wallet = (): Promise<unknown> =>
  answered((done, fail) => theWallet.get(done, (status) => fail({ status })));
/**
 * Keyed by item, so the order of the stacks does not affect the comparison.
 */
const counts = (stacks: { itemId: number; count: number }[]): object =>
  Object.fromEntries(stacks.map(({ itemId, count }) => [itemId, count]));

beforeEach(async () => {
  await newWorld('trade');
  fyn.api = createApi();
  await ended((done) => theUser.me('fern', () => done(), done));
  http.apiKey = 'fern';
  await ask('POST', '/local/player', { to: 'fern', bb: 1e7, points: 1e5, fc: 50 });
});

/** What the player is shown. */
async function shown(): Promise<object> {
  const { credits: bb, fc } = await farm();
  // The answer itself is not used, but the request must finish before `fyn.user.credits` is read.
  await wallet();
  return { bb, fc, credits: fyn.user.credits, barn: counts((await barn()).stacks) };
}

/** What the service holds. */
async function booked(): Promise<object> {
  const { userId } = theUser;
  const { Accounts } = await answered<ActionReply>((...back) => fyn.api.getSelfFarm(...back));
  const { zedo } = await answered<InventoryReply>((...back) => fyn.api.getInventory(userId, ...back));
  // The wallet's `points` are compared with `fyn.user.credits`, whereas the `credits` of the
  // account are compared as `bb`.
  const { points } = await ask<{ points: number }>('GET', `/1/wallets/${userId}`, undefined, 'fern');
  const { credits: bb, fc } = Accounts?.[userId] ?? {};
  return { bb, fc, credits: points, barn: counts(Object.values(zedo.itemHash)) };
}

test(`money and barn fit the service's book after ${STEPS} deeds, of which some fail (seed ${SEED})`, async () => {
  const roll = dice(SEED);
  const offers = await new Promise<StoreItem[]>((done) =>
    theStoreSummary.search(({ soldOut }) => !soldOut, done),
  );
  const plots = Object.values((await farm()).sectors).filter(({ plotLocked }) => !plotLocked);
  // For an empty list the index is NaN and the result undefined, despite the type. The deeds that
  // filter stacks check for this.
  const pick = <T>(list: T[]): T => list[roll(list.length)] as T;

  const deeds: (() => Promise<void>)[] = [
    () =>
      ended((done) => {
        const offer = pick(offers);
        const [cost] = costsOf(offer);
        if (!cost || cost.payType === 'pp') return done();
        const finish = (reply: Parameters<typeof processNotification>[0]): void => {
          processNotification(reply);
          done();
        };
        // A refused purchase also resolves the promise; otherwise the loop would hang here.
        const failed = onError('Store', () => done());
        fyn.api.doBuyItem(offer.specialId ?? offer.itemId, 1 + roll(3), cost.payType, finish, failed);
      }),
    async () => {
      const { stacks } = await barn();
      const stack = pick(stacks.filter(({ canNotSell, sellPrice }) => !canNotSell && sellPrice));
      if (!stack) return;
      // For a stack of 5 the roll is 0 to 4, so 1 to 5 items are sold and never more than it
      // holds.
      await ended((done) => sell(stack, 1 + roll(stack.count), () => done()));
    },
    () => ended((done) => harvest(pick(plots), undefined, () => done())),
    async () => {
      const { stacks } = await barn();
      const seed = pick(stacks.filter(({ itemTypeName }) => itemTypeName === 'crop'));
      if (!seed) return;
      await ended((done) =>
        place(pick(plots), seed.itemId, { source: 'inventory', location: seed.id }, () => done()),
      );
    },
  ];

  for (let step = 1; step <= STEPS; step++) {
    // About one step in ten prepares a failure. The deed that follows is chosen independently, so
    // it need not be the one affected.
    if (roll(10) === 0)
      await ask('POST', '/local/fail', {
        path: pick(['/buy/', '/sell/', '/harvest', '/place/']),
        status: pick([0, 500, 406]),
      });
    if (roll(10) === 0) await ask('POST', '/local/clock', { advance: HOURS });
    await pick(deeds)();
    // Compares after every tenth deed, which makes 30 comparisons in 300 steps and narrows a
    // mismatch down to ten deeds.
    if (step % 10 === 0) expect(await shown(), `step ${step}`).toEqual(await booked());
  }
}, 120_000);
