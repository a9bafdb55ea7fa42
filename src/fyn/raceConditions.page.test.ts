import { beforeEach, expect, test, vi } from 'vitest';
import { string } from '../core/strings.ts';
import { http } from '../vod/http.ts';
import { newWorld, ask as order } from '../vod/testing.ts';
import { theUser } from '../vod/users.ts';
import { createApi } from './api/fynAPI.ts';
import type { ActionReply, GameError, InventoryReply, PlotRecord } from './api/records.ts';
import { harvest, type OnResult, OPERATIONS, unlockWithBBs } from './farm/plots/actions/operations.ts';
import { fyn } from './fyn.ts';
import { theAccount } from './models/account.ts';
import type { PlotKey } from './models/gameEvents.ts';
import { theInventory } from './models/inventory.ts';
import { resync } from './models/resync.ts';
import { type ChangeResult, responseCallbacks, type SendRequest } from './ui/screen/sendChange.ts';
import { sell } from './zedo/sell.ts';
import './texts.ts';

const does = (send: SendRequest): Promise<ChangeResult> =>
  new Promise((end) =>
    send(
      ...responseCallbacks({
        context: 'Store',
        onSuccess: () => end('succeeded'),
        onRefused: () => end('refused'),
        onLostResponse: () => end('unknown'),
      }),
    ),
  );
const onPlot = (s_crd: string, operation: (plot: PlotKey, done: OnResult) => void): Promise<ChangeResult> =>
  new Promise((end) => operation({ gamesId: theUser.userId, plotType: 'sector', s_crd }, end));
const buy = (key: string, count: number) => (): Promise<ChangeResult> =>
  does((...back) => fyn.api.doBuyItem(itemIds[key] ?? '', count, 'bb', ...back));

const itemIds: Record<string, number> = {};
const ACTIONS = {
  buy: buy('Corn', 1),
  buyMore: buy('Corn', 10),
  sell: () =>
    new Promise<ChangeResult>((end) => {
      const stack = theInventory.mine()?.stacks.find(({ itemStringKey }) => itemStringKey === 'Hay');
      if (!stack) return end('refused');
      sell(stack, 2, end);
    }),
  harvest: () => onPlot('0_0', harvest),
  water: () => onPlot('0_1', (plot, done) => OPERATIONS.actionBuild?.(plot, done)),
  unlock: () => onPlot('3_0', (plot, done) => unlockWithBBs(plot, (send) => send, done)),
  exchange: () => does((...back) => fyn.api.doSwapFarm([['0_0', '0_1']], ...back)),
  draw: () => does((...back) => fyn.api.doWorkshopSpin({ type: 'coin', payType: 'fc', bet: 1 }, ...back)),
  otherDeals: () => does((...back) => fyn.api.getPersonalSales(true, ...back)),
  comment: () => does((...back) => fyn.api.postComment(theUser.userId, 'Lovely!', ...back)),
  bid: () => does((...back) => fyn.api.bidOn(1001, 60, ...back)),
};
type Action = keyof typeof ACTIONS;

/** A part of the URL of each action. */
const PATHS: Record<Action, string> = {
  buy: '/buy/1',
  buyMore: '/buy/10',
  sell: '/sell/',
  harvest: '/harvest',
  water: '/build',
  unlock: '/bbUnlock',
  exchange: '/swapPlots',
  draw: '/workshop/spin',
  otherDeals: '/personalStore/items',
  comment: '/comments',
  bid: '/bid',
};

const ask = <T>(question: (success: (answer: T) => void, fail: (error: GameError) => void) => void) =>
  new Promise<T>((done, fail) => question(done, (error) => fail(new Error(JSON.stringify(error)))));

beforeEach(async () => {
  vi.restoreAllMocks();
  document.body.replaceChildren();
  await newWorld('order');
  fyn.api = createApi();
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
  await order('POST', '/local/player', { to: 'fern', bb: 5000, points: 500, fc: 20 });
  await order('POST', '/local/give', { to: 'fern', items: { Corn: 1 } });
  await ask((...back) => theAccount.get(theUser.userId, ...back));
  await ask((...back) => theInventory.get(...back));
  for (const { itemStringKey, itemId } of theInventory.mine()?.stacks ?? []) itemIds[itemStringKey] = itemId;
});

const plotsOf = (plots: Record<string, PlotRecord> = {}): unknown =>
  Object.entries(plots).map(([key, { occupant, plotLocked }]) => [
    key,
    occupant.itemId,
    occupant.state,
    plotLocked,
  ]);

async function shown(): Promise<object> {
  const { stacks } = await ask<{ stacks: { itemId: number; count: number }[] }>((...back) =>
    theInventory.get(...back),
  );
  const { bb, cropCoins, credits } = fyn.user;
  const farm = theAccount.mine();
  return {
    money: [bb, farm?.credits, cropCoins, credits],
    barn: stacks.map(({ itemId, count }) => [itemId, count]),
    plots: plotsOf(farm?.sectors),
  };
}

