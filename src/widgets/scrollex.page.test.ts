import { expect, test, vi } from 'vitest';
import { make, remove } from '../platform/dom.ts';
import { raise } from '../platform/events.ts';
import { gc_scrollex, type ScrollexOptions } from './scrollex.ts';
import { pause, stage } from './testing.ts';

const Numbers = gc_scrollex<number, string>;

interface Source {
  total: number;
  size: number;
  /** Milliseconds until the source responds. If undefined, it responds synchronously. */
  delay?: number;
}

/** A list of the numbers below `total`, with rows of 40 pixels in a viewport of 200. */
function numbers({ total, size, delay }: Source, options: Partial<ScrollexOptions<number, string>> = {}) {
  const asked: number[] = [];
  const list = Numbers.on(stage(300, 200), {
    size,
    getter: (index, count, callback) => {
      asked.push(index);
      const page = Array.from({ length: Math.max(Math.min(count, total - index), 0) }, (_, i) => index + i);
      if (delay === undefined) callback(page);
      else setTimeout(() => callback(page), delay);
    },
    prerender: (page, callback) => callback(`of ${page.length}`),
    render: (row, element, data, parity) => {
      row.style.height = '40px';
      row.append(make('button', '', `${element} ${data} ${parity}`));
    },
    ...options,
  });
  const rows = (): string[] => [...list.element.querySelectorAll('.row')].map((row) => row.textContent ?? '');
  return { list, asked, rows };
}

test('a list fills its viewport, then requests more only near its end', async () => {
  const { list, asked, rows } = numbers({ total: 12, size: 3, delay: 1 });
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

test.each([undefined, 20])(
  'the callback runs once the viewport is full, with a source that takes %s ms',
  async (delay) => {
    const pages: number[] = [];
    const { list } = numbers(
      { total: 100, size: 2, delay },
      { postrender: ({ length }) => pages.push(length) },
    );
    await new Promise<void>((done) => list.next(done));
    expect(pages).toEqual([2, 4, 6]);
  },
);

test('a list without rows reads its whole source', async () => {
  const { list, asked } = numbers({ total: 30, size: 2 }, { render: undefined });
  await new Promise<void>((done) => list.next(done));
  expect(asked).toHaveLength(16);
});

test('moving the focus to the last row loads the next page', async () => {
  const { list, rows } = numbers({ total: 100, size: 10 });
  await new Promise<void>((done) => list.next(done));
  const buttons = list.element.querySelectorAll('button');
  buttons[9]?.focus();
  expect(rows()).toHaveLength(20);
});

test('a response from before the list was cleared is ignored, even while a newer request is pending', async () => {
  const { list, asked, rows } = numbers({ total: 2, size: 3, delay: 1 });
  const called = vi.fn();
  list.next(called);
  list.clear().next();
  await pause(20);
  expect(asked).toEqual([0, 0]);
  expect(rows()).toEqual(['0 of 2 0', '1 of 2 1']);
  expect(called).not.toHaveBeenCalled();
});

test('a row can be scrolled to the top, and is loaded if necessary', async () => {
  const { list, asked, rows } = numbers({ total: 100, size: 10 });
  await new Promise<void>((done) => list.next(done));
  list.scrollTo(3);
  expect(list.position().top).toBe(-120);
  list.scrollTo(12);
  await vi.waitFor(() => expect(list.position().top).toBe(-480));
  list.scrollTo(60);
  expect(asked.at(-1)).toBe(57);
  expect(rows()[0]).toBe('57 of 10 0');
});

test('a row that cannot be rendered, a failed page and a source that throws do not end the list', async () => {
  const reported = vi.spyOn(window, 'reportError').mockImplementation(() => {});
  let turn = 0;
  const { list, rows } = numbers(
    { total: 0, size: 4 },
    {
      getter: (index, count, callback, failed) => {
        turn++;
        if (turn === 1) throw new Error('broken');
        if (turn === 2) return failed();
        callback(Array.from({ length: count }, (_, i) => index + i));
      },
      render: (row, element) => {
        if (element === 1) throw new Error('odd');
        row.style.height = '60px';
        row.textContent = `${element}`;
      },
    },
  );
  list.next();
  list.next();
  expect(rows()).toEqual([]);
  const more = list.element.querySelector('.more');
  if (more) raise(more, 'gc.drag.click');
  await vi.waitFor(() => expect(rows().slice(0, 5)).toEqual(['0', '', '2', '3', '4']));
  expect(reported).toHaveBeenCalledTimes(2);
  reported.mockRestore();
});

test('a response is ignored after the list has been removed', async () => {
  const render = vi.fn();
  const { list } = numbers({ total: 10, size: 5, delay: 10 }, { render });
  list.next();
  remove(list.element);
  await pause(30);
  expect(render).not.toHaveBeenCalled();
});

test('a list that was filled while hidden continues once it is visible', async () => {
  const { list, rows } = numbers({ total: 100, size: 2 }, {});
  list.element.style.display = 'none';
  await new Promise<void>((done) => list.next(done));
  expect(rows()).toHaveLength(2);
  list.element.style.display = '';
  await vi.waitFor(() => expect(rows()).toHaveLength(6));
});
