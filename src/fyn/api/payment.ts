import { now } from '../../core/clock.ts';
import { retryOnFailure } from '../../core/connection.ts';
import { MINUTE } from '../../core/dates.ts';
import { isResponseLost, mayHaveWorked } from '../../core/http.ts';
import type { TextKey } from '../../core/strings.ts';
import { callExternal } from '../../platform/outside/callExternal.ts';
import { settle } from '../../platform/promises.ts';
import { isRecord } from '../../vod/merge.ts';
import { moment } from '../../vod/shapes.ts';
import { type Transaction, transactions } from '../../vod/user/payments.ts';
import { User } from '../../vod/user/user.ts';
import { forThisPlayer } from '../../vod/users.ts';
import { PAYMENT_METHODS } from './paymentMethods.ts';
import {
  type PaymentMethod,
  type PendingPayment,
  pendingPayments,
  runWhenVisible,
} from './pendingPayments.ts';
import { RESPONSE_TIMEOUT } from './pendingPurchases.ts';
import type { GameError, Milliseconds } from './records.ts';
import { type SharedRecord, withTabLock } from './sharedRecord.ts';

/**
 * Payments with real money, from the order to the outcome. That takes longer than one request: a phone company waits
 * for a PIN, other providers for the player on their page, the phone's own store for a fingerprint. A player can have
 * only one pending payment, across all tabs and page reloads. Every payment starts with `startPayment`, and its outcome
 * is reported here.
 *
 * This makes payments idempotent: a lock resolves race conditions between tabs, and after an unknown outcome, the next
 * payment starts only when the service's transaction list has been checked.
 */

/** Timestamp of the latest payment that this tab has started. */
let latestOrderTime = 0;
/** Timestamps of the payments that have ended in this tab. */
const endedPayments = new Set<Milliseconds>();

/** State of an earlier payment. Only `over` allows the next one. */
type PaymentState = 'over' | 'paid' | 'waiting' | 'unknown';

/** Texts that tell the player why they cannot pay now. */
const REASONS: Record<Exclude<PaymentState, 'over'>, TextKey> = {
  paid: 'msgPreviousPaid',
  waiting: 'paypalStatus202',
  unknown: 'msgMayHavePaid',
};

/** Text for an order that seems to have failed, although a "paid" message has arrived. */
const SUCCESS = 'msgBillingSuccess';

/** Returns whether an error describes the state of a payment, and not the reason why it was refused. */
export const isPaymentState = ({ stringKey = '' }: GameError): boolean =>
  [SUCCESS, ...Object.values<string>(REASONS)].includes(stringKey);

/** Milliseconds. A payment that is slow, or has an unknown outcome, blocks the next one for at most this time. */
const MAX_BLOCKING_TIME = 15 * MINUTE;
/** Milliseconds. Timeout of the request for the transaction list. */
const LIST_TIMEOUT = 10_000;
/** Milliseconds. Tolerance for the timestamps in that list. */
const TIMESTAMP_TOLERANCE = 1000;
/** Milliseconds. The phone's store or a payment page opens within this time. */
const PAGE_OPENING_TIME = 5000;
/** Milliseconds. The "paid" message arrives within this time after the player is back from the phone's store. */
const PAID_MESSAGE_DELAY = 3000;
/** Milliseconds. The tab that sent the order opens the payment page within this time, if it still exists. */
const OTHER_TAB_DELAY = 1500;
/** Milliseconds. A second payment this soon after "paid" is unintended: another tab has requested the same. */
const DUPLICATE_WINDOW = 500;
/**
 * Milliseconds. After a lost response, the service may still charge the player within this time. The next payment waits
 * for it, and then checks the transaction list.
 */
const LATE_CHARGE_TIME = 18_000;

type Fail = (error: GameError) => void;

