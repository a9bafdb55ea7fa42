/*
 * Exercises the page's cached models together: each test logs in as the player "fern" in a fresh
 * world, reads data through a model, changes it or marks it as outdated, and then checks what the
 * next read returns. Spies on the request functions count how often the service is asked, which
 * separates a cached answer from a new one. Listeners on window show which events the models
 * raise. Replies that the service would not normally give are arranged beforehand with a POST to
 * "/local/fail". The models are shared by all tests, so the setup before each test must finish
 * first.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { now } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import { toPromise } from '../../core/flow.ts';
import { listen, raise } from '../../platform/events.ts';
import { saveNow } from '../../vod/cache.ts';
import { savePrivateRecord } from '../../vod/deviceOwner.ts';
import { http } from '../../vod/http.ts';
import { newWorld, ask as request } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import { createApi } from '../api/fynAPI.ts';
import type { GameError } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { type Farm, theAccount } from './account.ts';
import { emotes, generateEmoteHash } from './emotes.ts';
import { theFarmerProfile } from './farmers.ts';
import { theFeeds } from './feeds.ts';
import type { Money, PlotKey } from './gameEvents.ts';
import { type Barn, theInventory } from './inventory.ts';
import { type Item, theItem } from './items.ts';
import { theLevels } from './levels.ts';
import { thePandemic } from './pandemic.ts';
import { refreshWallet } from './resync.ts';
import { sisterUser } from './sister.ts';
import { clearWishes, theWishList } from './social.ts';
import { clearTrophyCache, theCompletedTrophies } from './trophies.ts';

/**
 * Turns a pair of callbacks into a promise. Callers spread `back` as the last two arguments of a
 * model's method. The whole error becomes the message as JSON, so a test can look for its
 * `stringKey` with `toThrow`.
 */
const ask = <T>(
  question: (success: (answer: T) => void, fail: (error: GameError) => void) => void,
): Promise<T> =>
  new Promise((done, fail) => question(done, (error) => fail(new Error(JSON.stringify(error)))));

// Spies of the previous test are removed first, so that they do not intercept the requests of this
// setup. The login is awaited because the tests read `theUser.userId` at once.
beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('models');
  fyn.api = createApi();
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
});

test("reading the player's own farm prepares its plots for display and updates the money", async () => {
  const money: Money[] = [];
  // Listens before the farm is read, because the event is raised during the read and would
  // otherwise be missed.
  const stop = listen(window, 'fyn.money', (news) => money.push(news));
  const farm = await ask<Farm>((...back) => theAccount.get(theUser.userId, ...back));
  stop();
  expect(Object.keys(farm.sectors)).toHaveLength(35);
  const plots = Object.values(farm.sectors);
  expect(plots.map(({ status }) => status)).toEqual(expect.arrayContaining(['water', 'harvest']));
  expect(plots.some(({ plotLocked }) => plotLocked)).toBe(true);
  // Comparing the whole list also proves that one read raises exactly one money event.
  expect(money).toEqual([{ bb: farm.credits, cropCoins: farm.fc, credits: fyn.user.credits }]);
  // The second call needs no request, and its callback runs synchronously.
  const asked = vi.spyOn(http, 'request');
  // Serves as both success and failure callback. The check for `farm` as its argument tells the
  // two apart, and the missing `await` before it requires a synchronous answer.
  const found = vi.fn();
  theAccount.get(theUser.userId, found, found);
  expect(found).toHaveBeenCalledWith(farm);
  expect(asked).not.toHaveBeenCalled();
});

test('a slow response to an earlier harvest does not reduce the progress to a super gift', async () => {
  const farm = await ask<Farm>((...back) => theAccount.get(theUser.userId, ...back));
  const plot = Object.values(farm.sectors).find(({ occupant }) => occupant.superGiftCycle);
  if (!plot?.itemId) throw new Error('No crop on the farm leads to a super gift.');
  // The lower number arrives last, like a response that was overtaken. The progress must stay at 5
  // instead of falling to 4.
  for (const harvests of [5, 4]) theAccount.setSuperGiftProgress(plot.itemId, harvests);
  expect(theAccount.plot(plot)?.occupant.superGiftProg).toBe(5);
});

