/*
 * Drives failed loads through error notices and follows their retry callbacks: into the button of
 * the open notice, or to the waiting panel once the notice is closed. Call counts show whether
 * failures share one button and whether a callback runs twice. Tests that press a notice's button
 * wait for the `revealed` class first; those that check text or labels read the notice as soon as
 * it is in the document.
 */
import { expect, test, vi } from 'vitest';
import { dismissTop } from '../../../widgets/layerStack.ts';
import { press } from '../../../widgets/pressable.ts';
import { stage } from '../../../widgets/testing.ts';
import '../../texts.ts';
import { apiError, showError } from './failures.ts';
import { whileThere } from './opening.ts';
import { waitPanel } from './screen.ts';

test('after the error notice is closed, one button on the waiting screen retries everything', async () => {
  const screen = stage(300, 300, waitPanel());
  const again = vi.fn();
  const more = vi.fn();
  // The first failure opens the notice and the other two join it. The callbacks are kept in a set,
  // so passing `again` twice still leaves two entries, and it runs once.
  for (const one of [again, more, again]) apiError({ status: 500 }, one);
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

test('a request that keeps failing can be retried each time', async () => {
  stage();
  let tries = 0;
  const load = (): void => {
    // `load` fails within its own call, so a retry that started by itself would recurse without
    // end. The limit turns that into an error.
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
    // The first load sets `tries` to 1, so the two presses bring it to 2 and 3. The old notice has
    // to close before the retry, or the new failure would join it instead of opening another.
    expect(tries).toBe(i + 1);
  }
});

test('one button retries all requests whose notices were closed, even before they were readable', () => {
  const screen = stage(300, 300, waitPanel());
  const tries = [vi.fn(), vi.fn()];
  for (const again of tries) {
    apiError({ status: 500 }, again);
    // The first dismissal puts a button into the panel. The second finds a postponed retry there
    // and adds its callback to the same set.
    dismissTop();
  }
  const buttons = screen.querySelectorAll('button');
  expect(buttons).toHaveLength(1);
  for (const button of buttons) press(button);
  for (const again of tries) expect(again).toHaveBeenCalledOnce();
  expect(screen.querySelector('button')).toBeNull();
});

test('data that is available at once after a retry opens where the player was', async () => {
  stage();
  const open = vi.fn();
  const again = whileThere(open);
  await Promise.resolve();
  apiError({ status: 500 }, again);
  const retry = await vi.waitUntil(() =>
    document.querySelector<HTMLElement>('#notification.revealed button'),
  );
  press(retry);
  expect(open).toHaveBeenCalledOnce();
});

test.each([
  [{ status: 503, unreachable: true as const }, 'lost an internet connection'],
  [{ status: 500, stringKey: 'bodyOfALaterClient' }, 'Something went wrong on our side'],
])('the notice for %j explains the cause', (error, text) => {
  stage();
  apiError(error);
  expect(document.getElementById('notification')?.textContent).toContain(text);
});

test.each<[buttons: string[], show: () => void]>([
  [['Try again', 'Cancel'], () => apiError({ status: 500 }, vi.fn())],
  [['Back'], () => apiError({ name: 'UserNotFound' }, vi.fn())],
  [['Try again'], () => showError('Spin', { status: 500 }, vi.fn())],
  [['OK'], () => showError('Spin', { status: 500 })],
])('an error notice has the buttons %j', (buttons, show) => {
  stage();
  show();
  // Buttons are appended in the order they are added, so the retry comes before Cancel. For
  // `UserNotFound` the callback is dropped, which leaves Back alone.
  const shown = [...document.querySelectorAll('#notification button')];
  expect(shown.map(({ textContent }) => textContent)).toEqual(buttons);
});
