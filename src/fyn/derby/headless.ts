import { isRecord } from '../../vod/merge.ts';
import type { DerbyRound, Energy, Ranked } from '../api/derbyRecords.ts';
import { GSock, type SocketError } from '../api/gsock.ts';
import type { BarnStack, GamesId, ItemId, Milliseconds, Seconds, StoreOffer } from '../api/records.ts';
import type { CardItem } from './cards.ts';

/** A card, reduced to what a player without a screen needs. */
export class Card {
  private static readonly _list = new Map<ItemId, Card>();
  readonly id: ItemId;
  readonly energy: number;
  readonly name: string | undefined;
  /** True if the player chooses the target. */
  readonly offense: boolean;

  constructor({ itemId, energyRequired = 0, actionCategory, actionDetails }: CardItem) {
    this.id = itemId;
    this.energy = energyRequired;
    this.name = actionDetails?.name;
    this.offense = actionCategory === 'Offense' && actionDetails?.target?.type === 'choose';
  }

  static add(item: CardItem): Card {
    const card = new Card(item);
    Card._list.set(card.id, card);
    return card;
  }

  static get(id: ItemId): Card | null {
    return Card._list.get(id) ?? null;
  }
}

/** The player's state in a derby, as reported by the game service and its notices. */
interface Standing {
  state?: string;
  derbyId?: string;
  host?: string;
  port?: number;
  er?: Seconds;
  store?: StoreOffer[];
  inventory?: BarnStack[];
}

/** Some servers send the times of a round outside of `round`. */
type RoundData = Omit<DerbyRound, 'lb'> & { lb?: Ranked[]; start?: Seconds; duration?: Seconds };

/** The result of a card, or of a call without a response. */
interface Answer {
  energy?: Energy;
  error?: SocketError;
  status?: unknown;
  cardId?: ItemId;
  replaceCard?: [ItemId, ItemId];
}

const SLOTS = 4;
/** Minimum number of milliseconds between two cards. */
const SPAM = 500;
/** Seconds to wait for the response to a card. */
const ANSWER = 10;
const TIMEOUT = 504;
/** Milliseconds from the start of a round until energy recharges. */
const DELAY = 50;

/**
 * Plays a derby without a screen, for example in a tool that plays many of them. `npm run derby` builds it. Subclasses
 * override the hooks, of which `get` and `getItem` are required. The API key is sent over an unencrypted connection, as
 * the derby server expects, so such tools must run in a trusted network. It needs a real derby server: the local services
 * offer derbies only to the game, on the port of its page.
 */
export class Derby {
  readonly userId: GamesId;
  derbyId: string | undefined;
  host: string | undefined;
  port: number | undefined;
  /** Must be set before the derby connects. */
  apiKey: string | undefined;
  gsock: Pick<GSock, 'online' | 'func' | 'disconnect'> | undefined;
  /** The other players who are still in the game. */
  players: Ranked[] = [];
  cards: (Card | undefined)[] = new Array(SLOTS).fill(undefined);
  /** Cards whose results are pending, with their slots. */
  playing = new Map<ItemId, number>();
  energy = 0;
  /** Milliseconds to recharge a tenth of an energy unit: at the start of a round, and currently. */
  rate: Milliseconds = 0;
  er: Milliseconds = 0;
  /** Time when a card was last played. */
  ts = Date.now();
  private _recharge: ReturnType<typeof setTimeout> | undefined;
  private _double: ReturnType<typeof setTimeout> | undefined;

  constructor(userId: GamesId) {
    this.userId = userId;
  }

  // Hooks.
  get(_success: (standing: Standing) => void, _fail: (error: unknown) => void): void {}
  getItem(_id: ItemId, _success: (card: Card) => void, _fail: (error: unknown) => void): void {}
  inactive(_store: StoreOffer[], _inventory: BarnStack[]): void {}
  progress(_data: unknown): void {}
  notify(_notice: unknown): void {}
  authenticated(): void {}
  end(_socket: GSock): void {}
  err(_socket: GSock, _error: SocketError): void {}
  connectError(_socket: GSock, _error: Error): void {}
  onError(_error: unknown): void {}
  onSpam(): void {}
  onPending(_slot: number, _card: Card): void {}
  refreshCardFailed(_slot: number, _error: unknown): void {}

  start(): void {
    this.get(
      (standing) => {
        const { state, store, inventory = [] } = standing;
        if (store) this.inactive(store, inventory);
        else if (state === 'PENDING') this.pending(standing);
        else if (state === 'ACTIVE') this.active(standing);
        else console.warn('invalid state', state);
      },
      (error) => this.onError(error),
    );
  }

  pending({ derbyId }: Standing): void {
    this.derbyId = derbyId;
  }

  active({ derbyId, host, port, er = 0 }: Standing): void {
    Object.assign(this, { derbyId, host, port });
    this.rate = this.er = er * 100;
    this.connect();
  }