test('the VIP status of a player ends on time, whatever screen is open', async () => {
  await ask<Farm>((...back) => theAccount.get(theUser.userId, ...back));
  // Puts the profile into the cache, so that its absence further down means it was dropped and not
  // that it was never read.
  await new Promise<unknown>((done) => theFarmerProfile.get(theUser.userId, done));
  // The time is in whole seconds and lies at least one second ahead. At 10,400 ms, for example,
  // 10.4 is rounded up to 11 and the end is second 12, which is 1.6 seconds away.
  const vipExpireTime = Math.ceil(now() / 1000) + 1;
  theAccount.applyReply({ Accounts: { [theUser.userId]: { vipExpireTime } } });
  expect(fyn.user.isVIP).toBe(true);
  // The auction house relies on this profile, and must admit a player who has just bought VIP time.
  expect(theFarmerProfile.getFromCache(theUser.userId)).toBeNull();
  // Nothing is read or applied while this waits, so the status has to end by itself.
  await vi.waitFor(() => expect(fyn.user.isVIP).toBe(false));
});

test('a response changes only the fields it contains, and reports the changed plots', async () => {
  const farm = await ask<Farm>((...back) => theAccount.get(theUser.userId, ...back));
  const [key = '', plot] = Object.entries(farm.sectors)[0] ?? [];
  const changed: PlotKey[] = [];
  const stop = listen(window, 'fyn.plot', (which) => changed.push(which));
  // The reply mixes three cases: fields with new values, a `note` that is present but undefined
  // and must not erase the known one, and an account of someone else whose credits must not end up
  // here.
  theAccount.applyReply({
    Accounts: {
      [theUser.userId]: {
        credits: 5,
        plotRentals: { rent1: 9 },
        note: undefined,
        sectors: plot && { [key]: plot },
      },
      nobody: { credits: 1 },
    },
  });
  stop();
  expect(theAccount.mine()).toMatchObject({ credits: 5, plotRentals: { rent1: 9 }, note: farm.note });
  // The plot was sent back with the same content and is still reported, once. Neither the other
  // fields nor the other account lead to a plot event.
  expect(changed).toEqual([{ gamesId: theUser.userId, plotType: 'sector', s_crd: plot?.s_crd }]);
});

test('a change made while the farm is loading is not overwritten by an older response', async () => {
  const asked = vi.spyOn(http, 'request');
  // Not awaited on purpose: the promise runs the question immediately, so the request is already
  // under way when the reply below is applied.
  const farm = ask<Farm>((...back) => theAccount.get(theUser.userId, ...back));
  theAccount.applyReply({ Accounts: { [theUser.userId]: { credits: 1 } } });
  // The credits of 1 exist only on this page, while the service still has 500. The first response
  // may be older than the change, so it is discarded and the farm is requested a second time,
  // which makes two requests.
  expect((await farm).credits).toBe(500);
  expect(asked).toHaveBeenCalledTimes(2);
});

test('a farm stays cached while it is read again, and changes made meanwhile are kept', async () => {
  const before = await ask<Farm>((...back) => theAccount.get(theUser.userId, ...back));
  const [key = '', plot] = Object.entries(before.sectors).find(([, { plotLocked }]) => !plotLocked) ?? [];
  if (!plot) return expect.fail('Fern has no open plot.');
  theAccount.expire(theUser.userId);
  // Expiring only marks the farm as outdated. Screens can go on drawing it until the new one
  // arrives.
  expect(theAccount.mine()?.sectors).toEqual(before.sectors);
  const asked = vi.spyOn(http, 'request');
  const after = ask<Farm>((...back) => theAccount.get(theUser.userId, ...back));
  // Sends a copy of the plot, so that a comparison by identity can show whether the cached plot
  // was replaced.
  theAccount.applyReply({ Accounts: { [theUser.userId]: { credits: 7, sectors: { [key]: { ...plot } } } } });
  expect([theAccount.mine()?.sectors[key] === plot, fyn.user.bb]).toEqual([false, 7]);
  // The farm handed out earlier keeps its old plot: a change builds new objects and does not alter
  // those that a caller may still hold.
  expect(before.sectors[key]).toBe(plot);
  expect((await after).credits).toBe(500);
  expect([asked.mock.calls.length, fyn.user.bb]).toEqual([2, 500]);
});

test('after a restart, valid wishes and trophies come from the cache, outdated ones do not', async () => {
  const { userId } = theUser;
  const readAll = async (): Promise<unknown[]> => [
    await ask((...back) => theWishList.get(userId, {}, ...back)),
    await ask((...back) => theCompletedTrophies.get(userId, ...back)),
  ];
  // Imitates a reload of the page. Saving has to come first, because `forget` empties the memory
  // and `init` can only bring back what was stored.
  const startAgain = (): void => {
    saveNow();
    for (const cache of [theWishList, theCompletedTrophies]) cache.forget().init();
  };
  const before = await readAll();
  startAgain();
  const asked = vi.spyOn(http, 'request');
  expect([await readAll(), asked.mock.calls.length]).toEqual([before, 0]);
  clearWishes();
  clearTrophyCache();
  startAgain();
  await readAll();
  // One request for each of the two caches: the outdated entries were not revived by the restart.
  expect(asked).toHaveBeenCalledTimes(2);
});

