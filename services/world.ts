import type { TubeMessage } from '../src/vod/records.ts';
import { Forums } from './forums.ts';
import type { Game } from './lobby.ts';
import type { Player } from './player.ts';
import type { Raw } from './router.ts';
import { seed } from './seeds.ts';
import type { Credential } from './session.ts';
import { DAY, remember, writeTime } from './values.ts';

const MOST_NOTES = 200;

/** A request for friendship that waits for an answer. */
export interface FriendRequest {
  rid: string;
  from: string;
  to: string;
  until: number;
}

/** What a code from a letter allows whoever has it, once: to sign in, to prove an address, to enter the portal. */
export interface Ticket {
  purpose: 'sign-in' | 'confirm' | 'portal';
  player: Player;
  until: number;
  /** What is to be proved. */
  email?: string;
  phonenumber?: string;
}

/** Leads into a game. One that was sent to an address also signs its owner in. */
export interface Invitation {
  game: string;
  data: unknown;
  to?: Credential;
}

/** A failure that a test has ordered for the next requests. */
export interface Failure {
  path: string;
  status: number;
  body: unknown;
  times: number;
  delay: number;
}

/** All that the services know. Tests have worlds of their own. */
export class World {
  /** How far the clock of this world runs ahead. */
  ahead = 0;
  readonly players = new Map<string, Player>();
  requests: FriendRequest[] = [];
  readonly tickets = new Map<string, Ticket>();
  readonly icodes = new Map<string, Invitation>();
  /** Who has sent a link to the game, by the token in it. */
  readonly tokens = new Map<string, { from: string; until: number }>();
  readonly links = new Map<string, string>();
  readonly games = new Map<string, Game>();
  /** Who waits for somebody to play with, by game. */
  readonly lounge = new Map<string, Player>();
  readonly photos = new Map<string, Raw>();
  readonly forums = new Forums();
  readonly failures: Failure[] = [];
  /** Letters that would have left, faults that clients have reported, and complaints about players. */
  readonly notes = { mails: [] as unknown[], bugs: [] as unknown[], reports: [] as unknown[] };

  constructor() {
    seed(this);
  }

  now(): number {
    return Date.now() + this.ahead;
  }

  /** The time now, as the services write it. */
  date(): string {
    return writeTime(this.now());
  }

  add(player: Player): Player {
    this.players.set(player.userId, player);
    return player;
  }

  find(test: (player: Player) => boolean): Player | undefined {
    for (const player of this.players.values()) if (test(player)) return player;
    return undefined;
  }

  byKey(apiKey: string | undefined): Player | undefined {
    return apiKey ? this.find((player) => player.apiKey === apiKey) : undefined;
  }

  /** Sends a message to a player's client. */
  send(player: Player, content: Partial<TubeMessage>): TubeMessage {
    return player.channel.send(this.now(), content);
  }

  note(kind: keyof World['notes'], entry: unknown): void {
    const notes = this.notes[kind];
    notes.push(entry);
    if (notes.length > MOST_NOTES) notes.shift();
  }

  issue(ticket: Omit<Ticket, 'until'>, code?: string): string {
    return remember(this.tickets, { ...ticket, until: this.now() + DAY }, code);
  }

  redeem(purpose: Ticket['purpose'], code: string): Ticket | undefined {
    const ticket = this.tickets.get(code);
    if (ticket?.purpose !== purpose || ticket.until < this.now()) return undefined;
    this.tickets.delete(code);
    return ticket;
  }
}
