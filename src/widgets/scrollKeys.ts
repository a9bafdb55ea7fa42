import type { Axis } from './fling.ts';

const LINE = 40;

/** How far a key moves the view, in pixels, as in any page. Keys that a field or the browser needs move nothing. */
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

/** The offset at which a piece of the content shows: in the middle, unless it is in view already, or fills it. */
export function reveal({ offset, view }: Axis, start: number, size: number): number {
  const cutBefore = start + offset < 0;
  const cutAfter = start + offset + size > view;
  return cutBefore === cutAfter ? offset : Math.round(Math.max((view - size) / 2, 0) - start);
}
