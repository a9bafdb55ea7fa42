import { setBackground, setPictureVariables } from '../pictures.ts';

/** Draws the grass and, in large windows, the land around the field. */
export function layGround(element: HTMLElement): void {
  setBackground(element, 'tile');
  setPictureVariables(element, 'outdoorsStart', 'outdoorsLane', 'outdoorsEnd', 'outdoorsBelow', 'onPond');
}
