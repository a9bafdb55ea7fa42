import { afterEach, expect, test, vi } from 'vitest';
import { make, remove } from '../platform/dom.ts';
import { gc_fullscreen } from './layer.ts';

const button = make('button');
const screen = make('div', '', button);

afterEach(() => {
  vi.useRealTimers();
  remove(screen);
});

test('the last taps on a screen do not press what the next one has in their place', () => {
  vi.useFakeTimers();
  const cover = 'position:fixed;inset:0;width:100%';
  button.style.cssText = cover;
  const style = make('style', '', `.shield,.gc_fullscreen{${cover}}`);
  document.head.append(style);
  gc_fullscreen.on(screen);
  // A slow double tap.
  vi.advanceTimersByTime(400);
  expect(document.elementFromPoint(50, 50)).not.toBe(button);
  vi.advanceTimersByTime(100);
  expect(document.elementFromPoint(50, 50)).toBe(button);
  style.remove();
});
