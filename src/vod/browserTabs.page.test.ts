/*
 * Loads the tab module twice in one page, so that the two copies exchange messages and compete for
 * one lock as two tabs would. The test first checks who receives a message, then follows the
 * polling from the first copy to the second and back.
 */
import { expect, test, vi } from 'vitest';
import type { TubeMessage } from './records.ts';
import { theUser } from './users.ts';

type Tabs = typeof import('./browserTabs.ts');

/** Loads the module once more, as another tab of the browser would. */
const openTab = (name: string): Promise<Tabs> => import(/* @vite-ignore */ `./browserTabs.ts?${name}`);

test('the latest of several tabs polls and informs the others, and another tab takes over when it closes', async () => {
  theUser.set({ userId: 'fern' });
  const [first, second] = [await openTab('first'), await openTab('second')];
  const listener = () => ({ begin: vi.fn(), end: vi.fn() });
  const [one, two] = [listener(), listener()];
  const received = vi.fn();
  for (const { joinTabs } of [first, second]) joinTabs();
  first.onTabMessage('messages', received);

  // Messages from other tabs also matter before this tab polls itself.
  const messages = [{ msgId: 'a' } as TubeMessage];
  second.sendToTabs('messages', messages, 'moss');
  // The message just before is for `moss`, so `receive` drops it while `fern` is signed in. Only
  // this one reaches the listener.
  second.sendToTabs('messages', messages);
  await vi.waitFor(() => expect(received.mock.calls).toEqual([[messages]]));

  first.mayPoll('fern', one);
  await vi.waitFor(() => expect(one.begin).toHaveBeenCalledOnce());
  second.mayPoll('fern', two);
  await vi.waitFor(() => expect(two.begin).toHaveBeenCalledOnce());
  expect(one.end).toHaveBeenCalledOnce();
  expect([first.mayPoll('fern', one), second.mayPoll('fern', two)]).toEqual([false, true]);

  // Leaving releases the lock, for which the first copy has been waiting since it was stolen.
  expect(second.leaveTabs()).toBe(true);
  await vi.waitFor(() => expect(one.begin).toHaveBeenCalledTimes(2));
  expect(first.leaveTabs()).toBe(true);
});
