import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { now, setClock } from '../../core/clock.ts';
import { reportNoResponse, reportResponse, retryWhenOnline } from '../../core/connection.ts';
import { make, remove } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { liveWidgets } from '../../platform/widget.ts';
import { joinTabs } from '../../vod/browserTabs.ts';
import type { SystemNotice, TubeMessage } from '../../vod/records.ts';
import { ask, newWorld, variants } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import type { DerbyResult, DerbyRound } from '../api/derbyRecords.ts';
import { createApi } from '../api/fynAPI.ts';
import { GSock } from '../api/gsock.ts';
import type { StoreOffer } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { deliver } from '../models/gameEvents.ts';
import { theInventory } from '../models/inventory.ts';
import { theItem } from '../models/items.ts';
import { type ConnectionCallbacks, connectTo } from './connection.ts';
import { showDerby } from './derbyView.ts';
import { logRow } from './logs.ts';
import { tiersOf } from './tickets.ts';
import { bandsOf } from './tierRewards.ts';
import '../texts.ts';

vi.mock('./connection.ts', { spy: true });

const func = vi.fn<GSock['func']>();
let server: ConnectionCallbacks;
let me = '';
let moss = '';

beforeEach(async () => {
  vi.restoreAllMocks();
  func.mockReset();
  await newWorld('derby');
  const main = make('div');
  main.id = 'main';
  stage(390, 700, main);
  vi.mocked(connectTo).mockImplementation((_id, _port, callbacks) => {
    server = callbacks;
    return Object.assign(Object.create(GSock.prototype), { func, disconnect: () => {} });
  });
  fyn.api = createApi();
  const player = new User();
  player.initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  me = theUser.userId;
  moss = await ask('GET', '/1/names/Moss');
  await new Promise<void>((done) => theItem.all([SMALL, MEDIUM, THEFT], () => done()));
});

afterEach(() => setClock(Date.now()));

/** Item ids of cards: two that fish, and one that steals from a player of choice. */
const [SMALL, MEDIUM, THEFT] = [675, 676, 681];
const SERVER = { host: 'localhost', port: 10001, er: 40 };

const find = (selector: string): HTMLElement | null => document.querySelector<HTMLElement>(selector);
const seen = (selector: string): Promise<HTMLElement> =>
  vi.waitFor(() => {
    const found = find(selector);
    if (!found) throw new Error(`There is no ${selector}.`);
    return found;
  });
const tap = async (selector: string): Promise<void> => press(await seen(selector));

const round = (starts: number, more: Partial<DerbyRound> = {}): DerbyRound => ({
  id: 'd1',
  status: 'ACTIVE',
  round: { number: 1, start: now() / 1000 + starts, duration: 20 },
  lb: [me, moss].map((userId) => ({ userId, score: -1, status: 'ACTIVE' })),
  cards: [SMALL, THEFT],
  energy: { level: 5, time: 0 },
  score: 0,
  ...more,
});
const sendRound = (data: DerbyRound): void => server.message({ derbyRoundUpdate: 1, data });

const notice = (system: SystemNotice): TubeMessage => ({ msgId: '1', created: '', system });

function begin(): void {
  showDerby();
  const system = { derbyStart: 1, ...SERVER, data: { id: 'd1', start: now() / 1000 + 9, lb: round(9).lb } };
  expect(deliver('derby', notice(system))).toBe(true);
}

