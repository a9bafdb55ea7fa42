/*
 * Replays pointer, touch and key events on the window and compares the resulting idle time with
 * exact milliseconds. Fake timers drive the clock, so time passes only when a test advances it.
 * The press state lives in the imported module and outlasts each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getIdleTime } from './idle.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const pointer = (type: string, buttons = 0): Event => new PointerEvent(type, { buttons });
const touch = (type: string, fingers = 0): Event => {
  const touches = Array.from(
    { length: fingers },
    (_, identifier) => new Touch({ identifier, target: document.body }),
  );
  return new TouchEvent(type, { touches });
};

/** Each event follows one second after the previous one. */
test.each<[name: string, events: Event[], idle: number]>([
  ['a press', [pointer('pointerdown', 1)], 0],
  ['a tap', [pointer('pointerdown', 1), pointer('pointerup')], 1000],
  ['a key', [new Event('keydown')], 1000],
  ['a finger that scrolls', [pointer('pointerdown', 1), pointer('pointercancel'), touch('touchmove', 1)], 0],
  ['one of two fingers', [pointer('pointerdown', 1), pointer('pointerup'), touch('touchend', 1)], 0],
  ['a list that scrolls by itself', [new Event('keydown'), new Event('scroll'), new Event('scroll')], 3000],
  [
    'a mouse that never rests',
    [pointer('pointerdown', 1), pointer('pointerup'), pointer('pointermove')],
    2000,
  ],
  [
    'a mouse button released outside the window',
    [pointer('pointerdown', 1), pointer('pointermove'), pointer('pointermove')],
    2000,
  ],
])('the idle time after %s', (_, events, idle) => {
  for (const event of events) {
    window.dispatchEvent(event);
    vi.advanceTimersByTime(1000);
  }
  // For the button released outside, the move at 1000 still counts because it ends the press, the
  // move at 2000 does not, and reading at 3000 gives 2000.
  expect(getIdleTime()).toBe(idle);
  // The empty touch list ends a press that would otherwise carry over into the next case.
  window.dispatchEvent(touch('touchend'));
});

test('a press whose release never arrives does not count for ever', () => {
  window.dispatchEvent(pointer('pointerdown', 1));
  vi.advanceTimersByTime(6000);
  // Past the limit of 5000 without movement, a held press no longer gives 0.
  expect(getIdleTime()).toBe(6000);
});
