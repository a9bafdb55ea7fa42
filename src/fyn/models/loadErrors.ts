import type { GameError } from '../api/records.ts';

/** Error messages for data that cannot be loaded. The user interface sets these functions at startup. */
export const loadErrors = {
  /** Shows an error message with a retry button. */
  offerRetry: (_error: GameError, _again: () => void): void => {},
};