/** Sends an order, unless an earlier payment blocks it: then `refuse` gets the reason. */
export function startPayment(
  method: PaymentMethod,
  send: (payment: Payment) => void,
  refuse: Fail,
  guid?: string,
): void {
  const payment = new Payment({ method, since: now(), guid });
  const onReady = (reason: TextKey | undefined): void =>
    reason ? refuse({ stringKey: reason }) : send(payment);
  settle(payment.begin(), forThisPlayer(onReady), reportError);
}

/**
 * Opens a payment page that has arrived through the player's push channel, which all their tabs and devices receive. It
 * opens only once, where the player placed the order: in the same tab or, if that is closed, in the visible one.
 */
export function openPaymentPage(open: (opened: () => void) => void): void {
  const records = pendingPayments();
  const { asking } = records;
  const take = (): PendingPayment | undefined => {
    const waiting = asking.read();
    if (waiting?.method !== 'pack' || waiting.pageOpenedAt || now() - waiting.since > MAX_BLOCKING_TIME)
      return undefined;
    asking.write({ ...waiting, pageOpenedAt: now() });
    return waiting;
  };
  const onTaken = (waiting: PendingPayment | undefined): void => {
    if (waiting) open(() => new Payment(waiting, records).end());
  };
  const openOnce = (): void => settle(withTabLock(take), onTaken, reportError);
  if (asking.read()?.since === latestOrderTime) openOnce();
  else setTimeout(() => document.hidden || openOnce(), OTHER_TAB_DELAY);
}

/** A payment whose outcome is not final yet. */
export class Payment {
  private readonly details: PendingPayment;
  private readonly records: ReturnType<typeof pendingPayments>;
  /** Where this payment is stored. */
  private readonly ownRecord: SharedRecord<PendingPayment>;
  /** The earlier PIN for the same purchase, which the phone company may still be processing. */
  private earlierPin: PendingPayment | undefined;

  constructor(details: PendingPayment, records = pendingPayments()) {
    this.details = details;
    this.records = records;
    this.ownRecord = PAYMENT_METHODS[details.method].chargesAtOnce ? records.charging : records.asking;
  }

  /** Stores the payment as pending, or returns the reason why the player cannot pay now. */
  async begin(): Promise<TextKey | undefined> {
    const { details, records, ownRecord } = this;
    const earlier = this.findBlocking();
    if (earlier?.responseLostAt)
      await pause(Math.min(earlier.responseLostAt + LATE_CHARGE_TIME - now(), LATE_CHARGE_TIME));
    const state = await withTabLock(async (): Promise<PaymentState | 'changed'> => {
      // Another tab may have ended the earlier payment in the meantime, and may have charged the player for a new one.
      const blocking =
        this.findBlocking() ?? (earlier && PAYMENT_METHODS[earlier.method].chargesAtOnce && earlier);
      if (blocking?.responseLostAt !== earlier?.responseLostAt) return 'changed';
      if (blocking) {
        const other = new Payment(blocking, records);
        const found = await other.getState(details);
        if (found !== 'waiting') other.end();
        if (found !== 'over') return found;
        if (this.findBlocking()) return 'changed';
      }
      const stored = ownRecord.read();
      if (details.guid && stored?.guid === details.guid) this.earlierPin = stored;
      ownRecord.write(details);
      latestOrderTime = details.since;
      return 'over';
    });
    if (state === 'changed') return this.begin();
    return state === 'over' ? undefined : REASONS[state];
  }

  /** Returns an earlier payment that this one has to wait for, if any. */
  private findBlocking(): PendingPayment | undefined {
    const { charging, asking } = this.records;
    return [charging.read(), asking.read()].find((one) => one && this.isBlockedBy(one));
  }

