import { expect, test, vi } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { resources } from '../../../platform/images.ts';
import { html } from '../../../platform/markup.ts';
import { stage } from '../../../widgets/testing.ts';
import { fyn } from '../../fyn.ts';
import { theWallet } from '../../models/wallet.ts';
import '../../texts.ts';
import { fly, play, spotOf } from '../screen/flights.ts';
import { derbyFishFly } from './fishFlight.ts';
import { MoneyBox } from './money.ts';

test('a first amount is shown at once, a change counts to its end and names its direction', async () => {
  const box = make(
    'div',
    'moneyBox',
    html`<b class="bb"><span></span></b><b class="credits"><span></span></b>`,
  );
  stage(300, 50, box);
  fyn.user = {};
  MoneyBox.on(box);
  theWallet.update({ bb: 1250 });
  expect(box.textContent).toBe('1,250');
  theWallet.update({ bb: 1300, credits: 0 });
  expect(box.querySelector('.gain')?.className).toBe('bb gain');
  theWallet.update({ bb: 1200, cropCoins: undefined });
  expect(box.querySelector('.loss')?.className).toBe('bb loss');
  await vi.waitFor(() => expect(box.textContent).toBe('1,2000'), 3000);
  expect(fyn.user).toEqual({ bb: 1200, credits: 0 });
});

test('fish in a derby are weighed where they arrive', async () => {
  const boxes = ['fern', 'moss'].map((id) => Object.assign(make('div', '', id), { id: `fisherBox_${id}` }));
  stage(300, 50, ...boxes);
  const fishes = [2, 3].map((weight) => ({ weight, size: 'small' }));
  derbyFishFly('fern', 'reed', fishes);
  expect(document.querySelector('.fishCount')).toBeNull();
  derbyFishFly('fern', 'moss', fishes);
  const counter = document.querySelector('.fishCount');
  await vi.waitFor(() => expect(counter?.textContent).toBe('5 kg'), 5000);
  await vi.waitFor(() => expect(counter?.isConnected).toBe(false), 5000);
});

const COIN = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

test('what flies lands on the middle of where it goes, whatever its size', () => {
  const trophies = stage(60, 40);
  const to = spotOf(trophies) ?? { left: 0, top: 0 };
  void play({ picture: COIN, width: 120, from: { left: 200, top: 500 }, to, scale: 0.4 });
  const flying = document.querySelector('.flying');
  for (const flight of flying?.getAnimations() ?? []) flight.currentTime = 800;
  const landed = spotOf(flying);
  expect(landed?.left).toBeCloseTo(to.left);
  expect(landed?.top).toBeCloseTo(to.top);
});

test('a flight that has nothing to show, or fails, holds up no other', async () => {
  vi.spyOn(globalThis, 'reportError').mockImplementation(() => {});
  resources.images.coin = COIN;
  fly(() => undefined);
  fly(() => {
    throw new Error('broken');
  });
  fly(() => ({
    picture: String(resources.images.coin),
    width: 20,
    from: { left: 0, top: 0 },
    to: { left: 9, top: 9 },
    scale: 1,
    count: 3,
  }));
  await vi.waitFor(() => expect(document.querySelectorAll('.flying').length).toBe(3));
  await vi.waitFor(() => expect(document.querySelectorAll('.flying').length).toBe(0), 3000);
});
