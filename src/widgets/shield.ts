import { make, remove } from '../platform/dom.ts';
import type { Widget } from '../platform/widget.ts';
import { Drag, type Point } from './drag.ts';

/** In milliseconds: shorter than anybody needs to read what is new. */
const IMPATIENCE = 250;
/** A slow finger taps twice within this time. */
const DOUBLE_TAP = 700;

/** As large as a finger. */
const SPOT = 48;

/**
 * Keeps the last taps on a screen off the one that has taken its place: for a moment all of them, and a little longer
 * the second one on the same spot. Gives the operation that ends this early.
 */
export function shield(): () => void {
  const ends = [cover(IMPATIENCE), shieldSpot()];
  return () => {
    for (const end of ends) end();
  };
}

/** The same for one place among others that shows something new, such as what a plot needs now. */
export const shieldPlace = (place: Element): void =>
  void place.animate({ pointerEvents: ['none', 'none'] }, IMPATIENCE);

/**
 * Once a tap on a widget has closed it, the second tap on the same spot does nothing to what lies below. This is for
 * whatever lies over something that can be tapped.
 */
export function shieldBelow(widget: Widget): void {
  let pressed: typeof Drag.pressed;
  widget.element.addEventListener('pointerdown', () => {
    pressed = Drag.pressed;
  });
  widget.own(() => {
    if (pressed === Drag.pressed) shieldSpot();
  });
}

function shieldSpot(): () => void {
  const { pressed } = Drag;
  const left = pressed ? pressed.at + DOUBLE_TAP - Date.now() : 0;
  return left > 0 ? cover(left, pressed) : () => {};
}

function cover(patience: number, spot?: Point): () => void {
  const element = make('div', 'shield');
  if (spot) {
    const [left, top] = [spot.x - SPOT / 2, spot.y - SPOT / 2];
    Object.assign(element.style, {
      inset: `${top}px auto auto ${left}px`,
      width: `${SPOT}px`,
      height: `${SPOT}px`,
    });
  }
  document.body.append(element);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = (): void => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
    remove(element);
  };
  // A slow phone takes its time to draw the new screen: nobody sees it before.
  const frame = requestAnimationFrame(() => {
    timer = setTimeout(end, patience);
  });
  return end;
}