test('after a long absence, data that many letters mention is not read again for each of them', async () => {
  await ask<Farm>((...back) => theAccount.get(theUser.userId, ...back));
  const [asked, barn] = [vi.spyOn(window, 'fetch'), vi.fn()];
  const stop = listen(window, 'fyn.barn', barn);
  // Nine rounds stand for nine letters that arrive together. The loop never yields, so all the
  // calls fall before the first microtask.
  for (let i = 0; i < 9; i++) {
    theInventory.expireAll();
    refreshWallet();
    theFeeds.read();
  }
  const about = (place: string): number =>
    asked.mock.calls.filter(([url]) => String(url).includes(place)).length;
  // A cache that is marked as outdated during a request sends one more.
  await vi.waitFor(() => expect(['/fynapi/user?', '/feeds/'].map(about)).toEqual([2, 1]));
  // The farm also contains the credits, and may arrive before the wallet is requested again.
  expect([1, 2]).toContain(about('/wallets/'));
  stop();
  // The first `expireAll` queues the notification and sets `isNotifying`; the other eight return
  // early, so that nine calls raise one event.
  expect(barn).toHaveBeenCalledOnce();
});

test('a refusal is not cached', async () => {
  // The refusal comes with status 200, so only its body reveals it. It still reaches the success
  // callback, which is why the first `ask` below resolves.
  const refusal = { Notification: [{ type: 'error', stringKey: { value: 'bodyServerBusy' } }] };
  await request('POST', '/local/fail', { path: 'wishlist', status: 200, body: refusal, times: 1 });
  const wishes = () => ask<unknown>((...back) => theWishList.get(theUser.userId, {}, ...back));
  expect(await wishes()).toMatchObject(refusal);
  expect(await wishes()).not.toMatchObject(refusal);
});

test('the next player sees no cached data of the previous one', async () => {
  // Kept in a constant, because `theUser.userId` changes with the next login while the test still
  // asks for this farm.
  const { userId: fern } = theUser;
  savePrivateRecord('mhuser', { userId: 'cat' });
  expect(sisterUser()).toBe('cat');
  await ask<Farm>((...back) => theAccount.get(fern, ...back));
  await new Promise<void>((done, fail) => theUser.me('moss', () => done(), fail));
  http.apiKey = 'moss';
  const farm = await ask<Farm>((...back) => theAccount.get(fern, ...back));
  // A cached copy would still describe the farm as the player's own. The value "friend" shows that
  // it was read again for the new player.
  expect([farm.relationship, sisterUser()]).toEqual(['friend', undefined]);
});

test('a late response for the previous player does not change the money of the next one', async () => {
  // Taken before the spy replaces it, so that the delayed call goes straight to the real function.
  const { fetch } = window;
  let enter = (): void => {};
  const moss = new Promise<void>((done) => {
    enter = done;
  });
  // The answer is fetched for the first player and then held back until `enter` is called. Only
  // one call is delayed, so the login of the next player can pass.
  const asked = vi.spyOn(window, 'fetch').mockImplementationOnce(async (...question) => {
    const answer = await fetch(...question);
    await moss;
    return answer;
  });
  const farm = ask<Farm>((...back) => theAccount.get(theUser.userId, ...back));
  // The farm request must have used up the delayed call before the login starts. Otherwise the
  // login could be the one held back, and it would wait for its own end.
  await vi.waitFor(() => expect(asked).toHaveBeenCalled());
  await new Promise<void>((done, fail) => theUser.me('moss', () => done(), fail));
  const money = vi.fn();
  const stop = listen(window, 'fyn.money', money);
  enter();
  // The late response still answers its caller; it just must not raise a money event for the new
  // player.
  await farm;
  stop();
  expect(money).not.toHaveBeenCalled();
});

test('items are found by id and by key, in groups, and unknown ones are requested once', async () => {
  const { stacks } = await ask<Barn>((...back) => theInventory.get(...back));
  const [first] = stacks;
  const asked = vi.spyOn(http, 'request');
  const byId = await ask<Item>((...back) => theItem.one(first?.itemId ?? 0, ...back));
  const byKey = await ask<Item>((...back) => theItem.one(first?.itemStringKey ?? '', ...back));
  expect([byId, byId.itemImgUrl.includes(byId.icon)]).toEqual([byKey, true]);
  asked.mockClear();
  // With at most 500 keys per request, 1001 ids are split into groups of 500, 500 and 1, hence
  // three requests.
  const many = Array.from({ length: 1001 }, (_, i) => 900_000 + i);
  expect(await ask((...back) => theItem.all(many, ...back))).toEqual([]);
  expect(asked).toHaveBeenCalledTimes(3);
  // Unknown ids were stored as entries without an item, so asking again sends nothing and the
  // count stays at three.
  await ask((...back) => theItem.all(many, ...back));
  expect(asked).toHaveBeenCalledTimes(3);
  await expect(ask((...back) => theItem.one(900_000, ...back))).rejects.toThrow('bodyMissingItems');
});

