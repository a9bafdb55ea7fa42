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
  /** Whose players take the seats at the start. */
  game?: GameRecord;
  /** How many seats have a place. */
  max: number;
}

/** The players of a game's room, the one with the highest score first, in a row, a column or a square. */
export class kp_players<O extends PlayersOptions = PlayersOptions> extends gc_resize<O> {
  static override defaults: PlayersOptions = { ...gc_resize.defaults, max: 4 };
  /** A player was tapped. */
  readonly playerClick = new Signal<string>();
  /** A free seat was tapped. */
  readonly playerAdd = new Signal();
  private seats: kp_player[] = [];
  /** Who sits where, in the order in which they have come. */
  private readonly players = new Map<string, kp_player>();
  /** Who gets a seat as soon as it is known who they are. */
  private coming = new Set<string>();

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('kp_players');
    if (!element.childElementCount) setContent(element, seats());
    this.seats = [...element.querySelectorAll<HTMLElement>('.kp_player')].map((seat) => kp_player.on(seat));
    for (const seat of this.seats) {
      seat.playerClick.hear((userId) => this.playerClick.tell(userId));
      seat.playerAdd.hear(() => this.playerAdd.tell());
    }
    this.listenSize(() => this.resize());
    this.setPlayers(options.game?.users ?? []);
  }

  /** Gives these players the seats, as far as there are any. */
  setPlayers(userIds: string[]): void {
    for (const seat of this.seats) seat.free();
    this.players.clear();
    this.coming = new Set(userIds);
    profiles(
      userIds,
      this.whileHere((people) => {
        for (const userId of userIds) this.arrive(userId, people[userId] ?? {});
        this.sort();
        // From now on, the eye can follow who moves.
        this.later(() => this.element.classList.add('settled'), 1);
      }),
    );
  }

  /** Seats one more player, as long as there is room. False when they sit here already. */
  join(userId: string): boolean {
    if (this.players.has(userId)) return false;
    this.coming.add(userId);
    profile(
      userId,
      this.whileHere((person) => {
        this.arrive(userId, person);
        this.sort();
      }),
    );
    return true;
  }

  /** False when the player does not sit here. */
  leave(userId: string): boolean {
    this.coming.delete(userId);
    const seat = this.players.get(userId);
    seat?.free();
    this.players.delete(userId);
    this.sort();
    return seat !== undefined;
  }

  /** The seat of a player. */
  $player(userId: string): HTMLElement | undefined {
    return this.players.get(userId)?.element;
  }

  /** Seats stay where they are until they are sorted. */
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

  /** Nobody is ready any more. */
  unready(): void {
    for (const seat of this.players.values()) seat.unready();
  }

  /** All begin at 0 again. */
  reset(): void {
    for (const seat of this.players.values()) seat.setScore(0);
  }

  override resize(): void {
    this.sort();
  }

  /** Puts the seats in their places: players by their score, then those that are free. */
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