  connect(): void {
    this.gsock?.disconnect();
    this.gsock = new GSock({
      host: `ws://${this.host}:${this.port}`,
      auth: () => ({ clientType: 'client', apiKey: this.apiKey, derbyId: this.derbyId }),
      authenticated: () => this.authenticated(),
      end: (socket) => this.end(socket),
      msg: (socket, message) => this.msg(socket, message),
      error: (socket, error) => this.err(socket, error),
      connectError: (socket, error) => this.connectError(socket, error),
    });
  }

  msg(_socket: unknown, message: unknown): void {
    const { derbyRoundUpdate, derbyAction, derbyActionNotify, data } = isRecord(message) ? message : {};
    // The flag of a message determines the type of its data.
    if (derbyRoundUpdate) this.update(data as RoundData);
    else if (derbyAction) this.action(data);
    else if (derbyActionNotify) this.notify(data);
    else console.warn('unknown gsock msg', message);
  }

  /** Handles a notice of the game service. Returns whether it was about derbies. */
  system(notice: Standing & Record<string, unknown>): boolean {
    const { derbyStart, derbyProgress, derbyRoundUpdate, data } = notice;
    if (derbyStart) this.active({ ...notice, derbyId: isRecord(data) ? String(data.id) : undefined });
    else if (derbyProgress) this.progress(data);
    else if (derbyRoundUpdate) this.update(data as RoundData);
    else return false;
    return true;
  }

  update(data: RoundData): void {
    if (data.status !== 'ACTIVE') return this.eliminated();
    const { lb, energy, cards = [], round } = data;
    const { start = 0, duration = 0 } = round ?? data;
    this.reset();
    if (lb) this.players = lb.filter(({ userId, status }) => userId !== this.userId && status === 'ACTIVE');
    this.energy = energy?.level ?? 0;
    this.cards = new Array(SLOTS).fill(undefined);
    this.playing.clear();
    for (const [slot, id] of cards.entries()) this.getCard(slot, id);
    const wait = Math.max(start * 1000 - Date.now() + DELAY, 0);
    this.ready(wait);
    this.er = this.rate;
    this._double = setTimeout(() => this.doubleup(), wait + duration * 1000);
  }

  eliminated(): void {
    this.close();
  }

  /** Plays a card. Returns whether it was sent. */
  use(slot: number, target: { userId: GamesId } | undefined, card: Card): boolean {
    const { gsock } = this;
    if (!gsock?.online()) return false;
    if (Date.now() - this.ts < SPAM) {
      this.onSpam();
      return false;
    }
    this.ts = Date.now();
    if (this.playing.has(card.id)) {
      this.onPending(slot, card);
      return false;
    }
    if (card.energy > this.energy) throw new Error('Insufficient Energy');
    this.charge(-card.energy).playing.set(card.id, slot);
    const play = { clientType: 'client', derbyId: this.derbyId, cardId: card.id, eventType: 'action' };
    const body = target ? { ...play, targets: [target.userId] } : play;
    // The result of a call without a response does not contain the card.
    gsock.func(body, ANSWER, (answer) =>
      this.action(isRecord(answer) && !answer.data ? { cardId: card.id, ...answer } : answer),
    );
    return true;
  }

  action(result: unknown): void {
    const given = isRecord(result) ? (result.data ?? result) : {};
    const { energy, error, status, cardId = 0, replaceCard } = given as Answer;
    if (energy) this.onEnergy(energy.level);
    if (error || status === TIMEOUT) this.onActionError(cardId, error ?? given);
    else if (replaceCard) this.replaceCard(...replaceCard);
  }

  /** Returns the card to the hand. */
  onActionError(cardId: ItemId, _error?: unknown): void {
    const slot = this.playing.get(cardId);
    if (slot === undefined) return;
    this.refreshCard(slot, this.cards[slot]);
    this.playing.delete(cardId);
  }

  replaceCard(old: ItemId, next: ItemId): void {
    const slot = this.playing.get(old);
    if (slot === undefined) return;
    this.refreshCard(slot);
    this.getCard(slot, next);
    this.playing.delete(old);
  }

  getCard(slot: number, id: ItemId): void {
    this.getItem(
      id,
      (card) => this.refreshCard(slot, card),
      (error) => this.refreshCardFailed(slot, error),
    );
  }

  refreshCard(slot: number, card?: Card): void {
    this.cards[slot] = card;
  }

  charge(amount: number): this {
    this.energy += amount;
    return this;
  }

  onEnergy(level: number): void {
    this.energy = level;
  }

  /** Doubles the recharge rate in the "last light", after the planned duration of a round. */
  doubleup(): void {
    this.er /= 2;
  }

  ready(delay: Milliseconds): void {
    this._recharge = setTimeout(() => this.recharge(), delay + this.er);
  }

  recharge(): void {
    this.charge(0.1);
    if (this.gsock?.online()) this.ready(0);
  }

  reset(): this {
    clearTimeout(this._recharge);
    clearTimeout(this._double);
    this._recharge = this._double = undefined;
    return this;
  }

  close(): void {
    this.reset();
    this.gsock?.disconnect();
    this.gsock = undefined;
  }
}
