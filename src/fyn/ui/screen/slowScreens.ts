import { settle } from '../../../platform/promises.ts';
import { hasDialog } from '../../../widgets/layerStack.ts';

/** Milliseconds. A screen that takes longer opens behind a page transition. */
const SLOW = 2000;

/** The code of the page transition. Only slow screens load it. */
let transition: typeof import('./pageTransition.ts') | undefined;

export const endPageTransition = (): void => transition?.endPageTransition();

/** Covers a screen with a page transition if it is still loading after a while. */
export function coverIfSlow(screen: HTMLElement): void {
  const cover = (loaded: typeof transition): void => {
    transition = loaded;
    if (canCover(screen)) loaded?.startPageTransition();
  };
  setTimeout(() => {
    // Without a connection, the loading panel is enough.
    if (canCover(screen)) settle(import('./pageTransition.ts'), cover, () => {});
  }, SLOW);
}

/** A transition must not close a dialog or a menu, nor hide a button to try again, or the entry beside a list. */
function canCover(screen: HTMLElement): boolean {
  const panel = screen.querySelector(':scope > #wait');
  const isStarting = document.getElementById('loading');
  const isAlone = screen.isConnected && !screen.nextElementSibling;
  return isAlone && Boolean(panel) && !panel?.querySelector('button') && !hasDialog() && !isStarting;
}