  private isBlockedBy({ method, since, guid }: PendingPayment): boolean {
    const { details } = this;
    // A PIN confirms its own payment, so it waits only while the PIN of another one is being processed.
    if (details.guid && method === details.method && (!guid || guid === details.guid)) return false;
    // A payment method that asks for confirmation cannot charge the player by mistake. So it waits at most a minute for
    // an earlier payment that charges at once.
    const isBrief = PAYMENT_METHODS[method].chargesAtOnce && !PAYMENT_METHODS[details.method].chargesAtOnce;
    return !isBrief || details.since - since < MINUTE;
  }

  /** Handles the response to the order. A successful response can contain a refusal. */
  onResponse<T>(response: T, success: (response: T) => void, fail: Fail): void {
    if (isRefusal(response)) {
      this.end();
      return fail({ message: response.msg, ...response });
    }
    if (!PAYMENT_METHODS[this.details.method].staysPending) this.onAccepted();
    success(response);
  }

  private onAccepted(): void {
    // In a hidden tab, the player does not see that they have paid, and may pay again in another one.
    if (PAYMENT_METHODS[this.details.method].chargesAtOnce) runWhenVisible(() => this.onConfirmed());
    else this.onConfirmed();
  }

  private onConfirmed(): void {
    // If the page is reloaded before the timer below fires, this mark still allows the next payment. A push message may
    // have told the player earlier.
    if (!this.ownRecord.read()?.confirmedAt) this.mark('confirmedAt');
    // Waits for the lock: other tabs that are already waiting for it check this payment first, even on a busy device.
    setTimeout(() => void withTabLock(() => this.end()), DUPLICATE_WINDOW);
  }

  end(): void {
    const { details, ownRecord, earlierPin } = this;
    endedPayments.add(details.since);
    if (!this.isOpen) return;
    if (earlierPin && !endedPayments.has(earlierPin.since)) ownRecord.write(earlierPin);
    else ownRecord.clear();
  }

  /** Handles a failed order. If only the response was lost, the transaction list replaces it. */
  onFailure(error: GameError, success: (response: object) => void, fail: Fail): void {
    const { method } = this.details;
    const { chargesAtOnce, staysPending, listPrefix } = PAYMENT_METHODS[method];
    const hasNoResponse = isResponseLost(error);
    const lostAt = now();
    const refused = (reason = error): void => {
      this.end();
      fail(reason);
    };
    if (!mayHaveWorked(error)) return refused();
    if (!listPrefix) return refused(hasNoResponse ? { ...error, stringKey: 'bodyMayHaveWorked' } : error);
    const onListed = (entry: Transaction | null | undefined): void => {
      // Only a phone bill returns its transaction. After an empty response, callers reload the player's goods.
      const response = (method === 'bill' && entry) || {};
      if (entry?.response === PAID) {
        if (staysPending) this.end();
        else this.onAccepted();
        return success(response);
      }
      if (entry && isWaiting(entry))
        return staysPending ? success(response) : fail({ stringKey: REASONS.waiting });
      if (entry) return refused({ status: entry.response });
      if (entry === undefined && this.ownRecord.read()?.confirmedAt) return refused({ stringKey: SUCCESS });
      // After a server error, the service no longer processes the order. In all other cases, for example if a proxy has
      // replaced the response (code -1), it may still charge the player.
      const hasFailed = !hasNoResponse && error.code !== -1 && Number(error.status) >= SERVER_ERROR;
      if (!chargesAtOnce || (hasFailed && entry === null)) return refused();
      this.mark('responseLostAt', lostAt);
      fail({ ...error, unreachable: true, stringKey: REASONS.unknown });
    };
    settle(this.findTransaction(), forThisPlayer(onListed), reportError);
  }

  /** Records that the player is back from the phone's own store. */
  markReturned(): void {
    this.mark('returnedAt');
  }

  private mark(event: 'returnedAt' | 'confirmedAt' | 'responseLostAt', time = now()): void {
    if (this.isOpen) this.ownRecord.write({ ...this.details, [event]: time });
  }

  private get isOpen(): boolean {
    return this.ownRecord.read()?.since === this.details.since;
  }

