/*
 * Checks the timing, drawing and cleanup of the countdown, flash, animation and ranking. Each test
 * starts with a fresh stage and a small sheet, and most move a fake clock to just before and
 * exactly to a deadline. Drawn frames are read from a spy on `buffer.draw`, so a test has to
 * install that spy before it creates the widget.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { make, remove } from '../../../platform/dom.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { User } from '../../../vod/user/user.ts';
import { press } from '../../../widgets/pressable.ts';
import { picture, stage } from '../../../widgets/testing.ts';
import { Kp } from '../../kp/kp.ts';
import { ImageBuffer } from '../../media/imageBuffer.ts';
import { kp_animate } from './animate.ts';
import { kp_countdown, placeIn } from './countdown.ts';
import { kp_flash } from './flash.ts';
import { kp_rank } from './rank.ts';

let buffer: ImageBuffer;
let image: HTMLImageElement;

beforeEach(async () => {
  stage();
  image = await picture(50, 10);
  buffer = new ImageBuffer(make('div'));
  // One row of five cells, so a frame of this picture is 10 pixels wide.
  buffer.add('sheet', image, 1, 5);
  // Only these two functions are faked. Promises and the browser's own animations continue in real
  // time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Returns the frames that have been drawn so far. */
const frames = (): number[] => vi.mocked(buffer.draw).mock.calls.map(([, , column]) => column);
const layers = (): number => document.querySelectorAll('.gc_fullscreen').length;

// For 400 x 100 the width is halved to 200, which makes the height 50 and leaves (200 - 50) / 2 =
// 75 above. The picture of 100 x 100 already fits, so it keeps its size.
test.each([
  [400, 100, [0, 75, 200, 50]],
  [100, 100, [50, 50, 100, 100]],
  [400, 800, [50, 0, 100, 200]],
  [100, 400, [75, 0, 50, 200]],
])('a picture of %i x %i fits completely into an area of 200', (width, height, place) => {
  expect(placeIn(width, height, 200, 200)).toEqual(place);
});

test('a countdown gives each picture its time, even a missing one, and then unblocks the game', () => {
  const finished = vi.fn();
  const canvas = make('canvas');
  // `new Image()` has a natural size of 0, so nothing is drawn for it, but its turn still lasts
  // the default 1000 ms. Three pictures therefore end at 3000 ms.
  kp_countdown.on(canvas, { images: [image, new Image(), image] }).finished.addListener(finished);
  expect([layers(), getComputedStyle(canvas).visibility]).toEqual([1, 'visible']);
  vi.advanceTimersByTime(2999);
  expect([layers(), finished.mock.calls.length]).toEqual([1, 0]);
  vi.advanceTimersByTime(1);
  expect([layers(), finished.mock.calls.length]).toEqual([0, 1]);

  // Removing the canvas in the middle of a countdown must also remove the layer that blocks the
  // game.
  const left = make('canvas');
  kp_countdown.on(left, { images: [image] });
  remove(left);
  expect(layers()).toBe(0);
});

test('the game continues after a countdown, or at once if there is nothing to count', async () => {
  vi.useRealTimers();
  const next = vi.fn();
  const game = new Kp('fyn');
  game.countDown([], next);
  await vi.waitFor(() => expect(next).toHaveBeenCalledOnce());
  game.countDown([image], next);
  await vi.waitFor(() => {
    expect(document.querySelector('canvas')?.clientWidth).toBe(Math.trunc(innerWidth * 0.8));
  });
  await vi.waitFor(() => expect([next.mock.calls.length, layers()]).toEqual([2, 0]));
});

test('a flash plays its frames and then disappears', () => {
  vi.spyOn(buffer, 'draw');
  const canvas = make('canvas');
  kp_flash.on(canvas, { buffer, key: 'sheet', row: 0, col: 0, count: 3 });
  vi.advanceTimersByTime(1000);
  expect([frames(), canvas.clientWidth]).toEqual([[0, 1, 2], 10]);
  // The frames appear at 0, 500 and 1000 ms. The timer at 1500 ms finds no further frame and
  // starts the last wait of 1000 ms, so the canvas goes at 2500 ms.
  vi.advanceTimersByTime(1499);
  expect(canvas.isConnected).toBe(true);
  vi.advanceTimersByTime(1);
  expect([frames().length, canvas.isConnected]).toEqual([3, false]);
});

test('an animation waits for its start, keeps its speed after repeated calls, and can play again', () => {
  vi.spyOn(buffer, 'draw');
  const onEnd = vi.fn();
  const animation = kp_animate.on(make('canvas'), { buffer, key: 'sheet', count: 4, start: 0, onEnd });
  vi.advanceTimersByTime(1000);
  expect(frames()).toEqual([0]);
  // The first call draws frame 1 and sets a timer. The second cancels that timer and draws frame 2
  // at once, so a single timer remains for frame 3.
  animation.start().start();
  expect([frames(), onEnd.mock.calls.length]).toEqual([[0, 1, 2], 0]);
  vi.advanceTimersByTime(200);
  expect([frames(), onEnd.mock.calls.length]).toEqual([[0, 1, 2, 3], 1]);
  // Playing again draws frame 0 at once and the others after 200, 400 and 600 ms, which makes
  // eight drawings in total.
  animation.reset().start();
  vi.advanceTimersByTime(600);
  expect([frames().length, onEnd.mock.calls.length]).toEqual([8, 2]);
});

test('a ranking shows the players from last to first, and a tap removes it completely', () => {
  new User();
  // The name contains markup to check that it appears literally, as text.
  theDisplays.reset().set('a', { display: '<b>Ann</b>' }).set('b', { display: 'Bo' });
  const seen = (): string[] =>
    [...document.querySelectorAll('.rank')]
      .filter((place) => place.checkVisibility({ visibilityProperty: true }))
      .map(
        (place) =>
          `${place.querySelector('.name')?.textContent} ${place.querySelector('.point')?.textContent}`,
      );
  const onEnd = vi.fn();
  const element = make('div');
  kp_rank.on(element, { $parent: document.body, scores: { b: undefined, a: 12 }, onEnd });
  // The last place appears after 200 + 500 = 700 ms, and the first one 500 ms later. The undefined
  // score counts as 0.
  vi.advanceTimersByTime(699);
  expect(seen()).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(seen()).toEqual(['Bo 0']);
  vi.advanceTimersByTime(500);
  expect([seen(), onEnd.mock.calls.length]).toEqual([['<b>Ann</b> 12', 'Bo 0'], 1]);
  // The endless animations alone are four: the winner's picture and three sparkles.
  expect(document.getAnimations().length).toBeGreaterThan(3);
  press(element);
  expect([element.isConnected, document.getAnimations().length]).toEqual([false, 0]);

  kp_rank.on(make('div'), { $parent: document.body, onEnd });
  expect([seen(), onEnd.mock.calls.length]).toEqual([[], 2]);
});
