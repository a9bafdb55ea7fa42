/** What lies over the game, from the lowest to the uppermost. */
const layers: (() => void)[] = [];

/**
 * Lets the Escape key close a layer while no other one lies over it. What the player cannot close says so, too, or the
 * key would close what lies beneath. Gives the operation that ends this.
 */
export function onEscape(close: () => void): () => void {
  if (!layers.length) addEventListener('keydown', hear);
  layers.push(close);
  return () => {
    layers.splice(layers.indexOf(close), 1);
    if (!layers.length) removeEventListener('keydown', hear);
  };
}

function hear({ key, repeat }: KeyboardEvent): void {
  if (key === 'Escape' && !repeat) layers.at(-1)?.();
}
