/** Inputs that show that the player is busy. Without `pointermove`: some players never rest the mouse. */
const INPUTS = ['pointerdown', 'pointerup', 'pointercancel', 'keydown', 'scroll'];

let isPressed = false;
let lastInput = 0;

function onInput({ type }: Event): void {
  if (type.startsWith('pointer')) isPressed = type === 'pointerdown';
  lastInput = Date.now();
}

for (const input of INPUTS)
  globalThis.window?.addEventListener(input, onInput, { capture: true, passive: true });

/**
 * Returns the milliseconds since the player's last input. A press counts as input until it ends. If the device's clock
 * has been set back, the input seems to be in the future, but it is over.
 */
export const getIdleTime = (): number => (isPressed ? 0 : Math.abs(Date.now() - lastInput));
