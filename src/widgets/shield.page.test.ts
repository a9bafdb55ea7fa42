import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { make, remove } from '../platform/dom.ts';
import { Drag } from './drag.ts';
import { gc_fullscreen } from './layer.ts';
import { shield } from './shield.ts';

const button = make('button');
const screen = make('div', '', button);

afterEach(() => {
  vi.useRealTimers();
  remove(screen);
});

test('the last taps on a screen do not press the controls of the next one', () => {
  vi.useFakeTimers();
  const cover = 'position:fixed;inset:0;width:100%';
  button.style.cssText = cover;
  const style = make('style', '', `.shield,.gc_fullscreen{${cover}}`);
  document.head.append(style);
  gc_fullscreen.on(screen);
  // A tap at this moment was still meant for the previous screen.
  vi.advanceTimersByTime(200);
  expect(document.elementFromPoint(50, 50)).not.toBe(button);
  vi.advanceTimersByTime(100);
  expect(document.elementFromPoint(50, 50)).toBe(button);
  style.remove();
});

test('the second of two taps that close a layer does not press what is below, but taps elsewhere do', () => {
  vi.useFakeTimers();
  Drag.start();
  const style = make('style', '', '.shield{position:fixed;inset:0} body{height:5000px}');
  document.head.append(style);
  scrollTo(0, 300);
  button.style.cssText = 'position:fixed;inset:0;width:100%';
  document.body.append(screen);
  const closeByTap = (responseTime: number): void => {
    const layer = gc_fullscreen.on(make('div'));
    vi.advanceTimersByTime(500);
    const press = new PointerEvent('pointerdown', { bubbles: true, clientX: 50, clientY: 50 });
    layer.element.dispatchEvent(press);
    vi.advanceTimersByTime(responseTime);
    remove(layer.element);
  };
  const under = (x: number): boolean => document.elementFromPoint(x, 50) === button;
  closeByTap(0);
  expect([under(50), under(150)]).toEqual([false, true]);
  vi.advanceTimersByTime(600);
  expect(under(50)).toBe(false);
  vi.advanceTimersByTime(200);
  expect(under(50)).toBe(true);

  closeByTap(2000);
  expect([under(50), under(150)]).toEqual([false, true]);
  vi.advanceTimersByTime(300);
  expect(under(50)).toBe(true);
  Drag.stop();
  style.remove();
});

test('an impatient second tap leaves the focus in the text field, so that the phone keeps its keyboard open', async () => {
  // The shield stays until the slowest machine has clicked it.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const field = make('input');
  document.body.append(field);
  const end = shield();
  field.focus();
  await userEvent.click(document.querySelector('.shield') ?? field);
  expect(document.activeElement).toBe(field);
  end();
  field.remove();
});
