/*
 * Exercises the route table and the event clock directly, without a server or real waiting.
 */
import { expect, test, vi } from 'vitest';
import { type Call, Service } from './router.ts';
import { World } from './world.ts';

test('literal path segments take precedence over parameters, and duplicate routes are refused', () => {
  const service = new Service('/s');
  service.on('GET', '/user/:id/:detail', ({ params }) => `${params.id} ${params.detail}`);
  service.on('GET', '/user/own/:detail', ({ params }) => `mine: ${params.detail}`);
  service.on('GET', '/user/own/name', () => 'my name');
  const call = {} as Call;
  // The path own/name fits all three routes and own/age two of them, so the answers show that the
  // more literal shape wins, although it was added later.
  const answers = ['own/name', 'own/age', 'a%20b/name'].map((path) =>
    service.answer(call, 'GET', `/s/user/${path}`),
  );
  expect(answers).toEqual(['my name', 'mine: age', 'a b name']);
  // Parameter names do not count: this has the same shape as /user/:id/:detail.
  expect(() => service.on('GET', '/user/:who/:what', () => 0)).toThrow('two answers');
  expect(() => service.answer(call, 'GET', '/s/user/%ff/x')).toThrow('cannot be read');
});

test('events run in order and at their own time, however far the clock is advanced', () => {
  vi.useFakeTimers({ now: 1000 });
  const world = new World();
  const seen: [string, number][] = [];
  const happen = (what: string) => () => void seen.push([what, world.now() - 1000]);
  world.scheduleAt(4000, happen('last'));
  // While this event runs, now() gives its own time, 3000, so the event it schedules falls at
  // 3500, still before the one at 4000.
  world.scheduleAt(3000, () => {
    happen('middle')();
    world.scheduleAt(world.now() + 500, happen('what follows'));
  });
  const callOff = world.scheduleAt(2500, happen('called off'));
  world.scheduleAt(2000, happen('first'));
  callOff();
  vi.advanceTimersByTime(1000);
  expect(seen).toEqual([['first', 1000]]);
  world.advance(10_000);
  expect(seen.slice(1)).toEqual([
    ['middle', 2000],
    ['what follows', 2500],
    ['last', 3000],
  ]);
  vi.useRealTimers();
});
