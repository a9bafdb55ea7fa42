import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { make, remove } from '../../platform/dom.ts';
import type { Plot } from '../models/plots.ts';
import { FarmAnimations } from './farmAnimations.ts';

const MINUTE = 60_000;
const hen = { occupant: { type: 'livestock', icon: 'Chicken' } } as Plot;
const place = make('div', '', make('button', 'sector', make('span', 'itemImage')));
const farm = make('div', '', place);
let drawn = 0;

beforeEach(() => {
  vi.useFakeTimers();
  drawn = 0;
  vi.spyOn(Element.prototype, 'animate').mockImplementation((_, options) => {
    if (typeof options === 'object') drawn += Number(/steps\((\d+)\)/.exec(options.easing ?? '')?.[1]);
    return new Animation();
  });
  for (const box of [farm, place, place.firstElementChild])
    if (box instanceof HTMLElement)
      Object.assign(box.style, { display: 'block', width: '300px', height: '300px' });
  document.body.append(farm);
  FarmAnimations.on(place, { plotAt: () => hen });
});
afterEach(() => {
  remove(farm);
  farm.dir = '';
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('the farm moves now and then, and stops after two minutes without a touch', () => {
  vi.advanceTimersByTime(2 * MINUTE);
  expect(drawn).toBeGreaterThan(100);
  expect(drawn / 120).toBeLessThan(10);
  const before = drawn;
  vi.advanceTimersByTime(10 * MINUTE);
  expect(drawn).toBe(before);
  dispatchEvent(new PointerEvent('pointerdown'));
  vi.advanceTimersByTime(MINUTE);
  expect(drawn).toBeGreaterThan(before);
});

test('the weather is the next animation even if it loads after the first one', () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  vi.advanceTimersByTime(2000);
  expect(drawn).toBeGreaterThan(0);
  const weather = vi.fn(() => 1);
  Object.assign(FarmAnimations.of(place) ?? {}, { weather });
  vi.advanceTimersByTime(MINUTE);
  expect(weather).toHaveBeenCalledOnce();
});

test('nothing moves behind a dialog', () => {
  const dialog = make('div');
  Object.assign(dialog.style, { position: 'fixed', inset: '0' });
  document.body.append(dialog);
  vi.advanceTimersByTime(MINUTE);
  remove(dialog);
  expect(drawn).toBe(0);
});

test('a butterfly starts on the left, also in right-to-left languages', () => {
  farm.dir = 'rtl';
  vi.spyOn(Math, 'random').mockReturnValue(0.1);
  vi.advanceTimersByTime(2000);
  const butterfly = farm.querySelector('.farmAir > .butterfly');
  const air = butterfly?.parentElement;
  expect(air?.getBoundingClientRect().width).toBeGreaterThan(100);
  expect(butterfly?.getBoundingClientRect().left).toBe(air?.getBoundingClientRect().left);
});
