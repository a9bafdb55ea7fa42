/** Returns the fewest exchanges that turn one order into another, sorted by their first position. */
export function exchanges<T>(before: readonly T[], after: readonly T[]): [from: number, to: number][] {
  const order = [...before];
  const found: [number, number][] = [];
  for (const [i, wanted] of after.entries()) {
    const j = order.indexOf(wanted);
    if (j === i) continue;
    found.push([i, j]);
    order[j] = order[i] as T;
    order[i] = wanted;
  }
  return found;
}
