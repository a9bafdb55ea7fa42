/*
 * Checks buttons and related widgets in a real browser, because the results depend on layout,
 * loaded pictures and canvas pixels. Widgets are placed on elements from `stage`, and the tests
 * then read their styles, sizes or events. Presses are imitated by raising the gesture events
 * directly, except in the keyboard test, which sends keys.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { make } from '../platform/dom.ts';
import { listen, raise } from '../platform/events.ts';
import { html } from '../platform/markup.ts';
import { gc_border } from './border.ts';
import { gc_button } from './button.ts';
import { gc_checkbutton } from './checkbutton.ts';
import { Fill } from './fill.ts';
import { gc_ibutton } from './ibutton.ts';
import { gc_progress } from './progress.ts';
import { picture, stage } from './testing.ts';

// `void` keeps the result of `stage` from Vitest, which would run a returned function as a
// cleanup.
beforeEach(() => void stage());

// Both cases come to 18.75 pixels at a height of 30: half of 60, or all of 30, times 30 / 48. The
// shared picture is expected to give 19, separate ones 18.
test.each([
  ['one picture for both ends', { side: [60, 48] }, '19px'],
  ['a picture for each end', { left: [30, 48], right: [30, 48] }, '18px'],
] as const)('the caps get their width from the height of the button: %s', async (_, pictures, width) => {
  const look: Record<string, HTMLImageElement> = {};
  for (const [name, [wide, high]] of Object.entries(pictures)) look[name] = await picture(wide, high);
  const button = gc_ibutton.on(stage(200, 30), { ...look, text: 'Start' });
  await vi.waitFor(() => expect(button.left().style.width).toBe(width));
  expect(button.right().style.width).toBe(width);
});

test('a button is hidden until its pictures have loaded or failed, and stays hidden if it was hidden before', async () => {
  const { src } = await picture(60, 48);
  // Reads `buttons` only when called, after the constant below has its value.
  const shown = (): string[] => buttons.map(({ element }) => getComputedStyle(element).visibility);
  const page = stage();
  const buttons = [src, '/missing.png', src].map((side, i) => {
    const element = make('button', i === 2 ? 'invisible' : '');
    page.append(element);
    return gc_ibutton.on(element, { side, text: 'Start' });
  });
  // `picture` has already loaded the first source, so that button shows at once. The third uses
  // the same source, so only its class can keep it hidden.
  expect(shown()).toEqual(['visible', 'hidden', 'hidden']);
  await vi.waitFor(() => expect(shown()).toEqual(['visible', 'visible', 'hidden']));
});

test('a pressed button shows its other pictures until it is released', async () => {
  const [side, focusSide] = [await picture(60, 48), await picture(60, 40)];
  const button = gc_ibutton.on(stage(), { side, focusSide, text: 'Start' });
  const background = (): string => button.right().style.backgroundImage;
  const before = background();
  // Raised on the text inside the button, as a real press would be, so the event has to bubble up
  // to the button.
  raise(button.text(), 'gc.drag.focus');
  expect(background()).toContain(focusSide.src);
  raise(button.text(), 'gc.drag.blur');
  expect(background()).toBe(before);
});

test('a new text replaces the markup', () => {
  const button = gc_ibutton.on(stage(), { html: html`<b>3</b> eggs` });
  button.text('4 <eggs>');
  // The angle brackets come back escaped, which proves that the new text was not parsed as markup.
  expect(button.text().innerHTML).toBe('4 &lt;eggs&gt;');
});

test('the keyboard presses a button that is made of any element, and only once', async () => {
  const button = gc_button.on(stage(), { text: 'Plant' }).element;
  const events: string[] = [];
  listen(button, 'gc.drag.click', () => events.push('tap'));
  button.addEventListener('click', () => events.push('click'));
  // Tab moves the focus to the button; Enter and the space key then press it once each. Each press
  // must give one tap and then one click.
  await userEvent.keyboard('{Tab}{Enter} ');
  expect(events).toEqual(['tap', 'click', 'tap', 'click']);
});

test('a button background is painted once for each size and colour', async () => {
  const [side, middle] = [await picture(60, 48), await picture(4, 48)];
  const red = Fill.color('b', 200, 40, side, middle, 'red');
  expect(Fill.color('b', 200, 40, side, middle, 'red')).toBe(red);
  expect(Fill.color('b', 200, 40, side, middle, 'blue')).not.toBe(red);
  // One row of pixels at half the height, four values for each pixel. Without a context the row is
  // empty, and the comparison below fails.
  const row = red.getContext('2d')?.getImageData(0, 20, 200, 1).data ?? [];
  // Every fourth value is the opacity. Anything below 255 would be a gap, such as a seam between
  // the caps and the middle.
  const gaps = [...row].filter((value, i) => i % 4 === 3 && value < 255);
  expect([[...row].slice(0, 4), gaps]).toEqual([[255, 0, 0, 255], []]);
  Fill.reset();
  expect(document.querySelector('canvas')).toBeNull();
});

test('a gradient needs a colour for each stop', () => {
  const element = make('div');
  // Two stops but one colour: no background is set at all.
  expect(Fill.gradient(element, [0, 1], ['red']).style.backgroundImage).toBe('');
  expect(Fill.glass(element).style.backgroundImage).toContain('rgba(255, 255, 255, 0.1) 50%');
});

test('a progress bar shows its percentage, and ignores values above 100', () => {
  const bar = gc_progress.on(stage(200, 30), { percent: 50 });
  bar.progress(150);
  const full = bar.element.lastElementChild;
  // The value 150 leaves the bar at 50 percent of 200 pixels, so the outer part is 100 wide while
  // its content keeps the full 200.
  expect([full?.clientWidth, full?.firstElementChild?.clientWidth]).toEqual([100, 200]);
});

test('a border picture is divided at its centre', async () => {
  const { style } = gc_border.on(stage(), { $border: await picture(21, 31) }).element;
  expect([style.borderWidth, style.borderImageSlice]).toEqual(['14px 9px', '14 9']);
});

test('two taps on a check button restore its state', () => {
  const check = gc_checkbutton.on(stage(), { text: 'Sound' });
  const states = [0, 1].map(() => {
    raise(check.element, 'gc.drag.click');
    return check.selected();
  });
  expect(states).toEqual([1, 0]);
});
