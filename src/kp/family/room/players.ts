import { setContent } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import type { GameRecord, Profile } from '../../../vod/records.ts';
import { profile, profiles } from '../../../vod/user/profile.ts';
import { innerSize } from '../../../widgets/gcss.ts';
import { gc_resize, type ResizeOptions } from '../../../widgets/resize.ts';
import { layOut } from './layout.ts';
import { kp_player } from './player.ts';
import { seats } from './room.html.ts';

export interface PlayersOptions extends ResizeOptions {
  /** The game whose players take the seats at the start. */
  game?: GameRecord;
  /** Number of seats that get a position. */
  max: number;
}

/** The seats in a game's room, in a row, a column or a square, sorted by score. */
export class kp_players<O extends PlayersOptions = PlayersOptions> extends gc_resize<O> {
  static override defaults: PlayersOptions = { ...gc_resize.defaults, max: 4 };
  /** A player was tapped. */
  readonly playerClick = new Signal<string>();
  /** A free seat was tapped. */
  readonly playerAdd = new Signal();
  private seats: kp_player[] = [];
  /** Seats by player id, in the order in which the players have come. */
  private readonly players = new Map<string, kp_player>();
  /** Players who get a seat as soon as their profile is loaded. */
  private coming = new Set<string>();

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('kp_players');
    if (!element.childElementCount) setContent(element, seats());
    this.seats = [...element.querySelectorAll<HTMLElement>('.kp_player')].map((seat) => kp_player.on(seat));
    for (const seat of this.seats) {
      seat.playerClick.addListener((userId) => this.playerClick.publish(userId));
      seat.playerAdd.addListener(() => this.playerAdd.publish());
    }
    this.listenSize(() => this.resize());
    this.setPlayers(options.game?.users ?? []);
  }

  /** Assigns the seats to these players, as far as there are enough. */
  setPlayers(userIds: string[]): void {
    for (const seat of this.seats) seat.free();
    this.players.clear();
    this.coming = new Set(userIds);
    profiles(
      userIds,
      this.whileAlive((people) => {
        for (const userId of userIds) this.arrive(userId, people[userId] ?? {});
        this.sort();
        // From now on, changes of position are animated.
        this.later(() => this.element.classList.add('settled'), 1);
      }),
    );
  }

  /** Assigns a seat to one more player, if one is free. Returns false if the player has a seat already. */
  join(userId: string): boolean {
    if (this.players.has(userId)) return false;
    this.coming.add(userId);
    profile(
      userId,
      this.whileAlive((person) => {
        this.arrive(userId, person);
        this.sort();
      }),
    );
    return true;
  }

  /** Returns false if the player has no seat. */
  leave(userId: string): boolean {
    this.coming.delete(userId);
    const seat = this.players.get(userId);
    seat?.free();
    this.players.delete(userId);
    this.sort();
    return seat !== undefined;
  }

  /** Returns the seat of a player. */
  $player(userId: string): HTMLElement | undefined {
    return this.players.get(userId)?.element;
  }

  /** Does not move the seats; `sort` does. */
  setScore(userId: string, score: number): void {
    this.players.get(userId)?.setScore(score);
  }

  addScore(userId: string, points: number): void {
    this.players.get(userId)?.addScore(points);
  }

  offline(userId: string): void {
    this.players.get(userId)?.offline();
  }

  online(userId: string): void {
    this.players.get(userId)?.online();
  }

  ready(userId: string): void {
    this.players.get(userId)?.ready();
  }

  /** Marks all players as not ready. */
  unready(): void {
    for (const seat of this.players.values()) seat.unready();
  }

  /** Sets all scores to 0. */
  reset(): void {
    for (const seat of this.players.values()) seat.setScore(0);
  }

  override resize(): void {
    this.sort();
  }

  /** Positions the seats: players by score, then the free ones. */
  sort(): void {
    const { element, options } = this;
    const [first] = this.seats;
    if (!first?.element.offsetWidth) return;
    const { offsetWidth: width, offsetHeight: height } = first.element;
    const places = layOut(innerSize(element), { width, height }, options.max);
    const taken = [...this.players.values()].sort((a, b) => b.getScore() - a.getScore());
    const free = this.seats.filter((seat) => !seat.userId);
    for (const [i, { element: seat }] of [...taken, ...free].entries()) {
      const place = places[i];
      if (place) Object.assign(seat.style, { insetInlineStart: `${place.x}px`, top: `${place.y}px` });
    }
  }

  private arrive(userId: string, person: Profile): void {
    const free = this.seats.find((seat) => !seat.userId);
    if (!this.coming.delete(userId) || !free) return;
    free.setPlayer(userId, person);
    this.players.set(userId, free);
  }
}