test('a double tap plays a card once; without a response it can be played again, and a late response still counts', async () => {
  begin();
  sendRound(round(-1));
  const card = await seen(`#card_${SMALL}`);
  press(card);
  press(card);
  expect(func).toHaveBeenCalledTimes(1);
  expect(func.mock.calls[0]?.[0]).toMatchObject({ derbyId: 'd1', cardId: SMALL, targets: [null] });
  func.mock.calls[0]?.[2]({ status: 504 });
  press(card);
  expect(func).toHaveBeenCalledTimes(2);
  card.focus();

  const data: DerbyResult = {
    actionName: 'Fish',
    status: 'success',
    totalWeight: 12,
    energy: { level: 1.5, time: 0 },
    replaceCard: [SMALL, MEDIUM],
  };
  server.message({ derbyAction: 1, data });
  expect(document.activeElement).toBe(await seen(`#card_${MEDIUM}`));
  expect(find(`#card_${SMALL}`)).toBeNull();
  expect(find('.me .catch')?.textContent).toContain('12');
  await vi.waitFor(() => expect(find('.units')?.textContent).toBe('1'));
  // The second play is refused, because the card is gone. This must not cause a reconnection.
  const error = { stringKey: 'bodyInvalidSelection', message: 'You have no such card.' };
  func.mock.calls[1]?.[2]({ derbyAction: 1, data: { error } });
  expect([find('.round .hint')?.textContent, vi.mocked(connectTo).mock.calls.length]).toEqual(['', 1]);

  // A reloaded page shows the same before the server sends anything.
  const head = { userId: moss, weight: 15 };
  const notice = { gamesId: moss, status: 'success', targetId: me };
  for (const data of [
    { ...notice, actionName: 'Point', duration: 9 },
    { ...notice, actionName: 'Point', duration: 9, head, numBlocks: 2 },
    { ...notice, actionName: 'Steal', totalWeight: 7 },
  ]) {
    server.message({ derbyActionNotify: 1, data });
  }
  expect(find('.me .catch')?.textContent).toContain('7');
  const look = () =>
    ['.pointer', '.crown', '.blocks', '.card', '.catch', '.units'].map((part) =>
      [...document.querySelectorAll<HTMLElement>(part)].map((one) => [
        one.closest('.fisher, .card')?.id,
        one.style.getPropertyValue('--size'),
        one.textContent,
      ]),
    );
  await seen('.pointer');
  const before = look();
  const kept = { ...localStorage };
  remove(await seen('#derby'));
  Object.assign(localStorage, kept);
  showDerby();
  await vi.waitFor(() => expect(look()).toEqual(before));
});

test('an unreachable derby reconnects by itself, unless the player has given up on it', async () => {
  begin();
  sendRound(round(-1));
  await seen('.round');
  vi.mocked(connectTo).mockClear();
  reportNoResponse();
  server.givenUp();
  expect(find('#confirmModal')).not.toBeNull();
  reportResponse();
  await vi.waitFor(() => expect(connectTo).toHaveBeenCalledOnce());
  server.online(true);
  expect(find('#confirmModal')).toBeNull();

  reportNoResponse();
  server.givenUp();
  await tap('#noConfirm');
  expect(find('#wait .button')).not.toBeNull();
  const back = new Promise<void>((done) => retryWhenOnline(done));
  reportResponse();
  await back;
  window.dispatchEvent(new Event('focus'));
  expect(connectTo).toHaveBeenCalledOnce();
});

test('the next player on the device does not enter the derby of the previous one', async () => {
  begin();
  sendRound(round(-1));
  await seen('.round');
  const kept = { ...localStorage };
  remove(await seen('#derby'));
  Object.assign(localStorage, kept);
  vi.mocked(connectTo).mockClear();
  User.instance.initUser(await new Promise((done, fail) => theUser.me('moss', done, fail)));
  showDerby();
  await seen('.tier .play');
  expect(connectTo).not.toHaveBeenCalled();
});

test('a card that was played in one tab disappears from the hand in the others', async () => {
  joinTabs();
  const other = new BroadcastChannel('tabs');
  begin();
  sendRound(round(-1));
  await tap(`#card_${SMALL}`);
  const shared = new Promise<MessageEvent>((done) => {
    other.onmessage = done;
  });
  const data = { actionName: 'Fish', status: 'success', totalWeight: 12, replaceCard: [SMALL, MEDIUM] };
  func.mock.calls[0]?.[2]({ derbyAction: 1, data });
  await seen(`#card_${MEDIUM}`);
  // Resets the hand. The same message must also update this tab if another one has played the card.
  sendRound(round(-1));
  await seen(`#card_${SMALL}`);
  other.postMessage((await shared).data);
  await seen(`#card_${MEDIUM}`);
  expect(find('.me .catch')?.textContent).toContain('12');
  other.close();
});

