import { dress, setBackground } from '../pictures.ts';

/** Draws the grass and, in large windows, the land around the field. */
export function layGround(element: HTMLElement): void {
  setBackground(element, 'tile');
  dress(element, 'outdoorsStart', 'outdoorsLane', 'outdoorsEnd', 'outdoorsBelow', 'onPond');
}