  /** Returns the state of this payment for the player who wants to start the next one. */
  private async getState(next: PendingPayment): Promise<PaymentState> {
    const { method, since, pageOpenedAt, returnedAt, responseLostAt } = this.details;
    const within = (span: Milliseconds, then: PaymentState): PaymentState =>
      isRecent(since, span) ? 'waiting' : then;
    if (pageOpenedAt) return isRecent(pageOpenedAt, PAGE_OPENING_TIME) ? 'waiting' : 'over';
    if (method === 'store') {
      if (!returnedAt && isRecent(since, PAGE_OPENING_TIME)) return 'waiting';
      // If the player can tap again, the store's payment sheet is closed: they have paid or cancelled.
      await pause(PAID_MESSAGE_DELAY);
      return this.isOpen ? 'over' : 'paid';
    }
    const { chargesAtOnce } = PAYMENT_METHODS[method];
    const entry = await this.findTransaction();
    const { confirmedAt } = (this.isOpen && this.ownRecord.read()) || this.details;
    // If the list is unavailable, the "paid" message decides. A player who has not seen a confirmation may be repeating
    // the payment, for at most 15 minutes.
    if (entry === undefined ? confirmedAt : entry?.response === PAID)
      return (confirmedAt ?? since + MAX_BLOCKING_TIME) + DUPLICATE_WINDOW < next.since ? 'over' : 'paid';
    // The phone company may still be processing the PIN, although the list asks for it.
    if (entry?.action && this.details.guid) return within(MINUTE, 'over');
    // A payment that waits for the player takes no money without them.
    if (entry && (!isWaiting(entry) || (chargesAtOnce && entry.action))) return 'over';
    // It was not charged: either `begin` has waited long enough, or another tab has already ended it.
    if (entry === null && (responseLostAt || !this.isOpen)) return 'over';
    // A payment that is still pending or unknown may be charged later. Other payment methods wait for it for at most a
    // minute.
    if (chargesAtOnce) return within(entry && next.method === method ? MAX_BLOCKING_TIME : MINUTE, 'unknown');
    return within(entry ? MINUTE : RESPONSE_TIMEOUT, 'over');
  }

  /** Returns this payment from the transaction list: null if it is not listed, undefined if the list is unavailable. */
  private async findTransaction(): Promise<Transaction | null | undefined> {
    const { method, since, guid } = this.details;
    const { listPrefix } = PAYMENT_METHODS[method];
    if (!listPrefix) return null;
    const isThis = (entry: Transaction): boolean => {
      if (guid) return entry.guid === guid;
      const created = moment(entry.created)?.getTime() ?? since;
      return String(entry.itemRef).startsWith(listPrefix) && created >= since - TIMESTAMP_TOLERANCE;
    };
    const list = await readTransactions();
    return list && (list.find(isThis) ?? null);
  }
}

const pause = (span: Milliseconds): Promise<unknown> => new Promise((over) => setTimeout(over, span));

/** A time far in the future is not recent: the device's clock was wrong. It would block all payments until then. */
const isRecent = (time: Milliseconds, span: Milliseconds): boolean => Math.abs(now() - time) < span;

const PAID = 200;
/** The lowest HTTP status which means that the service has failed. */
const SERVER_ERROR = 500;
const isWaiting = ({ response }: Transaction): boolean => [202, 406].includes(response);

const isRefusal = (response: unknown): response is GameError =>
  isRecord(response) && Boolean(response.msg) && !response.redirect;

/** Reads the transactions, latest first. Resolves to undefined after a timeout. */
const readTransactions = (): Promise<Transaction[] | undefined> =>
  new Promise((done) =>
    callExternal(
      (answered) => {
        const read = (): void =>
          transactions(User.instance, { active: 1 }, answered(done), retryOnFailure(read));
        read();
      },
      () => done(undefined),
      LIST_TIMEOUT,
    ),
  );
