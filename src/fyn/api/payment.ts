import { now } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import { isUnanswered } from '../../core/http.ts';
import { orWhenBack } from '../../core/line.ts';
import type { TextKey } from '../../core/strings.ts';
import { askOutside } from '../../platform/outside/ask.ts';
import { settle } from '../../platform/promises.ts';
import { isRecord } from '../../vod/merge.ts';
import { moment } from '../../vod/shapes.ts';
import { type Transaction, transactions } from '../../vod/user/payments.ts';
import { User } from '../../vod/user/user.ts';
import { forThisPlayer } from '../../vod/users.ts';
import { type PaymentNote, paymentNotes, type Way } from './paymentNotes.ts';
import { ANSWER } from './purchases.ts';
import type { GameError, Milliseconds } from './records.ts';
import { alone, type Shared } from './shared.ts';
import { WAYS } from './waysToPay.ts';

/**
 * A payment with real money, from its order to its end. That lasts longer than a request: a phone company waits for a PIN,
 * others for the player at their page, the phone's own store for a finger. One payment of a player is under way at a time,
 * in all tabs and after a reload. Whoever charges begins with `pay`, and whatever becomes of a payment is told here. What
 * nobody has told, the service's own list of transactions knows, and is asked before anybody pays again.
 *
 * So payments are idempotent: a lock settles races between tabs (`alone`), and no retry leaves before that list has come.
 */

/** When this tab has last begun to pay. */
let latestHere = 0;

/** Whether it is over, without a payment or with one, or somebody is still at it. */
type Standing = 'over' | 'paid' | 'waiting' | 'unknown';

/** What the player reads who wants to pay, and cannot yet. */
const REASONS: Record<Exclude<Standing, 'over'>, TextKey> = {
  paid: 'msgBillingSuccess',
  waiting: 'paypalStatus202',
  unknown: 'msgMayHavePaid',
};

/** Whether a failure says how a payment stands, and not why there is none. */
export const tellsStanding = ({ stringKey = '' }: GameError): boolean =>
  Object.values<string>(REASONS).includes(stringKey);

/** In milliseconds: who charges slowly, or cannot say how it stands, holds nobody up for longer. */
const LONGEST = 15 * MINUTE;
/** In milliseconds: so long the list may take to come, and so far its times may be from ours. */
const LOOK = 10_000;
const LEEWAY = 1000;
/** In milliseconds: the phone's store, or a page to pay at, opens; "paid" arrives after the player is back from the store. */
const OPENING = 5000;
const RETURN = 3000;
/** In milliseconds: the tab that has ordered takes up the page to pay at, if it is still there. */
const TAKEN = 1500;
/** In milliseconds: nobody wants one more so soon after "paid". A second tab has asked for the same. */
const MOMENT = 500;
/** In milliseconds: so long after its answer was lost, the service may still take an order. */
const LATE = 10_000;

type Fail = (error: GameError) => void;

/** Sends an order, unless an earlier payment keeps the player from paying: `refuse` hears why. */
export function pay(way: Way, send: (payment: Payment) => void, refuse: Fail, guid?: string): void {
  const payment = new Payment({ way, since: now(), guid });
  const begun = (reason: TextKey | undefined): void =>
    reason ? refuse({ stringKey: reason }) : send(payment);
  settle(payment.begin(), forThisPlayer(begun), reportError);
}

/**
 * A page to pay at has come through the player's channel, which all of their tabs and devices hear. It opens once, and
 * where they have ordered: in the same tab or, if that is gone, before their eyes.
 */
export function takePage(open: (opened: () => void) => void): void {
  const notes = paymentNotes();
  const { asking } = notes;
  const take = (): PaymentNote | undefined => {
    const waiting = asking.read();
    if (waiting?.way !== 'pack' || waiting.came || now() - waiting.since > LONGEST) return undefined;
    asking.write({ ...waiting, came: now() });
    return waiting;
  };
  const taken = (waiting: PaymentNote | undefined): void => {
    if (waiting) open(() => new Payment(waiting, notes).end());
  };
  const go = (): void => settle(alone(take), taken, reportError);
  if (asking.read()?.since === latestHere) go();
  else setTimeout(() => document.hidden || go(), TAKEN);
}

/** One payment, as long as nobody knows how it has ended. */
export class Payment {
  private readonly note: PaymentNote;
  private readonly notes: ReturnType<typeof paymentNotes>;
  /** Where its note lies among them. */
  private readonly own: Shared<PaymentNote>;

  constructor(note: PaymentNote, notes = paymentNotes()) {
    this.note = note;
    this.notes = notes;
    this.own = WAYS[note.way].charges ? notes.charging : notes.asking;
  }

  /** Gives the reason where the player cannot pay now. */
  async begin(): Promise<TextKey | undefined> {
    const { note, notes, own } = this;
    const earlier = await alone(() => {
      const open = [notes.charging, notes.asking]
        .map((one) => one.read())
        .find((one) => one && this.waitsFor(one));
      if (!open) own.write(note);
      return open;
    });
    if (!earlier) {
      latestHere = note.since;
      return undefined;
    }
    const other = new Payment(earlier, notes);
    const standing = await other.standing(note);
    if (standing !== 'waiting') other.end();
    return standing === 'over' ? this.begin() : REASONS[standing];
  }

