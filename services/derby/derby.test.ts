/*
 * Tests the derby at two levels. The first test plays a whole game over HTTP and a real socket
 * while it moves the clock of a world forward; the second calls play directly on a hand-built
 * derby, where catches and blocks are known exactly. The connect helper collects the pushed
 * messages, and since these arrive asynchronously, the first test polls for them.
 */
import { io, type Socket } from 'socket.io-client';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { DerbyMessage, DerbyResult, DerbyRound } from '../../src/fyn/api/derbyRecords.ts';
import { ITEMS } from '../items/catalogue.ts';
import { SEEDED_IDS } from '../people/initialPlayers.ts';
import { players } from '../people/player.ts';
import { found } from '../server/router.ts';
import { World } from '../server/world.ts';
import { farmClient, serve, world } from '../testing.ts';
import { play } from './cards.ts';
import type { Derby, DerbyConnection, Fisher } from './derby.ts';

const origin = serve();

/** Connects a player to a derby, the way the client does. */
function connect(cookie: string, apiKey: string, derbyId: string) {
  const socket: Socket = io(origin(), {
    path: '/derby/10001/socket.io',
    transports: ['websocket'],
    extraHeaders: { cookie },
  });
  onTestFinished(() => void socket.disconnect());
  const messages: DerbyMessage[] = [];
  socket.on('msg', (message: DerbyMessage) => messages.push(message));
  // This event also fires after a reconnection, so the socket then authenticates again.
  socket.on('connect', () => socket.emit('auth', { clientType: 'client', apiKey, derbyId }));
  let calls = 0;
  return {
    messages,
    /** Returns the latest state of the round. */
    round: (): DerbyRound | undefined =>
      messages.findLast((message) => 'derbyRoundUpdate' in message)?.data as DerbyRound | undefined,
    play: (cardId: number, target: string | null): Promise<DerbyResult> => {
      // Answers are matched to calls by this number, because the listeners of earlier calls stay
      // attached and see every later answer too.
      const id = ++calls;
      const body = { clientType: 'client', derbyId, cardId, targets: [target], eventType: 'action' };
      socket.emit('func', { id, body });
      // The listener is attached in the same turn as the emit, so the answer cannot arrive before
      // it.
      return new Promise((done) => {
        socket.on('func', (answer: { id: number; body: { data: DerbyResult } }) => {
          if (answer.id === id) done(answer.body.data);
        });
      });
    },
  };
}

test('a ticket gives access to a derby, which is played with cards until one player is left, and all get a reward', async () => {
  const ask = world('derby');
  const fern = await farmClient(ask, 'fern');
  await ask('POST', '/local/give', { to: 'fern', items: { DerbyTicket1: 1 } });
  const ticket = (await fern.barn()).find(({ itemStringKey }) => itemStringKey === 'DerbyTicket1')?.itemId;
  const derby = async () => (await fern.act('GET', '/1/derby')).body as { state?: string; derbyId: string };

  await fern.act('POST', '/1/derby', { itemId: ticket, source: 'inventory' });
  expect(await derby()).toMatchObject({ state: 'PENDING', numPlayers: 1, playersReqd: 3 });
  await fern.wait(10);
  const { state, derbyId } = await derby();
  expect(state).toBe('ACTIVE');

  const client = connect('world=derby', 'fern', derbyId);
  await expect.poll(client.round).toMatchObject({ status: 'ACTIVE', round: { number: 1 } });
  const [early = 0] = client.round()?.cards ?? [];
  // The round is open but still in its ten-second pause, so any card is refused.
  expect(await client.play(early, null)).toHaveProperty('error');

  // Reed has not joined himself: a simulated player takes part with his account, so he can only watch.
  const watcher = connect('world=derby', 'reed', derbyId);
  await expect.poll(watcher.round).toMatchObject({ status: 'SPECTATE' });

  // Gets past the pause and into round 1, which closes 30 seconds after its start. By then, energy
  // has risen from 2 by one unit every four seconds.
  await fern.wait(22);
  const rival = client.round()?.lb.find(({ userId }) => userId !== fern.me)?.userId ?? null;
  const [card = 0] = client.round()?.cards ?? [];
  expect(await client.play(card, rival)).toMatchObject({ replaceCard: [card, expect.any(Number)] });
  await expect
    .poll(() => watcher.messages)
    .toContainEqual({ derbyActionNotify: 1, data: expect.objectContaining({ gamesId: fern.me }) });

  // Enough for the rest of the game. Each round takes about 40 seconds, pause included, and
  // eliminates one fisher: three become two, then one, after which no further round opens.
  await fern.wait(100);
  await expect.poll(() => client.round()?.round).toBeUndefined();
  // While a derby is running, the score of a fisher in play is sent as -1. Once it has closed, all
  // three weights are visible.
  expect(client.round()?.lb.map(({ score }) => score >= 0)).toEqual([true, true, true]);
  expect((await derby()).state).toBeUndefined();
  // Each rank earns at least one box, so this holds wherever Fern finishes.
  const boxes = await ask<object[]>('GET', '/fynapi/1/charity?type=derbyReward', undefined, 'fern');
  expect(boxes.body.length).toBeGreaterThan(0);
});

