import { expect, test } from 'vitest';
import { make } from '../../platform/dom.ts';
import { listen, raise } from '../../platform/events.ts';
import { stage } from '../../widgets/testing.ts';
import { type FynConfirmOptions, fyn_confirm } from './popup.ts';

/** Asks, taps on one thing, and tells what came of it. */
function answer(selector: string, options: Partial<FynConfirmOptions> = {}): string[] {
  stage();
  const element = make('div');
  const heard: string[] = [];
  for (const name of ['yes', 'close'] as const) listen(element, name, () => heard.push(name));
  fyn_confirm.on(element, { title: 'Sell it?', text: 'It is ripe.', ...options });
  const target = document.querySelector(selector);
  if (target) raise(target, 'gc.drag.click');
  heard.push(document.querySelector('.shade') ? 'open' : 'gone');
  return heard;
}

test('a question is answered once, whichever way it is left', () => {
  const [ok, cancel] = ['.footer button:first-child', '.footer button:last-child'];
  const cases: [selector: string, options: Partial<FynConfirmOptions>, heard: string[]][] = [
    [ok, {}, ['yes', 'gone']],
    [cancel, {}, ['close', 'gone']],
    ['.xclose', {}, ['close', 'gone']],
    ['.shade', {}, ['close', 'gone']],
    ['#confirm .msg', {}, ['close', 'gone']],
    ['#confirm input', { text: (body) => body.append(make('input')) }, ['open']],
    ['.shade', { noclose: 1 }, ['open']],
    ['.shade', { nocancel: 1 }, ['open']],
    ['.xclose', { nocancel: 1 }, ['open']],
    [cancel, { nocancel: 1 }, ['yes', 'gone']],
  ];
  for (const [selector, options, heard] of cases) {
    expect(answer(selector, options), `${selector} ${JSON.stringify(options)}`).toEqual(heard);
  }
});
