import { beforeEach, expect, test, vi } from 'vitest';
import { partsOf } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { html } from '../../../platform/markup.ts';
import { hasDialog } from '../../../widgets/layerStack.ts';
import { pause, stage } from '../../../widgets/testing.ts';
import { confirm } from './confirm.ts';
import { type ModalOptions, showModal } from './modal.ts';
import { showNotification } from './notification.ts';

beforeEach(() => void stage());

const content = html`<div class="modalContainer"><p class="msg">Hello</p><button class="close">x</button></div>`;

test.each<[options: ModalOptions, beside: boolean, inside: boolean]>([
  [{}, true, false],
  [{ backdropClose: false }, false, false],
  [{ selfClose: true, backdropClose: false }, true, true],
])('a dialog with %o closes by a tap beside its content: %s, inside it: %s', (options, beside, inside) => {
  for (const [part, closes] of [
    ['backdrop', beside],
    ['msg', inside],
    ['close', true],
  ] as const) {
    const closed = vi.fn();
    const modal = showModal(content, options);
    modal.closed.addListener(closed);
    raise(partsOf(modal.element, part)[part], 'gc.drag.click');
    expect(modal.element.isConnected).toBe(!closes);
    expect(closed).toHaveBeenCalledTimes(Number(closes));
    modal.close();
  }
  expect(hasDialog()).toBe(false);
});

test('a dialog with a delay is invisible at first, and never appears if it is closed meanwhile', async () => {
  const shown = vi.fn();
  const modal = showModal(content, { delay: 20 }, shown);
  const gone = showModal(content, { delay: 20 }, shown);
  gone.close();
  expect(getComputedStyle(partsOf(modal.element, 'modalContainer').modalContainer).opacity).toBe('0');
  expect(shown).not.toHaveBeenCalled();
  await pause(30);
  expect(shown.mock.calls).toEqual([[modal]]);
});

test('a question calls back once, and not at all after a tap beside it', () => {
  const yes = vi.fn();
  const no = vi.fn();
  for (const part of ['backdrop', 'yesConfirm', 'noConfirm'] as const) {
    const { element } = confirm({ title: '<b>Sure?</b>' }, yes, no);
    expect(partsOf(element, 'title').title.textContent).toBe('<b>Sure?</b>');
    raise(partsOf(element, part)[part], 'gc.drag.click');
    expect(element.isConnected).toBe(false);
  }
  expect([yes, no].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test('a tap on a button of a notice runs the button before the notice closes', async () => {
  const pressed = vi.fn();
  const notice = showNotification({ msg: html`Hello` }, ({ element }) =>
    partsOf(element, 'msg').msg.addEventListener('gc.drag.click', () => pressed(element.isConnected)),
  );
  await pause(260);
  raise(partsOf(notice.element, 'msg').msg, 'gc.drag.click');
  expect(pressed).toHaveBeenCalledWith(true);
  expect(notice.element.isConnected).toBe(false);
});
