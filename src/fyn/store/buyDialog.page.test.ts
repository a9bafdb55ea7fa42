import { beforeEach, expect, test, vi } from 'vitest';
import { raise } from '../../platform/events.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import type { SendRequest } from '../ui/screen/sendChange.ts';
import '../texts.ts';
import '../ui/texts.ts';
import { BuyDialog } from './buyDialog.ts';
import { offer } from './testing.ts';

beforeEach(() => {
  fyn.api = createApi();
});

type Answer = (...back: Parameters<SendRequest>) => void;

test.each<[how: string, stays: boolean, answer: Answer]>([
  ['a notice', true, (success) => success({ Notification: [{ type: 'error' }] })],
  ['an error', false, (_, fail) => fail({ status: 400 })],
])('if a purchase is refused by %s, the dialog stays open: %s', (_, stays, answer) => {
  vi.spyOn(fyn.api, 'doBuyItem').mockImplementation((_id, _quantity, _payType, ...back) => answer(...back));
  const dialog = BuyDialog.on(document.createElement('div'), { offer: offer({ prices: { bb: 5 } }) });
  const changed = vi.fn();
  dialog.changed.addListener(changed);
  const way = dialog.element.querySelector('.way');
  if (way) raise(way, 'gc.drag.click');
  expect(fyn.api.doBuyItem).toHaveBeenCalledTimes(1);
  expect(dialog.element.isConnected).toBe(stays);
  // Another player may have bought the last one, so the list has to load again.
  expect(changed).toHaveBeenCalledTimes(stays ? 0 : 1);
});

test('if a player asks again for a slow purchase with real money, the question closes when the first one succeeds', () => {
  document.body.replaceChildren();
  let accept = (): void => {};
  vi.spyOn(fyn.api, 'doBuyItem').mockImplementation((_id, _quantity, _payType, success) => {
    accept = () => success({});
  });
  const press = (selector: string): void => {
    const button = [...document.querySelectorAll(selector)].at(-1) ?? expect.fail(`${selector} is missing.`);
    raise(button, 'gc.drag.click');
  };
  const ask = (): void => {
    BuyDialog.on(document.createElement('div'), { offer: offer({ prices: { pp: 0.99 } }) });
    press('.way');
  };
  ask();
  press('#yesConfirm');
  ask();
  expect(document.querySelector('#confirmModal')).not.toBeNull();
  accept();
  expect(document.querySelector('#confirmModal')).toBeNull();
});
