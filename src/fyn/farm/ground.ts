import { dress, setBackground } from '../pictures.ts';

/** Lays the grass, and the land around the field for windows that have room for it. */
export function layGround(element: HTMLElement): void {
  setBackground(element, 'tile');
  dress(element, 'outdoorsStart', 'outdoorsLane', 'outdoorsEnd', 'outdoorsBelow', 'onPond');
}
