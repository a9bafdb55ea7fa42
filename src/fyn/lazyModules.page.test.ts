import { afterEach, expect, test, vi } from 'vitest';
import { reportNoResponse, reportResponse } from '../core/connection.ts';
import { stage } from '../widgets/testing.ts';
import { lazyScreen } from './lazyModules.ts';
import { loadErrors } from './models/loadErrors.ts';

afterEach(() => void vi.restoreAllMocks());

test('a screen whose module could not be loaded opens after a retry, if the player is still there', async () => {
  const screen = stage();
  screen.id = 'main';
  vi.spyOn(window, 'fetch').mockRejectedValue(new Error('offline'));
  // The connection has been down for a long time.
  vi.spyOn(performance, 'now').mockReturnValueOnce(-60_000);
  reportNoResponse();
  const offer = vi.spyOn(loadErrors, 'offerRetry').mockImplementation(() => {});
  const show = vi.fn();
  const open = async (): Promise<() => void> => {
    const load = vi.fn(async () => ({ show })).mockRejectedValueOnce(new Error('offline'));
    offer.mockClear();
    void lazyScreen(load, 'show')();
    return (await vi.waitUntil(() => offer.mock.lastCall))[1];
  };
  const first = await open();
  const second = await open();
  first();
  second();
  await vi.waitFor(() => expect(show).toHaveBeenCalledOnce());
  reportResponse();
});
