import { expect, test, vi } from 'vitest';
import { make } from '../platform/dom.ts';
import { listen, raise } from '../platform/events.ts';
import type { Sample } from './drag.ts';
import { gc_scroll, type ScrollOptions } from './scroll.ts';
import { gc_scrollex } from './scrollex.ts';
import { block, pause, stage } from './testing.ts';

const press = { e: new Event('press'), x: 0, y: 0, handled: false, bubble: true };

function scroller(width: number, height: number, options: Partial<ScrollOptions> = {}): gc_scroll {
  return gc_scroll.on(stage(300, 200, make('div', '', block(width, height))), options);
}

function drag({ element }: gc_scroll, dx: number, dy: number, mxy: Sample[] = []): void {
  raise(element, 'gc.drag.start', { ...press });
  raise(element, 'gc.drag.move', { ...press, dx, dy });
  raise(element, 'gc.drag.end', { mxy, x: 0, y: 0, dx, dy });
}

test('the content follows the finger, up to its ends', () => {
  const scroll = scroller(300, 1000);
  const heard = vi.fn();
  listen(scroll.element, 'scroll', heard);
  drag(scroll, 30, -100);
  expect(heard).toHaveBeenCalledWith({ x: 0, y: -100, maxX: 0, maxY: -800 }, expect.anything());
  drag(scroll, 0, -5000);
  expect(scroll.position().top).toBe(-800);
  drag(scroll, 0, 5000);
  expect(scroll.position().top).toBe(0);
});

test('a fling goes on by the speed of its last moves, at most one view far', () => {
  const scroll = scroller(300, 1000);
  const moves = (dy: number): Sample[] => [0, 16, 32].map((t) => ({ t, dx: 0, dy }));
  drag(scroll, 0, -10, moves(-10));
  expect(scroll.position().top).toBe(-10 - 87);
  drag(scroll, 0, 0, moves(-100));
  expect(scroll.position().top).toBe(-97 - 200);
});

test('a change of size leads back to the top, unless the place is to be kept', () => {
  for (const [options, top] of [
    [{}, 0],
    [{ preserve: 1 }, -500],
    [{ bottom: 1 }, -800],
  ] as const) {
    const scroll = scroller(300, 1000, options);
    scroll.scroll(0, -500);
    scroll.resize();
    expect(scroll.position().top).toBe(top);
  }
});

test('short content rests on the floor where the end counts', () => {
  const scroll = scroller(300, 50, { bottom: 1 });
  expect(scroll.element.firstElementChild?.getBoundingClientRect().height).toBe(200);
  expect(scroll.position().maxY).toBe(0);
});

test('pages turn one at a time, by a flick or when more than half has passed', () => {
  const pages: number[] = [];
  const scroll = scroller(900, 200, { dock: 'horizontal' });
  listen(scroll.element, 'page', (page) => pages.push(page));
  const flick = [0, 16, 32].map((t) => ({ t, dx: -40, dy: 0 }));
  drag(scroll, -40, 0, flick);
  expect(scroll.pageX()).toBe(1);
  drag(scroll, -100, 0);
  expect(scroll.pageX()).toBe(1);
  drag(scroll, -160, 0);
  expect(scroll.pageX()).toBe(2);
  expect(pages).toEqual([1, 2]);
});

test('pulling down asks for a refresh and slides back', () => {
  const scroll = scroller(300, 1000, { pulldown: 1 });
  scroll.element.querySelector<HTMLElement>('.pulldown')?.style.setProperty('height', '40px');
  const pulled = vi.fn();
  listen(scroll.element, 'pulldown', pulled);
  drag(scroll, 0, 100);
  expect(pulled).toHaveBeenCalledTimes(1);
  expect(scroll.position().top).toBe(0);
  raise(scroll.element, 'gc.drag.wheel', { x: 0, y: 0, dx: 0, dy: -30 });
  expect(scroll.position().top).toBe(0);
});

test('a control that takes the focus out of view comes into view, and the place is known', async () => {
  const content = block(300, 1000);
  content.innerHTML = '<button style="position:absolute;top:900px">last</button>';
  const scroll = gc_scroll.on(stage(300, 200, content));
  content.querySelector('button')?.focus();
  await vi.waitFor(() => expect(scroll.position().top).toBeLessThan(-700));
  expect(scroll.element.scrollTop).toBe(0);
});

const Numbers = gc_scrollex<number, string>;

function numbers(total: number, size: number) {
  const asked: number[] = [];
  const list = Numbers.on(stage(300, 200), {
    size,
    getter: (index, count, callback) => {
      asked.push(index);
      setTimeout(
        () =>
          callback(Array.from({ length: Math.max(Math.min(count, total - index), 0) }, (_, i) => index + i)),
        1,
      );
    },
    prerender: (page, callback) => callback(`of ${page.length}`),
    render: (row, element, data, parity) => {
      row.style.height = '40px';
      row.textContent = `${element} ${data} ${parity}`;
    },
  });
  const rows = (): string[] => [...list.element.querySelectorAll('.row')].map((row) => row.textContent ?? '');
  return { list, asked, rows };
}

test('a list fills its view, then asks for more only near its end', async () => {
  const { list, asked, rows } = numbers(12, 3);
  await new Promise<void>((done) => list.next(done));
  expect(asked).toEqual([0, 3]);
  expect(rows().slice(0, 4)).toEqual(['0 of 3 0', '1 of 3 1', '2 of 3 0', '3 of 3 0']);
  list.scroll(0, -5000);
  await vi.waitFor(() => expect(rows()).toHaveLength(9));
  list.scroll(0, -5000);
  await vi.waitFor(() => expect(rows()).toHaveLength(12));
  expect(list.element.querySelector('.row + .more')).not.toBeNull();
  list.scroll(0, -5000);
  await vi.waitFor(() => expect(list.element.querySelector('.more')).toBeNull());
  expect(asked).toEqual([0, 3, 6, 9, 12]);
});

test('a reply from before the list was emptied is dropped, also when a newer one is on its way', async () => {
  const { list, asked, rows } = numbers(2, 3);
  list.next();
  list.clear().next();
  await pause(20);
  expect(asked).toEqual([0, 0]);
  expect(rows()).toEqual(['0 of 2 0', '1 of 2 1']);
});