  private waitsFor({ way, since }: PaymentNote): boolean {
    const { note } = this;
    // A PIN belongs to the purchase that has asked for it.
    if (note.guid && way === note.way) return false;
    // Who is asked once more pays nothing by mistake, however silent a phone company is.
    const asks = WAYS[way].charges && !WAYS[note.way].charges;
    return !asks || note.since - since < MINUTE;
  }

  /** The service has taken the order, or has said why not in what looks like an answer. */
  answered<T>(answer: T, taken: (answer: T) => void, fail: Fail): void {
    if (isRefusal(answer)) {
      this.end();
      return fail({ message: answer.msg, ...answer });
    }
    if (!WAYS[this.note.way].goesOn) {
      // A page that is loaded anew meanwhile does not end it.
      this.mark('told');
      // Whoever has asked by then has their turn first, however busy the device is.
      setTimeout(() => void alone(() => this.end()), MOMENT);
    }
    taken(answer);
  }

  end(): void {
    if (this.isOpen) this.own.clear();
  }

  /** The order has failed. Where only its answer was lost, what the service lists takes the place of that. */
  failed(error: GameError, taken: (answer: object) => void, fail: Fail): void {
    const { way } = this.note;
    const { charges, goesOn, listed } = WAYS[way];
    const isSilent = isUnanswered(error);
    const lost = now();
    const refused = (reason = error): void => {
      this.end();
      fail(reason);
    };
    if (!isLost(error)) return refused();
    if (!listed) return refused(isSilent ? { ...error, stringKey: 'bodyMayHaveWorked' } : error);
    const found = (entry: Transaction | null | undefined): void => {
      // Only a phone bill is answered with its entry. An empty answer has the player's goods read anew.
      const answer = (way === 'bill' && entry) || {};
      if (entry?.response === PAID) {
        this.end();
        return taken(answer);
      }
      if (entry && isWaiting(entry)) return goesOn ? taken(answer) : fail({ stringKey: REASONS.waiting });
      if (entry) return refused({ status: entry.response });
      if (entry === undefined && this.own.read()?.told) return refused({ stringKey: REASONS.paid });
      // A service that is silent may not have come to it yet.
      const isOpen = charges && (isSilent || entry === undefined);
      if (!isOpen) return refused();
      this.mark('doubted', lost);
      fail({ ...error, unreachable: true, stringKey: REASONS.unknown });
    };
    settle(this.find(), forThisPlayer(found), reportError);
  }

  /** The player is back from the phone's own store. */
  back(): void {
    this.mark('back');
  }

  private mark(moment: 'back' | 'told' | 'doubted', time = now()): void {
    if (this.isOpen) this.own.write({ ...this.note, [moment]: time });
  }

  private get isOpen(): boolean {
    return this.own.read()?.since === this.note.since;
  }

  /** How it stands for who wants to pay once more. */
  private async standing(next: PaymentNote): Promise<Standing> {
    const { way, since, came, back, doubted } = this.note;
    const within = (span: Milliseconds, then: Standing): Standing =>
      now() - since < span ? 'waiting' : then;
    if (came) return now() - came < OPENING ? 'waiting' : 'over';
    if (way === 'store') {
      if (!back && now() - since < OPENING) return 'waiting';
      // Whoever can tap is back, and has paid or thought better of it.
      await pause(RETURN);
      return this.isOpen ? 'over' : 'paid';
    }
    const { charges } = WAYS[way];
    if (doubted) await pause(doubted + LATE - now());
    const entry = await this.find();
    const { told } = this.own.read() ?? {};
    // Where the list does not come, what the player has heard counts.
    if (entry === undefined ? told : entry?.response === PAID)
      return told && told + MOMENT < next.since ? 'over' : 'paid';
    // What waits for the player takes nothing without them.
    if (entry && (!isWaiting(entry) || (charges && entry.action))) return 'over';
    if (doubted && entry === null) return 'over';
    // What nobody has heard of may still come, and take its money. Other ways to pay wait no longer than a minute for it.
    if (charges) return within(entry && next.way === way ? LONGEST : MINUTE, 'unknown');
    return within(entry ? MINUTE : ANSWER, 'over');
  }

  /** What the service lists of it: null where there is nothing, and undefined where nobody can say. */
  private async find(): Promise<Transaction | null | undefined> {
    const { way, since, guid } = this.note;
    const { listed } = WAYS[way];
    if (!listed) return null;
    const isIt = (entry: Transaction): boolean => {
      if (guid) return entry.guid === guid;
      const created = moment(entry.created)?.getTime() ?? since;
      return String(entry.itemRef).startsWith(listed) && created >= since - LEEWAY;
    };
    const list = await readTransactions();
    return list && (list.find(isIt) ?? null);
  }
}

const pause = (span: Milliseconds): Promise<unknown> => new Promise((over) => setTimeout(over, span));

const PAID = 200;
const isWaiting = ({ response }: Transaction): boolean => [202, 406].includes(response);

const isRefusal = (answer: unknown): answer is GameError =>
  isRecord(answer) && Boolean(answer.msg) && !answer.redirect;

/** Whether the service may have charged all the same. */
const isLost = ({ unsent, unreachable, status = 0 }: GameError): boolean =>
  !unsent && (Boolean(unreachable) || status === 202 || status >= 500);

/** The latest first; nothing where they do not come in time. */
const readTransactions = (): Promise<Transaction[] | undefined> =>
  new Promise((done) =>
    askOutside(
      (heard) => {
        const look = (): void => transactions(User.instance, { active: 1 }, heard(done), orWhenBack(look));
        look();
      },
      () => done(undefined),
      LOOK,
    ),
  );
