/*
 * Plays one derby to its end with three controlled players, one in a browser page and two that
 * exist only as requests and sockets, and then compares the rankings they hold. The test stops the
 * server's clock and from then on moves time forward itself in steps. In each step the page plays
 * through its visible cards, the rivals send theirs over their sockets, and the clock jumps ahead,
 * until the podium appears. The rivals must have joined over HTTP before they connect, because
 * their sockets need the derby's id.
 */
import type { APIRequestContext, Page, WebSocketRoute } from '@playwright/test';
import { io } from 'socket.io-client';
import type { DerbyMessage, DerbyRound } from '../src/fyn/api/derbyRecords.ts';
import { expect, play, test } from './game.ts';
import { tap } from './pointerInput.ts';

/** Advances the time in the derby. The message makes the page adopt the server's clock. */
async function advanceTime(request: APIRequestContext, seconds: number): Promise<void> {
  // The clock request carries milliseconds: 10 seconds are sent as 10000.
  await request.post('/local/clock', { data: { advance: seconds * 1000 } });
  await request.post('/local/message', { data: { to: 'fern', message: { system: { flushQuestCache: 1 } } } });
}

/** Plays the first card for which there is enough energy, and chooses the first target. */
async function playCard(page: Page): Promise<void> {
  // The order matters: targets are looked up only after the card was pressed. Neither step waits
  // for an element to appear, so a step without a visible match is skipped.
  for (const place of ['.card.able:not(.waiting)', '.choosable']) {
    const first = page.locator(place).first();
    // The round may have ended in the meantime. If the key stayed down, later key presses would have no effect.
    if (await first.isVisible())
      await first.press('Enter', { timeout: 500 }).catch(() => page.keyboard.up('Enter'));
  }
}

/** Adds another player to the same derby, without a browser. */
async function rival(request: APIRequestContext, origin: string, world: string, apiKey: string) {
  const headers = { 'api-key': apiKey };
  await request.post('/local/give', { data: { to: apiKey, items: { DerbyTicket3: 1 } } });
  // The ticket given just before is looked up here because joining needs its itemId. The derby's
  // id is read by a second request, after joining.
  const [ticket] = (await (await request.get('/fynapi/1/derby', { headers })).json()).inventory;
  await request.post('/fynapi/1/derby', { headers, data: { itemId: ticket.itemId, source: 'inventory' } });
  const { derbyId } = await (await request.get('/fynapi/1/derby', { headers })).json();
  // Holds the latest round received, and stays undefined until the first update. The result offers
  // it as a function, because a plain value would remain undefined after later updates.
  let round: DerbyRound | undefined;
  return {
    round: () => round,
    // Kept apart from joining, so that the test can fill the derby first and open the sockets once
    // round 1 is announced.
    connect() {
      const socket = io(origin, {
        path: '/derby/10001/socket.io',
        transports: ['websocket'],
        extraHeaders: { cookie: `world=${world}` },
      });
      socket.on('connect', () => socket.emit('auth', { clientType: 'client', apiKey, derbyId }));
      socket.on('msg', (message: DerbyMessage) => {
        if ('derbyRoundUpdate' in message) round = message.data;
      });
      const playAll = (): void => {
        // One target serves all cards of a call: the first player in the ranking who is still
        // active. Before the first update there are no cards, so nothing is sent.
        const other = round?.lb.find(({ status }) => status === 'ACTIVE')?.userId;
        const body = { derbyId, targets: [other], eventType: 'action', clientType: 'client' };
        for (const cardId of round?.cards ?? [])
          socket.emit('func', { id: cardId, body: { ...body, cardId } });
      };
      return { playAll, leave: () => socket.disconnect() };
    },
  };
}

test('eight players fish until the end, one with a connection that breaks in every round, and all see the same ranking @phone', async ({
  page,
  baseURL,
}, { testId }) => {
  test.slow();
  const { request } = page;
  const sockets: WebSocketRoute[] = [];
  // Must be set up before the game starts, since sockets opened earlier would not be routed. Each
  // new connection is appended, so the last entry is the current one.
  await page.routeWebSocket(/\/derby\//, (socket) => {
    socket.connectToServer();
    sockets.push(socket);
  });
  await play(page);
  await request.post('/local/player', { data: { to: 'fern', points: 100 } });
  // While the clock is stopped, no simulated players join before these three.
  await request.post('/local/clock', { data: { stop: true } });
  const rivals = await Promise.all(
    ['moss', 'reed'].map((name) => rival(request, baseURL ?? '', testId, name)),
  );
  await page.evaluate(() => location.assign('#/derby'));
  await tap(page.locator('.tier .play').last());
  await tap(page.locator('#derbyTickets .storeButton').first());
  await tap(page.locator('#yesConfirm'));
  // Two rivals and the page's own player make three.
  await expect(page.locator('.playerCount')).toContainText('3 of 8');
  await advanceTime(request, 10);
  await expect(page.locator('#countDownString')).toContainText('Round 1');
  // The waves extend beyond the screen, but nothing can scroll the boats away.
  const moved = await page.locator('#derby').evaluate((sea) => {
    sea.scrollTo(50, 50);
    return [sea.scrollLeft, sea.scrollTop];
  });
  expect(moved).toEqual([0, 0]);
  const others = rivals.map((one) => one.connect());
  await advanceTime(request, 9);
  await expect(page.locator('.me .catch')).toHaveText('0 kg');
  await expect(page.locator('.fisher')).toHaveCount(8);

  // The last round in which the connection was cut. Several passes can fall into the same round,
  // but only the first one cuts: with 2 stored, round 3 closes the socket and stores 3, and the
  // next pass in round 3 skips the block.
  let broken = 0;
  await expect(async () => {
    const number = rivals[0]?.round()?.round?.number ?? 0;
    if (number > broken) {
      broken = number;
      // Counted before closing, so that the poll below can be satisfied only by a connection that
      // the page has opened anew.
      const before = sockets.length;
      await sockets.at(-1)?.close();
      await expect.poll(() => sockets.length).toBeGreaterThan(before);
      await expect(page.locator('#derby.connecting')).toHaveCount(0);
    }
    await playCard(page);
    for (const { playAll } of others) playAll();
    await advanceTime(request, 10);
    // While there is no podium, this fails after 200 ms and toPass starts the next pass without a
    // pause. This failure is what drives the game on.
    await expect(page.locator('.podium')).toBeVisible({ timeout: 200 });
  }).toPass({ intervals: [0] });
  // Proves that the loop has really cut connections, the last time in round 4 or later.
  expect(broken).toBeGreaterThan(3);

  const places = await page
    .locator('.final li[data-uid]')
    .evaluateAll((rows) => rows.map((row) => (row as HTMLElement).dataset.uid));
  expect(places).toHaveLength(8);
  // toEqual also compares the order, so each rival's last ranking must match the rows on the page
  // place by place.
  for (const { round } of rivals) expect(round()?.lb.map(({ userId }) => userId)).toEqual(places);
  for (const { leave } of others) leave();
  await page.locator('.final .leave').press('Enter');
  await expect(page.locator('.claimReward')).toBeVisible();
});