test('a block stops one theft, and a shark attack takes a fish from every other player', () => {
  const sea = new World();
  onTestFinished(() => sea.end());
  // Leaves out variants with a random target, because the thefts below must hit the chosen victim.
  const card = (name: string): number =>
    ITEMS.find(({ actionDetails: does }) => does?.name === name && does.target?.type !== 'random')?.itemId ??
    0;
  const hand = ['Steal', 'PirateSharkAttack'].map(card);
  const fishers = ['fern', 'moss', 'reed'].map((name): Fisher => {
    const player = found(players(sea).get(SEEDED_IDS.get(name) ?? ''));
    const energy = { level: 5, time: sea.now() / 1000 };
    return { player, guest: false, catch: [{ size: 'small', weight: 2 }], blocks: 0, hand, energy, out: 0 };
  });
  const [thief, victim, other] = fishers as [Fisher, Fisher, Fisher];
  // Started one second ago, since play refuses cards before the start.
  const round = { number: 1, start: sea.now() / 1000 - 1, duration: 20 };
  const send = vi.fn<DerbyConnection['send']>();
  // Only the victim is connected, so `send` records exactly what the victim is told.
  const connections = new Set<DerbyConnection>([{ player: victim.player, send }]);
  const common = { id: '1', world: sea, level: 1, state: 'ACTIVE', created: 0, connections } as const;
  const derby: Derby = { ...common, fishers, round, log: [] };
  const steal = () => {
    // Playing a card replaces it and costs energy, so both are restored before each theft. The
    // shared `hand` array itself stays intact, because play assigns a new one.
    Object.assign(thief, { hand, energy: { level: 5, time: sea.now() / 1000 } });
    return play(derby, thief, card('Steal'), victim.player.userId);
  };
  const catches = () => fishers.map((fisher) => fisher.catch.length);

  victim.blocks = 1;
  expect(steal()).toMatchObject({ status: 'blocked' });
  expect(catches()).toEqual([1, 1, 1]);
  // The first attempt used up the only block. Now the thief's own fish of weight 2 and the stolen
  // one add up to 4.
  expect(steal()).toMatchObject({ status: 'success', totalWeight: 4 });
  expect(send).toHaveBeenLastCalledWith({
    derbyActionNotify: 1,
    data: expect.objectContaining({ gamesId: thief.player.userId, totalWeight: 0 }),
  });
  expect(steal()).toMatchObject({ status: 'noFish' });
  expect(catches()).toEqual([2, 0, 1]);
  expect(play(derby, other, card('PirateSharkAttack'), null)).toMatchObject({ status: 'success' });
  // The thief drops from 2 fishes to 1, the victim has none to lose, and the attacker keeps his
  // own.
  expect(catches()).toEqual([1, 0, 1]);
});
