import '../pages/styles.ts';
import { make } from '../../src/platform/dom.ts';
import { Drag } from '../../src/widgets/drag.ts';
import { gc_scrollex } from '../../src/widgets/scrollex.ts';

const ROWS = 1000;
const list = document.getElementById('list') ?? document.body;

function fill(row: HTMLElement, index: number): void {
  row.className = 'row';
  row.append(make('i'), make('b', '', `Farmer ${index}`), make('span', '', 'was here 5 mins ago'));
}

function drawList(size: number): gc_scrollex<number, undefined> {
  Drag.start();
  const rows = gc_scrollex<number, undefined>;
  const made = rows.on(list, {
    size,
    getter: (index, count, callback) =>
      callback(index && size === ROWS ? [] : Array.from({ length: count }, (_, i) => index + i)),
    render: fill,
  });
  made.next();
  return made;
}

/**
 * Shows the rows in the game's list, in an element that the browser scrolls, or in a long list to which more can be
 * added.
 */
if (location.hash === '#native') {
  list.style.overflow = 'auto';
  for (let i = 0; i < ROWS; i++) {
    const row = make('div');
    fill(row, i);
    list.append(row);
  }
} else if (location.hash === '#long') {
  const rows = drawList(5 * ROWS);
  rows.setOptions({ size: 25 });
  Object.assign(window, { nextPage: () => rows.next() });
} else drawList(ROWS);