test('the leader keeps the crown in the next round, but not the weight of the previous one', async () => {
  begin();
  sendRound(round(-1));
  const data = { gamesId: moss, actionName: 'Fish', status: 'success', head: { userId: moss, weight: 15 } };
  await seen('.round');
  server.message({ derbyActionNotify: 1, data });
  expect(find('.top .catch:not([hidden])')?.textContent).toContain('15');
  const { lb } = round(0);
  sendRound(round(-1, { lb: lb.toReversed(), round: { number: 2, start: now() / 1000 - 1, duration: 20 } }));
  await vi.waitFor(() => expect(find('.top .catch')?.hidden).toBe(true));
  expect(find('.top')?.dataset.uid).toBe(moss);
});

test('a card with a target waits until the player chooses one, and can be cancelled', async () => {
  begin();
  sendRound(round(-1));
  await tap(`#card_${THEFT}`);
  await tap(`#card_${SMALL}`);
  expect(func).not.toHaveBeenCalled();
  await new Promise((done) => setTimeout(done, 450));
  expect(find(`#card_${SMALL} .charge`)?.style.transform).toBe('scaleY(1)');
  await tap(`#card_${THEFT}`);
  expect(find('.choosable')).toBeNull();
  await tap(`#card_${THEFT}`);
  await tap('.choosable');
  expect(func.mock.calls.map(([body]) => body)).toMatchObject([{ cardId: THEFT, targets: [moss] }]);
  // The response contains only what has changed.
  func.mock.calls[0]?.[2]({
    derbyAction: 1,
    data: { actionName: 'Steal', status: 'noFish', targetWeight: 0, energy: { level: 1, time: 0 } },
  });
  expect(find('.risen .weight')?.textContent).toContain('0');
  expect(find('.card.waiting')).toBeNull();
});

test('the client waits for the first round even if it is late, and then ignores older notices', async () => {
  begin();
  setClock(now() + 12_000);
  await new Promise((done) => setTimeout(done, 400));
  expect(find('.meeting')).not.toBeNull();
  sendRound(round(-1));
  await seen('.round');
  deliver('derby', notice({ derbyStart: 1, ...SERVER, data: { id: 'd1', start: 1, lb: round(0).lb } }));
  // During the round, only the progress of another derby appears as a notification.
  const others = ['d1', 'd2'].map((id) => ({ id, numPlayers: 2, playersReqd: 3 }));
  expect(others.map((data) => deliver('derby', notice({ derbyProgress: 1, data })))).toEqual([true, false]);
  expect(find('.round')).not.toBeNull();
});

test('the last notice of a derby does not bring back a player who has left it', async () => {
  begin();
  const data = round(0, { round: undefined, stats: { [moss]: { stats: [], medals: [] } } });
  sendRound(data);
  await tap('.final .leave');
  deliver('derby', notice({ derbyDelete: 1 }));
  deliver('derby', notice({ derbyRoundUpdate: 1, data: { ...data } }));
  expect(find('.final')).toBeNull();
});

test('malformed messages from the server do not stop a round', async () => {
  const faults = vi.fn((event: ErrorEvent) => event.preventDefault());
  window.addEventListener('error', faults);
  begin();
  sendRound(round(-1));
  await seen('.round');
  const fishes = [{ size: 'big', weight: 9 }];
  const theft = {
    actionName: 'Steal',
    status: 'success',
    targetId: me,
    fishes,
    totalWeight: 3,
    targetWeight: 5,
  };
  const outcome = { ...theft, numBlocks: 1, head: { userId: moss, weight: 15 }, duration: 5 };
  const hand = { cardId: SMALL, replaceCard: [SMALL, MEDIUM], energy: { level: 3, time: 0 } };
  const messages = [
    ...variants({ derbyActionNotify: 1, data: { gamesId: moss, ...outcome } }),
    ...variants({ derbyAction: 1, data: { ...outcome, ...hand } }),
  ];
  for (const message of messages) server.message(message);
  expect(find('.round .fisher')).not.toBeNull();
  for (const message of variants({ derbyRoundUpdate: 1, data: round(-1) })) {
    remove(await seen('#derby'));
    begin();
    server.message(message);
    await seen('#derby .stage');
  }
  const stats: DerbyRound['stats'] = {
    [moss]: { stats: [{ category: 'TopCatch', count: 1, weight: 9 }], medals: [{ category: 'Pirate' }] },
  };
  const last = round(0, { round: undefined });
  for (const odd of variants(stats)) {
    // Closing the screen also removes its record from the storage.
    remove(await seen('#derby'));
    localStorage.setItem('derby', JSON.stringify({ derbyRoundUpdate: 1, data: { ...last, stats: odd } }));
    showDerby();
    await seen('#derby .final');
  }
  window.removeEventListener('error', faults);
  expect(faults.mock.calls.map(([{ message }]) => message)).toEqual([]);
});

