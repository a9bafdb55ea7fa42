import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { removeTransition, transition } from '../../../widgets/gcss.ts';
import { kp_swiper } from './swiper.ts';

/** Part of the row that the button covers, and seconds that it takes to open completely. */
const MAX_SHARE = 0.3;
const OPENING_TIME = 0.2;
/** Pixels. If the last step of the finger is longer, its direction decides whether the button opens. */
const MIN_FLICK = 3;

/**
 * Creates a button for the end of a row, which a swipe over the row uncovers. Only one button in a list is open at a
 * time.
 */
export function hideButton(row: HTMLElement, content: HTMLElement, swiped: () => void): HTMLElement {
  const button = make('button', 'hidebutton', string('buttonHide'));
  const widest = (): number => Math.floor(MAX_SHARE * row.clientWidth);
  const slide = (one: HTMLElement, width: number): void => {
    const distance = Math.abs(width - one.offsetWidth);
    if (distance) transition(one, 'width', (OPENING_TIME * distance) / widest());
    one.style.width = `${width}px`;
  };
  /** Returns how far a step of the finger opens the button. */
  const opening = (dx: number): number => (getComputedStyle(row).direction === 'rtl' ? dx : -dx);
  const swiper = kp_swiper.on(content);
  swiper.begun.addListener(() => {
    removeTransition(button);
    for (const other of row.parentElement?.querySelectorAll<HTMLElement>('.hidebutton') ?? [])
      if (other !== button && other.offsetWidth) slide(other, 0);
  });
  swiper.moved.addListener(({ dx }) => {
    button.style.width = `${Math.min(Math.max(button.offsetWidth + opening(dx), 0), widest())}px`;
    swiped();
  });
  swiper.released.addListener(({ dx }) => {
    const step = opening(dx);
    const closes = step < -MIN_FLICK || (Math.abs(step) < MIN_FLICK && button.offsetWidth < widest() / 2);
    slide(button, closes ? 0 : widest());
  });
  return button;
}
