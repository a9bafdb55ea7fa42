/*
 * Drives the money box through the wallet, and the derby fish through direct calls, then reads the
 * text, classes and flying pictures in the page. Counting and flights take time, so their results
 * are awaited, while first amounts and colours are checked at once. A box reads `fyn.user` when
 * `MoneyBox.on` creates it, so each test sets the user before that call.
 */
import { expect, test, vi } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { resources } from '../../../platform/images.ts';
import { html } from '../../../platform/markup.ts';
import { Drag } from '../../../widgets/drag.ts';
import { stage } from '../../../widgets/testing.ts';
import { fyn } from '../../fyn.ts';
import { theWallet } from '../../models/wallet.ts';
import '../../texts.ts';
import { spotOf } from '../screen/flights.ts';
import { derbyFishFly } from './fishFlight.ts';
import { holdBackReward, MoneyBox } from './money.ts';

test('the first amount shows at once, a change counts up or down and sets the colour', async () => {
  const box = make(
    'div',
    'moneyBox',
    html`<b class="bb"><span></span></b><b class="credits"><span></span></b>`,
  );
  stage(300, 50, box);
  fyn.user = {};
  MoneyBox.on(box);
  // The user had no amount before, so 1,250 is written with a duration of 0 instead of being
  // counted up.
  theWallet.update({ bb: 1250 });
  expect(box.textContent).toBe('1,250');
  theWallet.update({ bb: 1300, credits: 0 });
  expect(box.querySelector('.gain')?.className).toBe('bb gain');
  theWallet.update({ bb: 1200, cropCoins: undefined });
  expect(box.querySelector('.loss')?.className).toBe('bb loss');
  // The texts of both fields run together: 1,200 barn bucks, then 0 credits.
  await vi.waitFor(() => expect(box.textContent).toBe('1,2000'));
  expect(fyn.user).toEqual({ bb: 1200, credits: 0 });
});

test('the weight of derby fish is counted where they land', async () => {
  const boxes = ['fern', 'moss'].map((id) => Object.assign(make('div', '', id), { id: `fisherBox_${id}` }));
  stage(300, 50, ...boxes);
  const fishes = [2, 3].map((weight) => ({ weight, size: 'small' }));
  // `reed` has no box on the page, so the call returns before it adds a counter.
  derbyFishFly('fern', 'reed', fishes);
  expect(document.querySelector('.fishCount')).toBeNull();
  derbyFishFly('fern', 'moss', fishes);
  // Kept in a variable, because a new search would no longer find the counter once it is removed.
  const counter = document.querySelector('.fishCount');
  await vi.waitFor(() => expect(counter?.textContent).toBe('5 kg'));
  await vi.waitFor(() => expect(counter?.isConnected).toBe(false));
});

const COIN = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';
const flying = (): HTMLElement[] => [...document.querySelectorAll<HTMLElement>('.flying')];

test('earned coins fly from the touched place into the money box, and count when they land', async () => {
  resources.images.icon_barnbucks = COIN;
  const box = make(
    'div',
    'moneyBox',
    html`<b class="bb"><img src="${COIN}" width="20" height="20"><span></span></b>`,
  );
  stage(300, 50, box);
  fyn.user = { bb: 100 };
  MoneyBox.on(box);
  Drag.pressed = { x: 250, y: 400, at: Date.now() };
  theWallet.update({ bb: 110 });
  // The player already owns 110, but the number waits for the landing.
  expect(box.textContent).toBe('100');
  const [coin] = flying();
  expect(coin?.style).toMatchObject({ left: '250px', top: '400px' });
  const flight = coin?.getAnimations()[0];
  // The end of the flight, above the centre of the money box.
  if (flight) flight.currentTime = Number(flight.effect?.getComputedTiming().endTime) - 0.01;
  const [landed, purse] = [spotOf(coin), spotOf(box.querySelector('img'))];
  expect(landed?.left).toBeCloseTo(purse?.left ?? 0, 0);
  expect(landed?.top).toBeCloseTo(purse?.top ?? 0, 0);
  // Money spent while coins are still flying stays subtracted when they land.
  theWallet.update({ bb: 90 });
  await vi.waitFor(() => expect(flying()).toEqual([]));
  // The change is 90 - 110 = -20, which takes the shown 100 to 80; `write` then raises it to the
  // 90 owned. The landing computes from the owned amount too, so it adds nothing.
  await vi.waitFor(() => expect(box.textContent).toBe('90'));
});

test('a reward counts when its card hands it over, and an amount already shown is never reduced', async () => {
  const box = make('div', 'moneyBox', html`<b class="bb"><span></span></b>`);
  stage(300, 50, box);
  fyn.user = { bb: 100 };
  MoneyBox.on(box);
  const handOver = holdBackReward('bb', 50);
  theWallet.update({ bb: 160 });
  // Of the 160 owned, 50 are held back, which leaves 110.
  await vi.waitFor(() => expect(box.textContent).toBe('110'));
  handOver();
  await vi.waitFor(() => expect(box.textContent).toBe('160'));
  holdBackReward('bb', 20);
  theWallet.update({ bb: 161 });
  // Holding back 20 of 161 would give 141, less than the 160 on screen, so 160 stays.
  await vi.waitFor(() => expect(box.textContent).toBe('160'));
});
