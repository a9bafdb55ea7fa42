import { expect, test, vi } from 'vitest';
import { press } from '../../../widgets/pressable.ts';
import { stage } from '../../../widgets/testing.ts';
import '../../texts.ts';
import { apiError } from './failures.ts';
import { waitPanel } from './screen.ts';

test('a screen that still waits for what has failed offers all of it again, however the notice went', async () => {
  const screen = stage(300, 300, waitPanel());
  const again = vi.fn();
  const more = vi.fn();
  apiError({ status: 500 }, again);
  apiError({ status: 500 }, more);
  const notice = await vi.waitUntil(() => document.querySelector<HTMLElement>('#notification.revealed'));
  expect(document.querySelectorAll('#notification')).toHaveLength(1);
  expect(screen.querySelector('button')).toBeNull();
  press(notice);
  const button = screen.querySelector('button');
  if (button) press(button);
  expect(again).toHaveBeenCalledOnce();
  expect(more).toHaveBeenCalledOnce();
  expect(screen.querySelector('button')).toBeNull();
});

test('what fails again at once is offered again, each time the player asks for it', async () => {
  stage();
  let tries = 0;
  const load = (): void => {
    if (tries > 5) throw new Error('The page hangs.');
    tries++;
    apiError({ status: 404 }, load);
  };
  load();
  for (let i = 1; i < 3; i++) {
    const retry = await vi.waitUntil(() =>
      document.querySelector<HTMLElement>('#notification.revealed button'),
    );
    press(retry);
    expect(tries).toBe(i + 1);
  }
});

test.each([
  [{ status: 503, unreachable: true as const }, 'lost an internet connection'],
  [{ status: 500, stringKey: 'bodyOfALaterClient' }, 'Something went wrong on our side'],
])('what cannot be loaded for %j says why in words', (error, said) => {
  stage();
  apiError(error);
  expect(document.getElementById('notification')?.textContent).toContain(said);
});
