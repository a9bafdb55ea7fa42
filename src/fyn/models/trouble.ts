import type { GameError } from '../api/records.ts';

/** What the player learns of data that cannot be had. The toolkit's notices take these places. */
export const trouble = {
  /** Offers to try again. */
  offerRetry: (_error: GameError, _again: () => void): void => {},
};
