import type { TubeMessage } from '../../../vod/records.ts';
import { Handler } from '../../../vod/tuber.ts';

/** Milliseconds. */
const ANSWER_TIMEOUT = 10_000;

/**
 * Waits for a message from each of several players, and reports those who have sent none in time. While it is in the
 * lobby's `watching` set, it gets every message.
 */
export class Ping extends Handler {
  private readonly watching: Set<Handler>;
  private readonly gameId: string;
  private readonly silent: Set<string>;
  private readonly timeout: ReturnType<typeof setTimeout>;

  constructor(
    watching: Set<Handler>,
    gameId: string,
    userIds: string[],
    onTimeout: (silentIds: string[]) => void,
  ) {
    super();
    this.watching = watching.add(this);
    this.gameId = gameId;
    this.silent = new Set(userIds);
    this.timeout = setTimeout(() => {
      this.end();
      onTimeout([...this.silent]);
    }, ANSWER_TIMEOUT);
  }

  override peek({ gameId, userId = '' }: TubeMessage): boolean {
    if (gameId === this.gameId) this.remove(userId);
    return false;
  }

  /** Stops waiting for a player. */
  remove(userId: string): void {
    if (this.silent.delete(userId) && !this.silent.size) this.end();
  }

  private end(): void {
    clearTimeout(this.timeout);
    this.watching.delete(this);
  }
}
