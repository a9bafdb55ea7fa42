import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { make, partsOf } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { busy } from '../../../widgets/busy.ts';
import { pause, stage } from '../../../widgets/testing.ts';
import { Wait } from '../../../widgets/wait.ts';
import { fyn_dialog } from '../dialogs/dialog.ts';
import { installWait } from './waitLayer.ts';

beforeEach(() => {
  stage();
  Wait.start('Loading...');
  installWait();
});
afterEach(() => Wait.stop());

const signs = (): HTMLElement[] => [...document.querySelectorAll<HTMLElement>('#fynLoader, .gc_wait')];
const seen = (): boolean => signs().some((sign) => getComputedStyle(sign).opacity !== '0');

test('a short wait is never seen, a long one is, and none stays', async () => {
  await pause(100);
  expect([signs().length, seen()]).toEqual([1, false]);
  Wait.stop();
  await pause(100);
  expect(seen()).toBe(false);
  Wait.start('');
  await pause(700);
  expect([signs().length, seen(), Wait.busy()]).toEqual([1, true, true]);
  Wait.stop();
  expect(Wait.busy()).toBe(false);
  await pause(400);
  expect(signs()).toHaveLength(0);
});

test('while a dialog waits, its buttons do nothing, and its cross ends the wait', () => {
  Wait.stop();
  const pressed = vi.fn();
  const other = make('button');
  document.body.append(other);
  const dialog = fyn_dialog.on(make('div'), { buttons: [{ id: 'buy', text: 'Buy' }] });
  const { button } = partsOf(dialog.element, 'button');
  for (const control of [button, other]) control.addEventListener('gc.drag.click', pressed);
  busy(dialog);
  raise(button, 'gc.drag.click');
  expect(pressed).not.toHaveBeenCalled();
  raise(other, 'gc.drag.click');
  expect(pressed).toHaveBeenCalledOnce();
  raise(partsOf(dialog.element, 'close').close, 'gc.drag.click');
  expect([dialog.element.isConnected, Wait.busy()]).toEqual([false, false]);
});
