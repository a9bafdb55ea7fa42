/** The code that every key has while an input method reads it. */
const READ_BY_METHOD = 229;

/**
 * Whether Enter ends a line. In Japanese and its like, it also chooses the signs for what was typed. Most browsers then
 * say that the text is being composed; Safari has ended that already, and tells by the code alone.
 */
export const isEnter = ({ key, keyCode, isComposing }: KeyboardEvent): boolean =>
  key === 'Enter' && keyCode !== READ_BY_METHOD && !isComposing;
