import { each } from '../../../core/flow.ts';
import { loadImage } from '../../../platform/images.ts';
import { gc_scroll } from '../../../widgets/scroll.ts';

/** Loads the pictures of a list before its scroller measures it. Pictures that fail to load are skipped. */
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
