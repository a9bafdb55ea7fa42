import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { make, partsOf } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { busy } from '../../../widgets/busy.ts';
import { stage } from '../../../widgets/testing.ts';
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

/** Whether the busy sign is visible the given number of milliseconds after it appears, however slow the machine is. */
const seenAfter = (time: number): boolean => {
  for (const change of document.getAnimations()) {
    change.pause();
    change.currentTime = time;
  }
  return signs().some((sign) => getComputedStyle(sign).opacity !== '0');
};

test('the busy sign shows only during a long wait, and disappears with it', async () => {
  expect([signs().length, seenAfter(300), seenAfter(600)]).toEqual([1, false, true]);
  Wait.stop();
  expect(Wait.busy()).toBe(false);
  Wait.start('');
  expect([signs().length, seenAfter(600), Wait.busy()]).toEqual([1, true, true]);
  Wait.stop();
  await vi.waitFor(() => expect(signs()).toHaveLength(0));
});

test('while a dialog is busy, its buttons do nothing, and its close button ends the wait', () => {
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
