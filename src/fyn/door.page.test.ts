import { afterEach, expect, test, vi } from 'vitest';
import { stage } from '../widgets/testing.ts';
import { screenDoor } from './door.ts';
import { trouble } from './models/trouble.ts';

afterEach(() => void vi.restoreAllMocks());

test('a screen that could not be loaded without a connection can be tried again, as long as the player is there', async () => {
  const screen = stage();
  screen.id = 'main';
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.spyOn(window, 'fetch').mockRejectedValue(new Error('offline'));
  const offer = vi.spyOn(trouble, 'offerRetry').mockImplementation(() => {});
  const show = vi.fn();
  const load = vi.fn(async () => ({ show })).mockRejectedValueOnce(new Error('offline'));
  const open = screenDoor(load, 'show');
  open().catch(() => {});
  const [, again] = await vi.waitUntil(() => offer.mock.lastCall);
  again();
  await vi.waitFor(() => expect(show).toHaveBeenCalledOnce());
  // That place has gone with the wait.
  again();
  expect(load).toHaveBeenCalledTimes(2);
});
