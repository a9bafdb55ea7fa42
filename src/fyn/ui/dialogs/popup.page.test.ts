import { expect, test } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { html } from '../../../platform/markup.ts';
import { Alert } from '../../../widgets/alert.ts';
import { stage } from '../../../widgets/testing.ts';
import { fyn_dialog } from './dialog.ts';
import { showModal } from './modal.ts';
import { type FynConfirmOptions, fyn_confirm } from './popup.ts';

/** Opens a question, taps an element, and returns the events and whether the dialog is still open. */
function answer(selector: string, options: Partial<FynConfirmOptions> = {}): string[] {
  stage();
  const events: string[] = [];
  const dialog = fyn_confirm.on(make('div'), { title: 'Sell it?', text: 'It is ripe.', ...options });
  for (const name of ['agreed', 'closed'] as const) dialog[name].addListener(() => events.push(name));
  const target = document.querySelector(selector);
  if (target) raise(target, 'gc.drag.click');
  events.push(document.querySelector('.shade') ? 'open' : 'gone');
  return events;
}

test('a question is answered once, however it is closed', () => {
  const [ok, cancel] = ['.footer button:first-child', '.footer button:last-child'];
  const cases: [selector: string, options: Partial<FynConfirmOptions>, events: string[]][] = [
    [ok, {}, ['agreed', 'gone']],
    [cancel, {}, ['closed', 'gone']],
    ['.xclose', {}, ['closed', 'gone']],
    ['.shade', {}, ['closed', 'gone']],
    ['#confirm .msg', {}, ['closed', 'gone']],
    ['#confirm input', { text: (body) => body.append(make('input')) }, ['open']],
    ['.shade', { noclose: 1 }, ['open']],
    ['.shade', { nocancel: 1 }, ['open']],
    ['.xclose', { nocancel: 1 }, ['open']],
    [cancel, { nocancel: 1 }, ['agreed', 'gone']],
  ];
  for (const [selector, options, events] of cases) {
    expect(answer(selector, options), `${selector} ${JSON.stringify(options)}`).toEqual(events);
  }
});

test('Escape closes only the topmost dialog, and none below one that must be answered', () => {
  stage();
  showModal(html`<p>The plot</p>`);
  fyn_dialog.on(make('div'), { title: 'How many?' });
  fyn_confirm.on(make('div'), { text: 'Sell it?' });
  Alert.start('', 'Sold.', undefined, undefined, 1);
  const open = (): number => document.querySelectorAll('.gc_fullscreen').length;
  const press = (): void => {
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  };
  for (const left of [3, 2, 1, 0]) {
    press();
    expect(open()).toBe(left);
  }
  showModal(html`<p>The plot</p>`);
  fyn_confirm.on(make('div'), { text: 'A new version!', nocancel: 1 });
  press();
  expect(open()).toBe(2);
});
