/**
 * Inputs that show that the player is busy. `scroll` is not one of them, because lists also scroll by themselves. While
 * a finger scrolls, browsers send only touch events.
 */
const INPUTS = [
  'pointerdown',
  'pointermove',
  'pointerup',
  'touchmove',
  'touchend',
  'touchcancel',
  'keydown',
  'wheel',
];

/**
 * Milliseconds. If a press lasts longer without a movement, its release was probably lost, for example to a context
 * menu or a scrollbar.
 */
const MAX_REST = 5000;

let isPressed = false;
/** Read from `performance.now`, which does not change with the device's clock. */
let lastInput = Number.NEGATIVE_INFINITY;

function onInput(event: Event): void {
  const wasPressed = isPressed;
  if (event instanceof PointerEvent) isPressed = event.buttons > 0;
  else if ('touches' in event) isPressed = (event as TouchEvent).touches.length > 0;
  // Some players never rest the mouse, so its movements count only during a press.
  if (event.type !== 'pointermove' || isPressed || wasPressed) lastInput = performance.now();
}

for (const input of INPUTS)
  globalThis.window?.addEventListener(input, onInput, { capture: true, passive: true });

/** Returns the milliseconds since the player's last input. A press counts as input until it ends. */
export function getIdleTime(): number {
  const time = performance.now() - lastInput;
  return isPressed && time < MAX_REST ? 0 : time;
}
