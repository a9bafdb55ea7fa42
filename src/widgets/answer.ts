import { make } from '../platform/dom.ts';
import { isCalm } from './gcss.ts';

/** How things answer to a finger or the mouse, on the frame of the touch. */

const BUTTONS = 'button:enabled, [role="button"]';
/** Everything sinks in as far, in pixels, but small things by no more than a share of their size. */
const DEPTH = 9;
const DEEPEST = 0.12;
const SINKING = 50;
const RISING = 380;
const BURSTING = 200;
/** In pixels. */
const LARGE = 140;
const FINGER = 56;
/** A tap is over before its ring begins. */
const RING_DELAY = 90;

const hasHand = (element: Element | undefined): boolean =>
  element !== undefined && getComputedStyle(element).cursor === 'pointer';

/** What a press is meant for: a button, or something else for which the mouse becomes a hand. */
function controlOn(path: Element[]): Element | undefined {
  const control = path.find(
    (element, i) => element.matches(BUTTONS) || (hasHand(element) && !hasHand(path[i + 1])),
  );
  return control && covered(control);
}

/** A button without a place of its own may lie over all of the card or row that it stands in. */
function covered(control: Element): Element {
  const isPlaced = getComputedStyle(control).position !== 'static';
  const isSpread = !isPlaced && getComputedStyle(control, '::after').position === 'absolute';
  return (isSpread && control instanceof HTMLElement && control.offsetParent) || control;
}

/** Marks what is pressed, and lets it sink in. The answer ends this. */
export function markPressed(path: Element[]): () => void {
  const control = controlOn(path);
  const marked = control ?? path[0];
  const rise = control && sink(control);
  marked?.classList.add('gc_focus');
  return () => {
    marked?.classList.remove('gc_focus');
    rise?.();
  };
}

/** The answer lets the control spring back, which shows also a press that no eye could follow. */
function sink(control: Element): () => void {
  const by = Math.min(DEEPEST, DEPTH / control.getBoundingClientRect().width);
  const scale = String(1 - by);
  const duration = isCalm() ? 0 : SINKING;
  // The first picture shows it already.
  const way = { scale: [String(1 - by / 2), scale], easing: 'ease-out' };
  const sinking = control.animate(way, { duration, fill: 'forwards' });
  return () => {
    if (sinking.playState === 'idle') return;
    sinking.cancel();
    if (isCalm()) return;
    const swing = [scale, String(1 + by / 2), String(1 - by / 6), '1'];
    control.animate({ scale: swing, easing: 'ease-in-out' }, RISING);
  };
}

/** A ring that fills while a hold is still to count. */
export interface Ring {
  /** The hold counts. */
  burst: () => void;
  remove: () => void;
}

/** Fills a ring around an element, or around the finger on a large one, in so many milliseconds. */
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
  if (!isCalm())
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
        { scale: [1, isCalm() ? 1 : 1.5], opacity: [1, 0], easing: 'ease-out' },
        BURSTING,
      );
      finished.then(remove, remove);
    },
    remove,
  };
}
