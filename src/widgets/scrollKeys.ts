import type { Axis } from './fling.ts';

const LINE = 40;

/** Returns how many pixels a key scrolls, as on any page. Ignores keys that a field or the browser needs. */
export function keyStep(event: KeyboardEvent, view: number): { x: number; y: number } | undefined {
  const { key, target, altKey, ctrlKey, metaKey } = event;
  if (altKey || ctrlKey || metaKey) return undefined;
  if (target instanceof Element && target.closest('input, select, textarea, [contenteditable]'))
    return undefined;
  switch (key) {
    case 'ArrowLeft':
      return { x: -LINE, y: 0 };
    case 'ArrowRight':
      return { x: LINE, y: 0 };
    case 'ArrowUp':
      return { x: 0, y: -LINE };
    case 'ArrowDown':
      return { x: 0, y: LINE };
    case 'PageUp':
      return { x: 0, y: LINE - view };
    case 'PageDown':
      return { x: 0, y: view - LINE };
    case 'Home':
      return { x: 0, y: -Infinity };
    case 'End':
      return { x: 0, y: Infinity };
    default:
      return undefined;
  }
}

/**
 * Returns the offset that centres a part of the content. Keeps the offset if the part is visible already or fills the
 * view.
 */
export function reveal({ offset, view }: Axis, start: number, size: number): number {
  const cutBefore = start + offset < 0;
  const cutAfter = start + offset + size > view;
  return cutBefore === cutAfter ? offset : Math.round(Math.max((view - size) / 2, 0) - start);
}
