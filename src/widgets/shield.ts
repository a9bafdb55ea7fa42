import { make, remove } from '../platform/dom.ts';
import type { Widget } from '../platform/widget.ts';
import { Drag, type Point } from './drag.ts';

/** Milliseconds. Taps within this time after a change were meant for the previous content. */
const SHIELD_TIME = 250;
/** Milliseconds. The longest time between the two taps of a double tap. */
const DOUBLE_TAP = 700;

/** Pixels. The size of a fingertip. */
const SPOT = 48;

/**
 * Protects a new screen from taps that were meant for the previous one: for a moment from all taps, and a little longer
 * from a second tap on the same spot. Returns a function that ends this early.
 */
export function shield(duration = SHIELD_TIME): () => void {
  const ends = [cover(duration), shieldSpot()];
  return () => {
    for (const end of ends) end();
  };
}

/** Protects a single element from taps that were meant for its previous content, such as the last need of a plot. */
export const shieldPlace = (place: Element, duration = SHIELD_TIME): void =>
  void place.animate({ pointerEvents: ['none', 'none'] }, duration);

/**
 * When a tap has closed a widget, a second tap on the same spot does not reach what is below, even if the widget waited
 * for a response and closes just before that tap. Use this for every widget that covers something tappable.
 */
export function shieldBelow(widget: Widget): void {
  let pressed: typeof Drag.pressed;
  widget.element.addEventListener('pointerdown', () => {
    pressed = Drag.pressed;
  });
  widget.addCleanup(() => {
    if (pressed === Drag.pressed) shieldSpot(SHIELD_TIME);
  });
}

function shieldSpot(least = 0): () => void {
  const { pressed } = Drag;
  const left = pressed ? Math.max(pressed.at + DOUBLE_TAP - Date.now(), least) : 0;
  return left > 0 ? cover(left, pressed) : () => {};
}

function cover(duration: number, spot?: Point): () => void {
  const element = make('div', 'shield');
  if (spot) {
    const [left, top] = [spot.x - SPOT / 2, spot.y - SPOT / 2];
    Object.assign(element.style, {
      inset: `${top}px auto auto ${left}px`,
      width: `${SPOT}px`,
      height: `${SPOT}px`,
    });
  }
  // Otherwise, the tap would take the focus from a text field and close the phone's keyboard.
  element.onmousedown = (event) => event.preventDefault();
  document.body.append(element);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = (): void => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
    remove(element);
  };
  // Start with the first frame: a slow phone takes some time to render the new screen.
  const frame = requestAnimationFrame(() => {
    timer = setTimeout(end, duration);
  });
  return end;
}