test('several stacks of one item are found as one', async () => {
  await ask<Barn>((...back) => theInventory.get(...back));
  const barn = theInventory.mine();
  const [stack] = barn?.stacks ?? [];
  if (!barn || !stack) return expect.fail('Fern has an empty barn.');
  // Changes the cached barn in place, so that `search` finds a second stack of the same item
  // without any request.
  barn.stacks.push({ ...stack, id: 'another', count: 5 });
  const found = vi.fn();
  theInventory.search(({ itemId }) => itemId === stack.itemId, found, vi.fn());
  // The merged stack keeps the fields of the first one. With counts of 3 and 5 it has 8, while the
  // cached stack must still have 3: `byItem` adds to a copy, or the expected sum here would be too
  // high.
  expect(found).toHaveBeenCalledWith([{ ...stack, count: stack.count + 5 }]);
});

test('some emotes are animated although the service does not say so', async () => {
  const known = ['SantaCatEmote', 'santacatemote'].map((key, id) => ({ id, key, icon: key }));
  // An invalid entry does not affect the others.
  const premium = [null, ...known];
  await request('POST', '/local/fail', { path: '2/emotes', status: 200, body: { default: [], premium } });
  await ask<void>(generateEmoteHash);
  // The two keys differ only in case, and just the first gets its 80 frames, so the lookup
  // respects case. The invalid entry leaves no gap in the list.
  expect(emotes.premium.map(({ frames }) => frames)).toEqual([80, undefined]);
});

test('levels are cached for a day or until the player wins a trophy, and for minutes if they cannot be read', async () => {
  // A list of ids goes through `fetchBatch`, whereas the single id further down uses `fetch`, so
  // both ways of reading are covered.
  const levels = () => toPromise((found, fail) => theLevels.get([theUser.userId, 'nobody'], found, fail));
  const asked = vi.spyOn(http, 'request');
  const known = { s: expect.any(Number), r: expect.any(Number), _expire: expect.any(Number) };
  // Neither level may have `u`: both come from rows of the service, and only the substitute made
  // by `unknown` carries that field.
  const found = { [theUser.userId]: known, nobody: { ...known, s: 0, r: 0 } };
  expect(await levels()).toEqual(found);
  await levels();
  expect(asked).toHaveBeenCalledOnce();
  // The trophy event makes `theLevels` drop this player, so the next read sends a request and
  // meets the arranged failure instead of finding the level of the day.
  clearTrophyCache();
  await request('POST', '/local/fail', { path: 'gscores', status: 500, times: 1 });
  const lost = await toPromise<{ _expire: number }>((found, fail) =>
    theLevels.get(theUser.userId, found, fail),
  );
  expect(lost).toMatchObject({ u: theUser.userId, s: 0, r: 0 });
  // The entry was made slightly earlier with five minutes to live, so the remaining time can be
  // less than that but not more.
  expect((lost?._expire ?? 0) - now()).toBeLessThanOrEqual(5 * MINUTE);
});

test('the pet of a farm is cached until the farm is read again, and can be updated', async () => {
  const { userId } = theUser;
  // Nothing is cached yet, so there is no entry to update and the result is undefined.
  expect(thePandemic.update(userId, { st: 1 })).toBeUndefined();
  const known = await toPromise<{ pandemic: object }>((found, fail) => thePandemic.get(userId, found, fail));
  expect(known).toMatchObject({ pandemic: { icon: 'Hedgehog', phase: 1, actions: {} } });
  const ex = Math.ceil(now() / 1000) + 60;
  const changed = { st: 1, pt: { id: 7, ex }, ds: { rc: 0 }, timeRemainTillAction: { timeLeft: 60 } };
  expect(thePandemic.update(userId, changed)).toMatchObject({
    healthStatus: 1,
    protectionItem: { id: 7 },
    actions: { research: 1 },
  });
  expect(thePandemic.construct({ ds: { rc: 1 } }).actions).toEqual({});
  // `ex` is in seconds and `_expire` in milliseconds. The entry becomes outdated at the moment
  // given for the protection item.
  expect(thePandemic.getFromCache(userId)?._expire).toBe(ex * 1000);
  raise(window, 'fyn.farm', userId);
  expect(thePandemic.getFromCache(userId)).toBeNull();
});
