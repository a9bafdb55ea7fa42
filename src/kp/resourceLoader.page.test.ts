/*
 * Checks the order, the progress reports and the failures of ResourceLoader in a real page. The
 * helper load() turns the two final callbacks into one promise, so a test sees a single outcome
 * together with the recorded reports. The first test replaces _loadBinary to decide when each file
 * arrives; the others load real data addresses. ResourceLoader.retry and Alert.$alert are shared
 * between tests and must be reset.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Alert } from '../widgets/alert.ts';
import { picture, stage } from '../widgets/testing.ts';
import { type Progress, ResourceLoader } from './resourceLoader.ts';
import './texts.ts';

const MISSING = 'data:image/png,nothing';

beforeEach(() => {
  stage();
});
afterEach(() => {
  // This is a plain property and not a mock, so restoreAllMocks() would leave it set for the next
  // test.
  ResourceLoader.retry = undefined;
  vi.restoreAllMocks();
});

/** Loads a list completely. Returns the progress reports and the outcome. */
async function load(list: Record<string, string | string[]>) {
  const progress = vi.fn<Progress>();
  // Both callbacks settle the same promise, so the first outcome counts: 'complete' or the error
  // object.
  const end = await new Promise<unknown>((done) =>
    ResourceLoader.load(list, progress, () => done('complete'), done),
  );
  return { end, progress };
}

test('five keys load in parallel, and the files of one key one after the other', async () => {
  const waiting: { address: string; arrive: () => void }[] = [];
  vi.spyOn(ResourceLoader, '_loadBinary').mockImplementation((address, success) => {
    waiting.push({ address, arrive: () => success(address, new Image()) });
  });
  const addresses = (): string => waiting.map(({ address }) => address).join('');
  const loading = load({ a: 'a', b: ['b', 'B'], c: 'c', d: 'd', e: 'e', f: 'f', g: [] });
  expect(addresses()).toBe('abcde');
  // Index 1 is "b". Its key still needs "B", so no new key starts. Index 2 completes key c, which
  // makes room for f.
  waiting[1]?.arrive();
  expect(addresses()).toBe('abcdeB');
  waiting[2]?.arrive();
  expect(addresses()).toBe('abcdeBf');
  for (const one of [0, 3, 4, 5, 6]) waiting[one]?.arrive();
  const { end, progress } = await loading;
  expect(end).toBe('complete');
  const reports = progress.mock.calls.map(([key, address, , count, total]) => [key, address, count, total]);
  // The count follows completion, not the order of the list. When a arrives, g starts and, having
  // no files, completes at once with count 2.
  expect(reports).toEqual([
    ['c', 'c', 0, 7],
    ['a', 'a', 1, 7],
    ['g', [], 2, 7],
    ['d', 'd', 3, 7],
    ['e', 'e', 4, 7],
    ['b', ['b', 'B'], 5, 7],
    ['f', 'f', 6, 7],
  ]);
  expect((await load({})).end).toBe('complete');
});

test('a missing file ends the loading once, with its name; other files still arrive', async () => {
  const { src } = await picture(4, 2);
  const { end, progress } = await load({ bad: [src, MISSING], good: src, worse: MISSING });
  expect(end).toMatchObject({ status: 404, msg: expect.stringContaining(MISSING) });
  // The key bad is not reported, although its first file exists.
  await vi.waitFor(() => expect(progress.mock.calls.map(([key]) => key)).toEqual(['good']));
});

test('an alternative address is tried once', async () => {
  const { src } = await picture(4, 2);
  ResourceLoader.retry = () => src;
  const { end, progress } = await load({ late: MISSING });
  expect([end, progress.mock.calls[0]?.[1]]).toEqual(['complete', src]);
  // If the alternative fails too, the error names the alternative address.
  ResourceLoader.retry = () => `${MISSING}2`;
  expect((await load({ never: MISSING })).end).toMatchObject({
    msg: expect.stringContaining(`${MISSING}2`),
  });
});

test('without a callback for errors, the player sees a message', async () => {
  const complete = vi.fn();
  ResourceLoader.load({ bad: MISSING }, undefined, complete);
  const alert = await vi.waitUntil(() => Alert.$alert);
  expect(alert.textContent).toContain(`unable to load ${MISSING}`);
  expect(alert.querySelector('.footer')?.textContent).toBe('Refresh');
  expect(alert.scrollWidth).toBeLessThanOrEqual(alert.clientWidth);
  expect(complete).not.toHaveBeenCalled();
  Alert.$alert = undefined;
});
