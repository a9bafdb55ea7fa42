import { make } from '../platform/dom.ts';
import { prefersReducedMotion } from './gcss.ts';

/** Visual feedback for presses by finger or mouse. It starts in the same frame as the press. */

const BUTTONS = 'button:enabled, [role="button"]';
/** Pixels by which a pressed control shrinks. Small ones shrink by at most the share `DEEPEST` of their size. */
const DEPTH = 9;
const DEEPEST = 0.12;
const SINKING = 50;
const RISING = 380;
const BURSTING = 200;
/** Pixels. On larger elements, the ring appears around the finger. */
const LARGE = 140;
const FINGER = 56;
/** Milliseconds. The ring appears after this delay, so that a short tap shows none. */
const RING_DELAY = 90;

const hasPointerCursor = (element: Element | undefined): boolean =>
  element !== undefined && getComputedStyle(element).cursor === 'pointer';

/** Returns the control that a press is meant for: a button, or another element with a pointer cursor. */
function controlOn(path: Element[]): Element | undefined {
  const control = path.find(
    (element, i) => element.matches(BUTTONS) || (hasPointerCursor(element) && !hasPointerCursor(path[i + 1])),
  );
  return control && covered(control);
}

/** If a button covers the whole card or row around it, returns that card or row. */
function covered(control: Element): Element {
  const isPlaced = getComputedStyle(control).position !== 'static';
  const isSpread = !isPlaced && getComputedStyle(control, '::after').position === 'absolute';
  return (isSpread && control instanceof HTMLElement && control.offsetParent) || control;
}

/** Marks the pressed element and makes its control shrink. Returns a function that ends this. */
export function markPressed(path: Element[]): () => void {
  const control = controlOn(path);
  const marked = control ?? path[0];
  const rise = control && shrinkControl(control);
  marked?.classList.add('gc_focus');
  return () => {
    marked?.classList.remove('gc_focus');
    rise?.();
  };
}

/** Makes a control shrink. The returned function lets it spring back, so that even a very short press is visible. */
function shrinkControl(control: Element): () => void {
  const by = Math.min(DEEPEST, DEPTH / control.getBoundingClientRect().width);
  const scale = String(1 - by);
  const duration = prefersReducedMotion() ? 0 : SINKING;
  // The effect is visible from the first frame.
  const keyframes = { scale: [String(1 - by / 2), scale], easing: 'ease-out' };
  const sinking = control.animate(keyframes, { duration, fill: 'forwards' });
  return () => {
    if (sinking.playState === 'idle') return;
    sinking.cancel();
    if (prefersReducedMotion()) return;
    const swing = [scale, String(1 + by / 2), String(1 - by / 6), '1'];
    control.animate({ scale: swing, easing: 'ease-in-out' }, RISING);
  };
}

/** A ring that fills until a press counts as a hold. */
export interface Ring {
  /** Ends the ring with an effect: the press has become a hold. */
  burst: () => void;
  remove: () => void;
}

/** Fills a ring in the given number of milliseconds: around an element or, if that is large, around the finger. */
export function ringAround(element: Element, finger: { x: number; y: number }, time: number): Ring {
  const box = element.getBoundingClientRect();
  const isLarge = Math.max(box.width, box.height) > LARGE;
  const { left, top, width, height } = isLarge ? new DOMRect(finger.x - scrollX, finger.y - scrollY) : box;
  const halves = [make('i'), make('i')];
  const ring = make('div', 'gc_ring', ...halves);
  Object.assign(ring.style, {
    left: `${left + width / 2}px`,
    top: `${top + height / 2}px`,
    width: `calc(${isLarge ? FINGER : Math.max(width, height)}px + 1rem)`,
  });
  document.body.append(ring);
  const filling = time - RING_DELAY;
  ring.animate({ opacity: [0, 0] }, RING_DELAY);
  if (!prefersReducedMotion())
    for (const [i, half] of halves.entries()) {
      const delay = RING_DELAY + (i * filling) / 2;
      half.animate(
        { rotate: ['0turn', '0.5turn'] },
        { delay, duration: filling / 2, fill: 'backwards', pseudoElement: '::before' },
      );
    }
  const remove = (): void => ring.remove();
  return {
    burst: () => {
      const { finished } = ring.animate(
        { scale: [1, prefersReducedMotion() ? 1 : 1.5], opacity: [1, 0], easing: 'ease-out' },
        BURSTING,
      );
      finished.then(remove, remove);
    },
    remove,
  };
}
