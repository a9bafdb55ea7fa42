/*
 * Runs the item grid in a real page, since what it draws depends on layout, scroll positions and
 * intersection reports. The first two tests scroll long lists and poll until the grid has caught
 * up, then check which cells exist and whether the drawing settles. The last one raises the press
 * events by hand and collects what `open` publishes, to show how a change of the list during a
 * press affects the choice.
 */
import { expect, test, vi } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { pause, stage } from '../../../widgets/testing.ts';
import { type Choice, fyn_store } from './itemGrid.ts';

test('a long list can be scrolled quickly to its end and back, and draws only nearby items', async () => {
  const choices = Array.from({ length: 300 }, (_, itemId) => ({
    itemId,
    itemDisplayName: `Corn ${itemId}`,
    itemImgUrl: '',
  }));
  const grid = fyn_store.on(make('div'), { choices, empty: '' });
  const { element } = grid;
  element.style.cssText = 'height: 200px; overflow: auto';
  stage().append(element);
  const shown = (): string | undefined => {
    const { left, top } = element.getBoundingClientRect();
    const at = (y: number): string | undefined =>
      document.elementFromPoint(left + 20, top + y)?.closest<HTMLElement>('.item')?.dataset.index;
    // The first point may be between two rows.
    return at(100) ?? at(120);
  };
  const end = (): boolean => Boolean(element.querySelector('[data-index="299"]'));
  const heights: number[] = [];
  // Each new batch of cells moves the bottom further down, so every attempt scrolls again until
  // place 299 is drawn.
  await vi.waitFor(() => {
    element.scrollTop = element.scrollHeight;
    heights.push(element.scrollHeight);
    expect(end()).toBe(true);
  });
  // The height must never shrink on the way down: the start element has to take up the full space
  // of the rows that were removed above.
  expect(heights).toEqual(heights.toSorted((a, b) => a - b));
  expect(element.querySelectorAll('.item').length).toBeLessThan(150);

  // Scrolls up, so that earlier rows are drawn above the current ones.
  const before = Number(shown());
  element.scrollTop -= 3000;
  await vi.waitFor(() => expect(Number(shown())).toBeLessThan(before - 30));
  // Without the first choice, every item moves up one place, so the cell at place 40 must now show
  // "Corn 41". This checks that cells drawn in the middle of the list are refilled by their place.
  grid.update(choices.slice(1));
  const cell = element.querySelector<HTMLElement>('.item');
  expect(cell?.querySelector('.name')?.textContent).toBe(`Corn ${Number(cell?.dataset.index) + 1}`);

  element.scrollTop = 0;
  await vi.waitFor(() => expect(shown()).toBe('0'));
  expect(element.scrollTop).toBe(0);
});

test('a long list does not keep redrawing itself, whether an element around it scrolls or none does', async () => {
  const choices = Array.from({ length: 150 }, (_, itemId) => ({
    itemId,
    itemDisplayName: `Corn ${itemId}`,
    itemImgUrl: '',
  }));
  for (const around of ['height: 200px; overflow: auto', '']) {
    const frame = stage();
    frame.style.cssText = around;
    const { element } = fyn_store.on(make('div'), { choices, empty: '' });
    element.style.overflow = 'visible';
    frame.append(element);
    await vi.waitFor(() => expect(element.querySelector('.item')).toBeTruthy());
    await vi.waitFor(() => {
      frame.scrollTop = frame.scrollHeight;
      scrollTo(0, document.body.scrollHeight);
      expect(element.querySelector('[data-index="149"]')).toBeTruthy();
    });
    let changes = 0;
    // The grid observes its ends again after drawing, which brings new reports. If adding and
    // removing cells triggered each other, this count would keep rising; up to two late batches
    // are tolerated.
    new MutationObserver(() => changes++).observe(element, { childList: true });
    await new Promise((done) => setTimeout(done, 500));
    expect(changes).toBeLessThan(3);
  }
});

/**
 * Both have the same `itemId`, so only `id` can tell them apart.
 */
const STACKS = ['first', 'second'].map((id) => ({ itemId: 1, id }));

test.each<[string, Pick<Choice, 'itemId' | 'id'>[]]>([
  ['another item', [{ itemId: 1 }, { itemId: 2 }]],
  ['another stack of the same item', STACKS],
])('%s that moves under the finger during a press is not chosen', async (_, things) => {
  const choices = things.map((thing, i) => ({ ...thing, itemDisplayName: `Thing ${i}`, itemImgUrl: '' }));
  const grid = fyn_store.on(make('div'), { choices, empty: '' });
  stage().append(grid.element);
  const taken: string[] = [];
  grid.open.addListener(({ itemDisplayName }) => taken.push(itemDisplayName));
  const first = await vi.waitUntil(() => grid.element.querySelector('.item'));
  // The click comes right after the end of the press, before the microtask that forgets the
  // pressed item. The pause then lets that microtask run.
  const tap = (meanwhile = (): void => {}): Promise<void> => {
    const end = { mxy: [], x: 0, y: 0, dx: 0, dy: 0 };
    raise(first, 'gc.drag.start', { e: new Event('press'), handled: false, bubble: true, x: 0, y: 0 });
    meanwhile();
    raise(first, 'gc.drag.end', end);
    raise(first, 'gc.drag.click');
    return pause(0);
  };
  await tap();
  await tap(() => grid.update(choices.slice(1)));
  // A click by the keyboard has no press before it.
  raise(first, 'gc.drag.click');
  // The second tap adds nothing, because its press began on the first item and its click found the
  // second. The last click has no press to compare with, so it counts.
  expect(taken).toEqual(['Thing 0', 'Thing 1']);
});
