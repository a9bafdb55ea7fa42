import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { removeTransition, transition } from '../../../widgets/gcss.ts';
import { kp_swiper } from './swiper.ts';

/** How much of its row the button covers, and how many seconds it takes to open all the way. */
const SHARE = 0.3;
const PACE = 0.2;
/** A finger whose last step goes so many pixels means it. */
const FIRM = 3;

/** A button at the end of a row, which a swipe over the rest of the row uncovers. One is open in a list at most. */
export function hideButton(row: HTMLElement, content: HTMLElement, swiped: () => void): HTMLElement {
  const button = make('button', 'hidebutton', string('buttonHide'));
  const widest = (): number => Math.floor(SHARE * row.clientWidth);
  const slide = (one: HTMLElement, width: number): void => {
    const way = Math.abs(width - one.offsetWidth);
    if (way) transition(one, 'width', (PACE * way) / widest());
    one.style.width = `${width}px`;
  };
  /** How far a step of the finger opens the button. */
  const opening = (dx: number): number => (getComputedStyle(row).direction === 'rtl' ? dx : -dx);
  const swiper = kp_swiper.on(content);
  swiper.begun.hear(() => {
    removeTransition(button);
    for (const other of row.parentElement?.querySelectorAll<HTMLElement>('.hidebutton') ?? [])
      if (other !== button && other.offsetWidth) slide(other, 0);
  });
  swiper.moved.hear(({ dx }) => {
    button.style.width = `${Math.min(Math.max(button.offsetWidth + opening(dx), 0), widest())}px`;
    swiped();
  });
  swiper.released.hear(({ dx }) => {
    const step = opening(dx);
    const closes = step < -FIRM || (Math.abs(step) < FIRM && button.offsetWidth < widest() / 2);
    slide(button, closes ? 0 : widest());
  });
  return button;
}
