import { make, remove } from '../platform/dom.ts';
import { Fullscreen } from './fullscreen.ts';

/** In milliseconds: longer than the pause in a slow double tap, and shorter than anybody needs to read. */
const IMPATIENCE = 450;

/** Keeps the last taps on a screen off the one that has taken its place. Gives the operation that ends this early. */
export function shield(patience = IMPATIENCE): () => void {
  const cover = make('div', 'shield');
  cover.style.zIndex = String(Fullscreen.zIndex);
  document.body.append(cover);
  const end = (): void => {
    clearTimeout(timer);
    remove(cover);
  };
  const timer = setTimeout(end, patience);
  return end;
}
