import { expect, test, vi } from 'vitest';
import type { TubeMessage } from './records.ts';

type Pages = typeof import('./pages.ts');

/** The same module once more, as another page of the browser has it. */
const openPage = (name: string): Promise<Pages> => import(/* @vite-ignore */ `./pages.ts?${name}`);

test('of several pages the latest listens and tells the others, and another goes on when it leaves', async () => {
  const [first, second] = [await openPage('first'), await openPage('second')];
  const listener = () => ({ begin: vi.fn(), end: vi.fn(), hear: vi.fn() });
  const [one, two] = [listener(), listener()];
  for (const { shareMessages } of [first, second]) shareMessages();

  first.mayListen('fern', one);
  await vi.waitFor(() => expect(one.begin).toHaveBeenCalledOnce());
  second.mayListen('fern', two);
  await vi.waitFor(() => expect(two.begin).toHaveBeenCalledOnce());
  expect(one.end).toHaveBeenCalledOnce();
  expect([first.mayListen('fern', one), second.mayListen('fern', two)]).toEqual([false, true]);

  const messages = [{ msgId: 'a' } as TubeMessage];
  second.tellPages('moss', messages);
  second.tellPages('fern', messages);
  await vi.waitFor(() => expect(one.hear.mock.calls).toEqual([[messages]]));
  expect(two.hear).not.toHaveBeenCalled();

  expect(second.leavePages()).toBe(true);
  await vi.waitFor(() => expect(one.begin).toHaveBeenCalledTimes(2));
  expect(first.leavePages()).toBe(true);
});
