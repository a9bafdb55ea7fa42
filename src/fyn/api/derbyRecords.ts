import type { GamesId, ItemId, Seconds } from './records.ts';

/** Messages between the derby server and the players. */

export interface Fish {
  size: 'small' | 'medium' | 'big';
  /** Kilograms, like all weights here. */
  weight: number;
}

export interface Energy {
  level: number;
  time: Seconds;
}

export interface Ranked {
  userId: GamesId;
  /** -1 while it is hidden from this player. */
  score: number;
  status: 'ACTIVE' | 'ELIMINATED';
}

/** One player's view of a derby. It is sent at the start of each round, and at the end of the derby without `round`. */
export interface DerbyRound {
  id: string;
  status: 'ACTIVE' | 'ELIMINATED' | 'SPECTATE';
  round?: { number: number; start: Seconds; duration: Seconds };
  /** The leaderboard, best player first. */
  lb: Ranked[];
  cards?: ItemId[];
  energy?: Energy;
  score?: number;
  stats?: Record<GamesId, PlayerStats>;
}

export interface Haul {
  total: number;
  sizes: Record<Fish['size'], number>;
}

export type Statistic =
  | ({ category: 'Steals' } & Haul)
  | { category: 'TopCatch'; count: number; weight: number }
  | ({ category: 'StolenMostFromMe'; gamesId: GamesId } & Haul);

export interface PlayerStats {
  stats: Statistic[];
  medals: { category: 'TotalWeight' | 'Pirate' | 'TopCatch' }[];
}

/** Result of an action, as far as the recipient may know it. */
export interface Outcome {
  actionName: string;
  targetId?: GamesId;
  status: 'success' | 'blocked' | 'noFish';
  fishes?: Fish[];
  /** New total weight of the recipient, if it has changed. */
  totalWeight?: number;
  /** Number of blocks that the recipient has left. */
  numBlocks?: number;
  targetWeight?: number;
  lostWeight?: number;
  /** The player who is in the lead now. */
  head?: { userId: GamesId; weight?: number };
  /** How long the pointer is shown. */
  duration?: Seconds;
}

/** An action of another player. */
export interface DerbyNotice extends Outcome {
  gamesId: GamesId;
}

interface Played {
  energy?: Energy;
  cardId?: ItemId;
  /** The card that was played, and the one that takes its place. */
  replaceCard?: [ItemId, ItemId];
}

/** Result of a card that the player has played. */
export type DerbyResult = Played & (Outcome | { error: { stringKey: string; message: string } });

export type DerbyMessage =
  | { derbyRoundUpdate: 1; data: DerbyRound }
  | { derbyActionNotify: 1; data: DerbyNotice }
  | { derbyAction: 1; data: DerbyResult };

export interface DerbyError {
  name: string;
  status: number;
  stringKey: string;
  message: string;
}

export interface RunningDerby {
  id: string;
  level: number;
  host: string;
  port: number;
  views: number;
  users: GamesId[];
}

export interface DerbyLogEntry {
  ts: Seconds;
  /** The name of an action, or "roundUpdate". */
  type: string;
  userIds: GamesId[];
  details: {
    newRound?: boolean;
    prevRound?: number;
    gamesId?: GamesId;
    fishers?: Record<GamesId, { deltaWeight?: number; fishes?: Record<string, Fish[]> }>;
  };
}

/** A derby that is over. */
export interface ArchivedDerby {
  _id: string;
  state: string;
  createTime: Seconds;
  startTime?: Seconds;
  endTime: Seconds;
  lastUpdate: Seconds;
  users: Record<GamesId, { totalWeight: number; status: 'WINNER' | 'ELIMINATED' }>;
}