test('several derbies in a row leave no widgets or elements behind', async () => {
  const derby = async (): Promise<number[]> => {
    begin();
    sendRound(round(-1));
    await tap(`#card_${SMALL}`);
    server.message({
      derbyActionNotify: 1,
      data: { gamesId: moss, actionName: 'Point', targetId: me, status: 'success', duration: 9 },
    });
    sendRound(round(9, { round: { number: 2, start: now() / 1000 + 99, duration: 20 } }));
    await seen('#leaderBoard li');
    sendRound(round(0, { round: undefined, stats: { [moss]: { stats: [], medals: [] } } }));
    await seen('.podium');
    const screen = await seen('#derby');
    remove(screen);
    expect(localStorage.getItem('derby')).toBeNull();
    return [liveWidgets(), document.querySelectorAll('body *').length];
  };
  const first = await derby();
  await derby();
  expect(await derby()).toEqual(first);
});

test('a reward is offered even after a failed request, and is in the barn once its box is opened', async () => {
  const stacks = (): Promise<number> =>
    new Promise((done, fail) => theInventory.get(({ stacks }) => done(stacks.length), fail));
  const before = await stacks();
  const items = [{ itemId: SMALL, count: 1 }];
  await ask('POST', '/local/fail', { path: '/charity', status: 0 });
  await ask('POST', '/local/fail', { path: '/charity', status: 200, body: [{ id: 'b1', items }] });
  showDerby();
  await seen('#claimReward');
  await ask('POST', '/local/fail', { path: '/charity/b1', status: 200, body: { data: { items } } });
  await ask('POST', '/local/give', { to: 'fern', items: { UberFeed: 1 } });
  await tap('#claimReward');
  await vi.waitFor(async () => expect(await stacks()).toBe(before + 1));
});

test('tickets are grouped by type, and those from the barn come first', () => {
  const offer = (itemId: number, more: Partial<StoreOffer>): StoreOffer => ({
    itemId,
    itemDisplayName: 'Ticket',
    itemStringKey: 'Ticket',
    itemTypeName: 'derbyTicket',
    icon: 'ticket',
    isFriend: 0,
    ...more,
  });
  const stack = { ...offer(77, {}), rarity: undefined, itemName: '', id: 's1', count: 2 };
  const store = [offer(905, { vcPrice: 3, specialId: 'x9' }), offer(77, { bbsPrice: 20 })];
  const tiers = tiersOf({ store, inventory: [stack] });
  expect(tiers.map(({ itemId, tickets }) => [itemId, tickets.map(({ join }) => join)])).toEqual([
    [
      77,
      [
        { itemId: 77, source: 'inventory' },
        { itemId: 77, source: 'store', payType: 'bbs' },
      ],
    ],
    [905, [{ itemId: 'x9', source: 'store', payType: 'vc' }]],
  ]);
});

test('prizes are listed by ranges of places', () => {
  const places = (...ends: number[]) =>
    bandsOf(Object.fromEntries(ends.map((end) => [end, {}]))).map((band) => band.places);
  expect(places(10, 1, 2, 3)).toEqual(['1', '2', '3', '4-10']);
  expect(places(3)).toEqual(['1-3']);
});

test('the log names a single target only, and escapes markup in names', () => {
  const names = { a: html`${'<b>A</b>'}`, b: html`B`, c: html`C` };
  const entry = (targets: string[], deltaWeight: number) =>
    String(
      logRow(
        {
          ts: 0,
          type: 'Steal',
          userIds: [],
          details: {
            gamesId: 'a',
            fishers: {
              a: { deltaWeight, fishes: { in: [{ size: 'big', weight: 9 }] } },
              ...Object.fromEntries(targets.map((id) => [id, {}])),
            },
          },
        },
        names,
      ),
    );
  expect(entry(['b'], 9)).toContain("&lt;b&gt;A&lt;/b&gt; went for B's fish: 9 kg");
  expect(entry(['b', 'c'], -4)).not.toMatch(/for [BC]|-4/);
});
