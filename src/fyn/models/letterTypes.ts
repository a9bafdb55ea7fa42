/** What the game itself writes to players, by the type that such a letter has. */
export const LETTER = {
  /** It names its text by a key. */
  byKey: 103,
  outbid: 303,
  sold: 304,
  won: 305,
  /** An auction without a bid. */
  ended: 306,
  reward: 324,
  /** The agreement to refill has been used. */
  charge: 325,
  loot: 326,
  /** A friend offers to trade plants. */
  planting: 327,
  subscription: 330,
};
