/**
 * Returns a random number generator that always gives the same numbers for a seed. To search for bugs with other
 * numbers, set the environment variable VITE_SEED.
 */
export function seededRandom(seed: number): (sides: number) => number {
  let state = seed;
  return (sides) => {
    state = (state * 48_271 + 11) % 2_147_483_647;
    return state % sides;
  };
}
