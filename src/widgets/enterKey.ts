/** The key code of every key that an input method processes. */
const READ_BY_METHOD = 229;

/**
 * Whether a key event is an Enter that ends the input. With an input method, as for Japanese, Enter also selects the
 * characters for the typed text. Most browsers then set `isComposing`. Safari has ended the composition already, and
 * only the key code shows it.
 */
export const isEnter = ({ key, keyCode, isComposing }: KeyboardEvent): boolean =>
  key === 'Enter' && keyCode !== READ_BY_METHOD && !isComposing;

/** Returns a `keydown` listener for a text field that reacts to Enter, once if the key is held down. */
export const onEnter =
  (action: () => void) =>
  (event: KeyboardEvent): void => {
    if (!isEnter(event)) return;
    event.preventDefault();
    if (!event.repeat) action();
  };
