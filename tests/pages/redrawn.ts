/*
 * Draws a list, a strip, a card and tiles that can be drawn again while a gesture is going on, and
 * offers this on `window` as `stage`. Taps are written to the shared `log`. Everything is drawn
 * once before the scroll and drag widgets are attached and `Drag` starts.
 */
import './styles.ts';
import { make, setContent } from '../../src/platform/dom.ts';
import { listen } from '../../src/platform/events.ts';
import { Drag } from '../../src/widgets/drag.ts';
import { gc_draggable } from '../../src/widgets/draggable.ts';
import { gc_scroll } from '../../src/widgets/scroll.ts';

const log: string[] = [];
const place = (id: string): HTMLElement => document.getElementById(id) ?? document.body;
const [list, strip, card, tiles] = [place('list'), place('strip'), place('card'), place('tiles')];

/** Creates elements that log a tap both as the framework's event and as the browser's. */
function createElements(tag: 'p' | 'button', names: string[]): HTMLElement[] {
  return names.map((name) => {
    const element = make(tag, '', make('span', '', name));
    listen(element, 'gc.drag.click', () => log.push(`tap ${name}`));
    element.addEventListener('click', () => log.push(`click ${name}`));
    return element;
  });
}

const numbers = (length: number): string[] => Array.from({ length }, (_, i) => `${i}`);
const names = numbers(20);
/**
 * Each call creates new elements with new listeners. `first` skips entries from the front:
 * `list(5)` draws 5 to 19, and `tiles(1)` draws only y and z.
 */
const draw = {
  list: (first = 0) => setContent(list, make('div', '', ...createElements('p', names.slice(first)))),
  strip: () => setContent(strip, make('div', '', ...createElements('button', ['a', 'b', 'c']))),
  card: () => setContent(card, ...createElements('p', ['card'])),
  tiles: (first = 0) => setContent(tiles, ...createElements('button', ['x', 'y', 'z'].slice(first))),
};
for (const one of Object.values(draw)) one();
/**
 * The widgets sit on the containers rather than on what is drawn in them, so they stay attached to
 * the same elements after a redraw.
 */
const scrolls = { list: gc_scroll.on(list), strip: gc_scroll.on(strip, { dock: 'horizontal' }) };
gc_draggable.on(card);
// The browser itself scrolls this list, which is long enough to glide for some time.
setContent(place('roll'), ...createElements('p', numbers(2000)));
Drag.start();
const stage = { log, draw, scrolls };
Object.assign(window, { stage });

declare global {
  interface Window {
    /** What the tests read and redraw. */
    stage: {
      log: string[];
      draw: Record<keyof typeof draw, (first?: number) => void>;
      scrolls: typeof scrolls;
    };
  }
}
