import { each } from '../../../core/flow.ts';
import { loadImage } from '../../../platform/images.ts';
import { gc_scroll } from '../../../widgets/scroll.ts';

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
      const goOn = (): void => next();
      loadImage(address(item), goOn, goOn);
    },
    () => {
      gc_scroll.of(element)?.resize();
      callback();
    },
  );
}
