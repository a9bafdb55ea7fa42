import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { translate } from '../../core/strings.ts';
import { raise, raiseOwn } from '../../platform/events.ts';
import { User } from '../../vod/user/user.ts';
import { picture, stage } from '../../widgets/testing.ts';
import { showLanding } from './landing.ts';

const DROP = 200 + 490 + 2000;
const FIRST_TURN = 1000 + 500;
const TURN = 5000 + 500;

const done = vi.fn();
const find = (selector: string): HTMLElement => {
  const found = document.querySelector<HTMLElement>(selector);
  if (!found) throw new Error(`There is no ${selector}.`);
  return found;
};
const shown = (): [caption: string | null, dot: number] => [
  find('#frame .ribbon').textContent,
  [...find('#frame .dots').children].findIndex((dot) => dot.matches('.active')),
];
const pageWidth = (): number => find('#frame .window').offsetWidth;

/** How far the pages have moved, in whole pages. */
const moved = (): number => new DOMMatrix(find('#frame .strip').style.transform).e / pageWidth();

/** Drags by a fraction of the page width. `dx` is the last move in pixels. */
function drag(part: number, dx = 0): void {
  const x = 200 + part * pageWidth();
  const e = new Event('touch');
  raise(find('#frame'), 'gc.drag.start', { x: 200, y: 0, handled: false, bubble: true, e });
  raise(find('#frame'), 'gc.drag.move', { x, y: 0, dx, dy: 0, e });
  raise(find('#frame'), 'gc.drag.end', { x, y: 0, dx, dy: 0, mxy: [] });
}

beforeEach(async () => {
  stage();
  done.mockClear();
  translate({ titleLanding0: 'Grow', titleLanding1: 'Trade', titleLanding2: 'Team up' });
  const frame = await picture(80, 100);
  new User().custom = { resources: { landing_frame: frame.src } };
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  showLanding(done, () => {});
  while (!document.querySelector('#landing')) await new Promise(requestAnimationFrame);
});
afterEach(() => void vi.useRealTimers());

test('after the logo, the pages turn by themselves until the player starts', () => {
  vi.advanceTimersByTime(DROP - 10);
  expect(find('#start').matches('.hidden')).toBe(true);
  vi.advanceTimersByTime(10);
  expect(find('#start').matches('.hidden')).toBe(false);
  expect(shown()).toEqual(['Grow', 0]);
  vi.advanceTimersByTime(FIRST_TURN);
  expect(shown()).toEqual(['Trade', 1]);
  vi.advanceTimersByTime(TURN);
  expect(shown()).toEqual(['Team up', 2]);
  vi.advanceTimersByTime(TURN);
  expect(shown()).toEqual(['Team up', 2]);
  vi.advanceTimersByTime(500);
  expect(shown()).toEqual(['Grow', 0]);
  vi.advanceTimersByTime(TURN - 100);
  raise(find('#start'), 'gc.drag.click');
  vi.runAllTimers();
  expect(done).toHaveBeenCalledOnce();
  expect(document.querySelector('#landing')).toBeNull();
});

test('the pages follow the finger, and its last move decides where they go', () => {
  vi.advanceTimersByTime(DROP);
  const cases: [part: number, dx: number, ms: number, page: number][] = [
    [0.5, 9, 0, 0],
    [-0.4, 0, 200, 0],
    [-0.6, 0, 200, 1],
    [-0.2, 4, 600, 0],
    [0, -4, 500, 1],
    [-3, 0, 0, 2],
    [-0.5, -9, 0, 2],
    [0.1, 3, 50, 2],
  ];
  for (const [part, dx, ms, page] of cases) {
    const before = shown();
    drag(part, dx);
    if (ms) {
      vi.advanceTimersByTime(ms - 20);
      expect(shown(), `${part} on its way`).toEqual(before);
      drag(0.9, 9);
    }
    vi.advanceTimersByTime(40);
    expect([shown()[1], moved()], `${part} ${dx}`).toEqual([page, 0 - page]);
  }
  vi.advanceTimersByTime(5000 + 1000);
  expect(shown()).toEqual(['Grow', 0]);
});

test('resizing the window while a page turns still shows the whole page', () => {
  vi.advanceTimersByTime(DROP + 1200);
  const before = pageWidth();
  find('#landing').style.width = '200px';
  raiseOwn(find('#landing'), 'resized');
  expect(pageWidth()).toBeLessThan(before);
  vi.advanceTimersByTime(400);
  expect([shown()[1], moved()]).toEqual([1, -1]);
});
