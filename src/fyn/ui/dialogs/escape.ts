/** What lies over the game, from the lowest to the uppermost. */
const layers: (() => void)[] = [];

/** Lets the Escape key close a layer while no other one lies over it. Gives the operation that ends this. */
export function onEscape(close: () => void): () => void {
  if (!layers.length) addEventListener('keydown', hear);
  layers.push(close);
  return () => {
    layers.splice(layers.indexOf(close), 1);
    if (!layers.length) removeEventListener('keydown', hear);
  };
}

function hear({ key }: KeyboardEvent): void {
  if (key === 'Escape') layers.at(-1)?.();
}
