/** The same numbers for the same seed. Whoever hunts for faults throws others with the variable VITE_SEED. */
export function dice(seed: number): (sides: number) => number {
  let state = seed;
  return (sides) => {
    state = (state * 48_271 + 11) % 2_147_483_647;
    return state % sides;
  };
}
