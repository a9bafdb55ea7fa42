import { make, remove } from '../../platform/dom.ts';
import { copyOf } from '../../platform/images.ts';
import { gc_fullscreen } from '../../widgets/layer.ts';

const SLIDE = 300;

let layer: HTMLElement | undefined;
let leaving: ReturnType<typeof setTimeout> | undefined;

/**
 * The busy sign of the running game. Taps go through it. Screens do not call it: `busy` pairs its beginning with its
 * end.
 */
export function startWait(): HTMLElement {
  clearTimeout(leaving);
  leaving = undefined;
  if (!layer?.isConnected) {
    layer = make('div', '', copyOf('turnipLoading'));
    layer.id = 'fynLoader';
    layer.role = 'status';
    gc_fullscreen.on(layer);
  }
  layer.classList.remove('leaving');
  return layer;
}

/** The sign slides out. A new wait brings it back. */
export function stopWait(): void {
  if (!layer || leaving) return;
  const gone = layer;
  gone.classList.add('leaving');
  leaving = setTimeout(() => {
    leaving = undefined;
    layer = undefined;
    remove(gone);
  }, SLIDE);
}

export const waiting = (): HTMLElement | undefined => (leaving ? undefined : layer);
