/*
 * Checks how an item record becomes a picture URL, how a theme and an index choose among the
 * game's own pictures, and which coin icon belongs to a price. The code under test reads the
 * shared objects `CONFIG`, `resources` and `fyn`, so they are filled before each test: a still
 * picture listed in `resources.images` comes from its local path, and others come from `//img`.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { resources } from '../platform/images.ts';
import { CONFIG } from './config.ts';
import { fyn } from './fyn.ts';
import { coinImg, getAssetImage, getImageUrl, type Pictured, type PictureOptions } from './pictures.ts';

/**
 * Read before the first `beforeEach` overwrites them, so that `afterAll` can put them back.
 */
const { imgServer, theme } = CONFIG;
afterAll(() => Object.assign(CONFIG, { imgServer, theme }));

beforeEach(() => {
  Object.assign(CONFIG, { imgServer: '//img', theme: undefined });
  // A new object for each test, so the `reels` entry added below does not leak. `Corn` is absent
  // on purpose, which sends its pictures to the server.
  resources.images = {
    Duck: '/own/duck.png',
    farm_50: '/farm.png',
    farm_50_winter: '/snowy.png',
    icon_credits: '/credits.png',
    icon_crop_coin: '/crops.png',
  };
  // Decides an `isAnimated` of 2 when the item has no `isVIP` itself: `Corn` is then a gif, but a
  // png with `isVIP: 0`.
  fyn.currentFarm = { userId: 'fern', farm: { isVIP: 1 }, refresh: () => {} };
});

test('an item gets the URL of its picture, still or animated, with its overlay', () => {
  const hand = { type: 'farmHand', icon: 'Bo', stringKey: 'SuperFarmHand' };
  // `FriendCow_12_3` is cut at its first underscore and loses `Friend`, which leaves `Cow`. An
  // animated `Duck` skips its local picture, which is used only for still ones.
  const cases: [item: Pictured | null | undefined, options: PictureOptions, address: string][] = [
    [undefined, {}, '//img/fyn/missing/200/200/png'],
    [null, {}, '//img/fyn/missing/200/200/png'],
    [{ icon: 'Corn' }, { size: 50 }, '//img/fyn/Corn/50/50/png'],
    [{ itemIcon: 'FriendCow_12_3' }, {}, '//img/fyn/Cow/200/200/png'],
    [{ stringKey: 'Duck' }, {}, '/own/duck.png'],
    [{ icon: 'Duck', isAnimated: 1 }, {}, '//img/fyn/Duck/200/200/gif?animated=1'],
    [{ icon: 'Duck', isAnimated: 1 }, { doNotAnimate: true, type: 'gif' }, '/own/duck.png'],
    [{ icon: 'Corn', isAnimated: 1 }, { doNotAnimate: true, type: 'gif' }, '//img/fyn/Corn/200/200/png'],
    [{ icon: 'Corn', isAnimated: 2 }, {}, '//img/fyn/Corn/200/200/gif?animated=1'],
    [{ icon: 'Corn', isAnimated: 2, isVIP: 0 }, {}, '//img/fyn/Corn/200/200/png'],
    [{ icon: 'Wink', type: 'emotes', isAnimated: 1 }, {}, '//img/emotes/Wink/200/200/gif?animated=1'],
    [{ icon: 'Wink', type: 'emotes' }, {}, '//img/fyn/Wink/200/200/png'],
    [
      { icon: 'Corn', hasOnLandImage: 1, status: 'safe' },
      { onLand: true, state: 'ripe' },
      '//img/fyn/Corn_onLand_ripe/200/200/png?overlay=safe',
    ],
    [hand, { state: 'locked' }, '//img/fyn/freeholdplot/200/200/png?overlay=farmHandStatus_locked'],
    [hand, { state: 'working' }, '//img/fyn/freeholdplot/200/200/png?overlay=Bo,farmHandStatus_working'],
    [
      { ...hand, landIcon: 'Mud' },
      { state: 'idle' },
      '//img/fyn/Mud/200/200/png?overlay=Bo_inactive,farmHandStatus_idle',
    ],
    [{ type: 'Pandemic', icon: 'Flu' }, { state: 'on' }, '//img/fyn/freeholdplot/200/200/png?overlay=Flu_on'],
  ];
  for (const [item, options, address] of cases) expect(getImageUrl(item, options)).toBe(address);
});

test('a theme uses its own pictures if it has them', () => {
  CONFIG.theme = 'winter';
  // There is no `Duck_winter`, so the plain key is used.
  expect([getAssetImage('farm_50'), getAssetImage('Duck'), getAssetImage('none')]).toEqual([
    '/snowy.png',
    '/own/duck.png',
    undefined,
  ]);
});

test('an index selects one of several pictures, and a missing picture is logged for developers', () => {
  resources.images.reels = ['/a.png', '/b.png'];
  const logged = vi.spyOn(console, 'debug').mockImplementation(() => {});
  expect([getAssetImage('reels'), getAssetImage('reels', false, 1)]).toEqual(['/a.png', '/b.png']);
  expect(logged).not.toHaveBeenCalled();
  // The two addresses have indexes 0 and 1, so 2 finds nothing.
  getAssetImage('reels', false, 2);
  expect(logged).toHaveBeenCalledWith(expect.stringContaining('"reels"'));
});

test('prices are in crop coins if the player has enough of them, except for items that only credits can buy', () => {
  // A price of exactly 50 is still affordable. Item 798 costs credits even at a price of 1.
  fyn.user = { cropCoins: 50 };
  expect([coinImg(50), coinImg(51), coinImg(1, 798)]).toEqual(['/crops.png', '/credits.png', '/credits.png']);
});
