/*
 * Raises gesture events by hand on a list 1000 pixels high in a viewport of 200, and counts how
 * often `pulled` is published. The moves of a case are added up, and the sum at the end of the
 * gesture has to reach 44: 60 - 50 leaves 10, which is too little.
 */
import { expect, test, vi } from 'vitest';
import { make } from '../platform/dom.ts';
import { raise } from '../platform/events.ts';
import { gc_pulldown } from './pulldown.ts';
import { block, stage } from './testing.ts';

test.each([
  ['far enough', { top: 0, moves: [30, 30] }, 1],
  ['a little', { top: 0, moves: [30] }, 0],
  ['down and up again', { top: 0, moves: [60, -50] }, 0],
  ['from the middle to its top', { top: 100, moves: [60, 60] }, 0],
  ['until the gesture is cancelled', { top: 0, moves: [60], cancelled: true }, 0],
])(
  'a list that is pulled %s refreshes only if it should',
  (_, { top, moves, cancelled }: Pull, refreshes) => {
    const list = make('div', '', block(300, 1000));
    list.style.cssText = 'height: 100%; overflow: auto';
    stage(300, 200, list);
    // The list has to be on the stage by now: without a layout, `scrollTop` stays 0.
    list.scrollTop = top;
    const pulled = vi.fn();
    gc_pulldown.on(list).pulled.addListener(pulled);
    const e = new Event('press');
    raise(list, 'gc.drag.start', { e, x: 0, y: 0, handled: false, bubble: true });
    for (const dy of moves) raise(list, 'gc.drag.move', { e, x: 0, y: 0, dx: 0, dy });
    // An end without `e` counts as cancelled, so even 60 pixels do not refresh.
    raise(list, 'gc.drag.end', { e: cancelled ? undefined : e, mxy: [], x: 0, y: 0, dx: 0, dy: 0 });
    expect(pulled).toHaveBeenCalledTimes(refreshes);
  },
);

interface Pull {
  top: number;
  moves: number[];
  cancelled?: boolean;
}