async function stored(): Promise<object> {
  const { userId } = theUser;
  const { Accounts, Wallet } = await order<ActionReply>('GET', '/fynapi/user', undefined, 'fern');
  const { zedo } = await order<InventoryReply>(
    'GET',
    `/fynapi/1/user/${userId}/inventory`,
    undefined,
    'fern',
  );
  const { credits, fc, sectors } = Accounts?.[userId] ?? {};
  return {
    money: [credits, credits, fc, Wallet?.points],
    barn: Object.values(zedo.itemHash).map(({ itemId, count }) => [itemId, count]),
    plots: plotsOf(sectors),
  };
}

test.each<[first: Action, second: Action]>([
  ['buy', 'buyMore'],
  ['sell', 'buy'],
  ['harvest', 'sell'],
  ['water', 'unlock'],
  ['unlock', 'draw'],
  ['exchange', 'otherDeals'],
])('after %s and %s in parallel, in any order, the screens match the service', async (first, second) => {
  for (const wait of ['late', 'delay']) {
    await order('POST', '/local/fail', { path: PATHS[first], status: 200, [wait]: 150 });
    const slow = ACTIONS[first]();
    await new Promise((done) => setTimeout(done, 30));
    await ACTIONS[second]();
    await slow;
    await vi.waitFor(async () => expect(await shown(), wait).toEqual(await stored()));
  }
});

test('a slow, outdated response does not undo what the player has done elsewhere', async () => {
  await order('POST', '/local/fail', { path: PATHS.buy, status: 200, late: 150 });
  const slow = ACTIONS.buy();
  await new Promise((done) => setTimeout(done, 50));
  await order('POST', '/local/give', { to: 'fern', items: { Hay: 5 } });
  resync();
  await slow;
  await vi.waitFor(async () => expect(await shown()).toEqual(await stored()));
});

test('a single change needs no further requests', async () => {
  const asked = vi.spyOn(http, 'request');
  for (const action of ['harvest', 'water', 'buy', 'unlock'] as const)
    expect(await ACTIONS[action]()).toBe('succeeded');
  await new Promise((done) => setTimeout(done, 300));
  const urls = asked.mock.calls.map(([, url]) => url);
  expect(urls.filter((url) => /(user|inventory)\?|wallets/.test(url))).toEqual([]);
});

test.each<[Action, changes: { bb?: number; fc?: number; comments?: number }]>([
  ['buy', { bb: -5 }],
  ['unlock', { bb: -50 }],
  ['draw', { fc: -1 }],
  ['sell', { bb: 2 }],
  ['comment', { comments: 1 }],
  ['bid', { bb: -60 }],
])(
  'if the connection closes and the browser repeats "%s", it happens once, and the player is informed',
  async (action, { bb = 0, fc = 0, comments = 0 }) => {
    await order('POST', '/local/fail', { path: PATHS[action], status: 0, silent: true });
    expect(await ACTIONS[action]()).toBe('unknown');
    expect(document.body.textContent).toContain(string('bodyMayHaveWorked'));
    expect(await stored()).toMatchObject({ money: [5000 + bb, 5000 + bb, 20 + fc, 500] });
    const { count } = await ask<{ count: number }>((...back) =>
      fyn.api.getComments(theUser.userId, {}, ...back),
    );
    expect(count).toBe(comments);
    await vi.waitFor(async () => expect(await shown()).toEqual(await stored()));
  },
);

test.each<[form: string, refusal: (owner: string, plot: PlotRecord) => GameError]>([
  ['as part of the farm', (owner, plot) => ({ Accounts: { [owner]: { sectors: { sector_0_1: plot } } } })],
  [
    'as part of the farm, under the other field name',
    (owner, plot) => ({ accounts: { [owner]: { sectors: { sector_0_1: plot } } } }),
  ],
  ['on its own', (_, sector) => ({ sector })],
])('a refusal updates the plot to the current state, which it contains %s', async (_, refusal) => {
  const { userId } = theUser;
  const watered = `/fynapi/1/user/${userId}/plot/0_1${PATHS.water}`;
  const { Accounts } = await order<ActionReply>('POST', watered, {}, 'fern');
  const plot = Accounts?.[userId]?.sectors?.sector_0_1;
  if (!plot) return expect.fail('Nobody has watered the plot.');
  await order('POST', '/local/fail', { path: PATHS.water, status: 406, body: refusal(userId, plot) });
  expect(await ACTIONS.water()).toBe('refused');
  expect(theAccount.mine()?.sectors.sector_0_1).toMatchObject({ status: null });
});

test('a response with only the change of an amount leaves no outdated amount', async () => {
  const body = { Misc: { monetaryChange: { fc: 1 } } };
  await order('POST', '/local/fail', { path: PATHS.otherDeals, status: 201, body });
  await order('POST', '/local/player', { to: 'fern', fc: 19 });
  expect(await ACTIONS.otherDeals()).toBe('succeeded');
  await vi.waitFor(() => expect(fyn.user.cropCoins).toBe(19));
});
