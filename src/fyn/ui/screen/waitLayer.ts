import { string } from '../../../core/strings.ts';
import { make, remove } from '../../../platform/dom.ts';
import { createImage } from '../../../platform/images.ts';
import { gc_fullscreen } from '../../../widgets/layer.ts';
import { Wait } from '../../../widgets/wait.ts';

const SLIDE = 300;

let layer: HTMLElement | undefined;
let leaving: ReturnType<typeof setTimeout> | undefined;

/**
 * Replaces the framework's `Wait` by the busy sign of the running game. Screens call `busy`, which pairs start and
 * stop.
 */
export function installWait(): void {
  const shown = Wait.busy();
  Wait.stop();
  Object.assign(Wait, { start: startWait, stop: stopWait, dlg: waiting, busy: () => Boolean(waiting()) });
  if (shown) startWait();
}

/** Shows the sign. Taps pass through it, and its CSS hides it during short waits. */
function startWait(): HTMLElement {
  clearTimeout(leaving);
  leaving = undefined;
  if (!layer?.isConnected) {
    layer = make('div', '', createImage('turnipLoading'));
    layer.id = 'fynLoader';
    layer.role = 'status';
    layer.ariaLabel = string('labelLoading');
    gc_fullscreen.on(layer);
  }
  layer.classList.remove('leaving');
  return layer;
}

/** Slides the sign out. A new wait brings it back. */
function stopWait(): void {
  if (!layer || leaving) return;
  const gone = layer;
  gone.classList.add('leaving');
  leaving = setTimeout(() => {
    leaving = undefined;
    layer = undefined;
    remove(gone);
  }, SLIDE);
}

const waiting = (): HTMLElement | undefined => (layer?.isConnected && !leaving ? layer : undefined);
