import { each } from '../../core/flow.ts';
import { gc_scroll } from '../../widgets/scroll.ts';

/**
 * Loads the pictures of a list before its scroller, of whichever kind, measures it. One that cannot be had is left out.
 */
export function preload<T>(
  list: readonly T[],
  address: (item: T) => string,
  element: Element,
  callback: () => void = () => {},
): void {
  each(
    list,
    (item, next) => {
      const picture = new Image();
      picture.onload = () => next();
      picture.onerror = () => next();
      picture.src = address(item);
    },
    () => {
      gc_scroll.of(element)?.resize();
      callback();
    },
  );
}
