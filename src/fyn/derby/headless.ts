import { isRecord } from '../../vod/merge.ts';
import type { DerbyRound, Energy, Ranked } from '../api/derbyRecords.ts';
import { GSock, type SocketError } from '../api/gsock.ts';
import type { BarnStack, GamesId, ItemId, Milliseconds, Seconds, StoreOffer } from '../api/records.ts';
import type { CardItem } from './cards.ts';

/** A card as a player without a screen needs it. */
export class Card {
  private static readonly _list = new Map<ItemId, Card>();
  readonly id: ItemId;
  readonly energy: number;
  readonly name: string | undefined;
  /** The player says whom it hits. */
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

/** Where a player stands, as the service and its notices tell it. */
interface Standing {
  state?: string;
  derbyId?: string;
  host?: string;
  port?: number;
  er?: Seconds;
  store?: StoreOffer[];
  inventory?: BarnStack[];
}

/** Some servers tell the times of a round beside it. */
type RoundData = Omit<DerbyRound, 'lb'> & { lb?: Ranked[]; start?: Seconds; duration?: Seconds };

/** What comes of a card, or of a call that nobody has answered. */
interface Answer {
  energy?: Energy;
  error?: SocketError;
  status?: unknown;
  cardId?: ItemId;
  replaceCard?: [ItemId, ItemId];
}

const SLOTS = 4;
const SPAM = 500;
const ANSWER = 10;
const TIMEOUT = 504;
/** After the start, in milliseconds. */
const DELAY = 50;

/**
 * Plays a derby without a screen, such as in a tool that plays many, which gets it from `npm run derby`. A subclass fills
 * the hooks, of which `get` and `getItem` are needed. The key goes to the server over a plain connection, as that server
 * expects: keep such tools within a network that is trusted.
 */
export class Derby {
  readonly userId: GamesId;
  derbyId: string | undefined;
  host: string | undefined;
  port: number | undefined;
  /** Set by the owner before the derby connects. */
  apiKey: string | undefined;
  gsock: Pick<GSock, 'online' | 'func' | 'disconnect'> | undefined;
  /** The others who are still in play. */
  players: Ranked[] = [];
  cards: (Card | undefined)[] = new Array(SLOTS).fill(undefined);
  /** Cards whose results are on the way, with their slots. */
  playing = new Map<ItemId, number>();
  energy = 0;
  /** How long a tenth of a unit takes: at the start of a round, and now. */
  rate: Milliseconds = 0;
  er: Milliseconds = 0;
  /** When a card was last played. */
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
    // The server's messages have the form that their marks promise.
    if (derbyRoundUpdate) this.update(data as RoundData);
    else if (derbyAction) this.action(data);
    else if (derbyActionNotify) this.notify(data);
    else console.warn('unknown gsock msg', message);
  }

  /** Takes up a notice of the game's service. Tells whether it was about derbies. */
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

  /** Plays a card. Tells whether it was sent. */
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
    // A call that nobody has answered does not say which card it was about.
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

  /** The card is in the hand again. */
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

  /** The last light of a round. */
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
