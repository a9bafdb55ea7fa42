/** Types of the letters that the game itself sends to players. */
export const LETTER = {
  /** Contains the key of its text. */
  byKey: 103,
  outbid: 303,
  sold: 304,
  won: 305,
  /** An auction ended without a bid. */
  ended: 306,
  reward: 324,
  /** A refill was charged under the payment agreement. */
  charge: 325,
  loot: 326,
  /** A friend offers to trade plants. */
  planting: 327,
  subscription: 330,
};
