import { make, remove } from '../platform/dom.ts';
import { listen } from '../platform/events.ts';
import type { Widget } from '../platform/widget.ts';
import type { Point } from './drag.ts';
import { Fullscreen } from './fullscreen.ts';

/** In milliseconds: longer than the pause in a slow double tap, and shorter than anybody needs to read. */
const IMPATIENCE = 450;

/** As large as a finger. */
const SPOT = 48;

/** Keeps the last taps on a screen off the one that has taken its place. Gives the operation that ends this early. */
export function shield(patience = IMPATIENCE, spot?: Point): () => void {
  const cover = make('div', 'shield');
  cover.style.zIndex = String(Fullscreen.zIndex);
  if (spot) {
    const [left, top] = [spot.x - scrollX - SPOT / 2, spot.y - scrollY - SPOT / 2];
    Object.assign(cover.style, {
      inset: `${top}px auto auto ${left}px`,
      width: `${SPOT}px`,
      height: `${SPOT}px`,
    });
  }
  document.body.append(cover);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = (): void => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
    remove(cover);
  };
  // A slow phone takes its time to draw the new screen: nobody sees it before.
  const frame = requestAnimationFrame(() => {
    timer = setTimeout(end, patience);
  });
  return end;
}

/** Once a tap has closed a layer, the next one on the same spot, if it is quick, does nothing to what lies below. */
export function shieldBelow(layer: Widget): void {
  let pressed = { x: 0, y: 0, at: 0 };
  const note = ({ x, y }: Point): void => {
    pressed = { x, y, at: Date.now() };
  };
  layer.own(listen(layer.element, 'gc.drag.start', note));
  layer.own(() => {
    const left = pressed.at + IMPATIENCE - Date.now();
    if (left > 0) shield(left, pressed);
  });
}
