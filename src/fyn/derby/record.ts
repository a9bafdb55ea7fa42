import { now } from '../../core/clock.ts';
import { readPrivateRecord, savePrivateRecord } from '../../vod/deviceOwner.ts';
import { isRecord } from '../../vod/merge.ts';
import type { SystemNotice } from '../../vod/records.ts';
import { id, listOf, number, or, record, tableOf, text } from '../../vod/shapes.ts';
import { localStorage } from '../../vod/storage.ts';
import type { DerbyNotice, DerbyResult, DerbyRound, Energy, Outcome, Ranked } from '../api/derbyRecords.ts';
import type { GamesId, Seconds } from '../api/records.ts';
import { leader, ranked, round } from './messages.ts';

/** The state of the derby, stored on this device, so that a reloaded page shows the same. */

/** A derby that is waiting for more players. */
export interface Waiting {
  id?: string;
  numPlayers: number;
  playersReqd: number;
}

/** A derby whose first round is about to start. */
interface Opening {
  id: string;
  start: Seconds;
  lb: Ranked[];
}

/** A sign that points at a player. Each further card of this type enlarges it and extends its time. */
interface Pointer {
  until: Seconds;
  size: number;
}

/** Information that the server does not repeat in each round. */
export interface RoundDetails {
  numBlocks?: number;
  head?: { userId: GamesId; weight?: number };
  pointers?: Record<GamesId, Pointer>;
}

/** The latest message that determines what the screen shows. Its flag tells the type. */
export type DerbyRecord =
  { derbyProgress: 1; data: Waiting } | { derbyStart: 1; data: Opening } | RoundRecord;

export interface RoundRecord {
  derbyRoundUpdate: 1;
  data: DerbyRound;
  seen: RoundDetails;
}

/** Address of the derby server, and the seconds to recharge one unit of energy. */
export interface DerbyParameters {
  host?: string;
  port?: number;
  energyRate?: Seconds;
}

/** Reads these parameters from the notice that a derby starts. */
export const serverOf = ({ host, port, er }: SystemNotice): DerbyParameters => ({
  host: text(host),
  port: number(port),
  energyRate: number(er),
});

export type DerbyState = 'notReady' | 'ready' | 'roundSummary' | 'inGame';

export const seconds = (): Seconds => now() / 1000;

/** True if the derby server will send more messages. */
export const hasMoreMessages = (record: DerbyRecord): boolean =>
  'derbyStart' in record || ('derbyRoundUpdate' in record && Boolean(record.data.round));

/**
 * Returns the current state of a derby. After the start has been announced, the client waits for the first round, even
 * if it is late.
 */
export function stateOf(record: DerbyRecord | undefined): DerbyState {
  if (!record) return 'notReady';
  if ('derbyProgress' in record) return 'ready';
  if ('derbyStart' in record) return 'roundSummary';
  const { round } = record.data;
  return round && round.start <= seconds() ? 'inGame' : 'roundSummary';
}

const RECORD = 'derby';
const PARAMETERS = 'derbyParameters';

/**
 * The derby of this page. Its copy in the storage restores it after a reload, and receives notices while the derby is
 * closed.
 */
export class StoredDerby {
  record = readRecord(readPrivateRecord(RECORD));
  parameters = readParameters();

  saveRecord(record: DerbyRecord): void {
    this.record = record;
    savePrivateRecord(RECORD, record);
  }

  saveServer(parameters: DerbyParameters): void {
    this.parameters = parameters;
    savePrivateRecord(PARAMETERS, parameters);
  }

  forget(): void {
    this.record = undefined;
    this.parameters = {};
    localStorage.removeItem(RECORD);
    localStorage.removeItem(PARAMETERS);
  }

  /** Removes a record from the storage, but not from this object. Does nothing if a newer record has replaced it. */
  leaveBehind(record: DerbyRecord): void {
    if (this.record === record) localStorage.removeItem(RECORD);
  }
}

function readParameters(): DerbyParameters {
  return parameters(readPrivateRecord(PARAMETERS)) ?? {};
}

const parameters = record<DerbyParameters>({}, { host: text, port: number, energyRate: number });
const waiting = record<Waiting>({ numPlayers: or(number, 0), playersReqd: number }, { id });
const opening = record<Opening>({ id, start: number, lb: listOf(ranked) }, {});
const pointer = record<Pointer>({ until: number, size: number }, {});
const known = record<RoundDetails>({}, { numBlocks: number, head: leader, pointers: tableOf(pointer) });

/** Validates a record from a server or from the storage. Returns undefined if it is invalid. */
export function readRecord(given: unknown): DerbyRecord | undefined {
  if (!isRecord(given)) return undefined;
  if (given.derbyProgress) {
    const data = waiting(given.data);
    return data?.playersReqd ? { derbyProgress: 1, data } : undefined;
  }
  if (given.derbyStart) {
    const data = opening(given.data);
    return data && { derbyStart: 1, data };
  }
  const data = given.derbyRoundUpdate ? round(given.data) : undefined;
  return data && { derbyRoundUpdate: 1, data, seen: known(given.seen) ?? {} };
}

/** Energy recharges from the moment when its level arrives. */
const fromNow = ({ level }: Energy): Energy => ({ level, time: seconds() });

/** Creates the record of a round from a message. Keeps what the server does not repeat from the previous record. */
export function roundRecord(data: DerbyRound, before?: DerbyRecord): RoundRecord {
  const known = before && 'seen' in before && before.data.id === data.id ? before : undefined;
  // The leader's weight in the previous round is outdated.
  const head = known?.data.round?.number === data.round?.number ? known?.seen.head : undefined;
  const energy = data.energy && fromNow(data.energy);
  return {
    derbyRoundUpdate: 1,
    data: { ...data, energy },
    seen: { ...known?.seen, head: leaderOf(data, head) },
  };
}

/**
 * Returns the leader. In the first round, there is none before the first catch. If the lead has changed without a
 * message, the first player of the ranking leads.
 */
function leaderOf({ round, lb: [first] }: DerbyRound, head: RoundDetails['head']): RoundDetails['head'] {
  if (!first || head?.userId === first.userId) return head;
  return head || (round && round.number > 1) ? { userId: first.userId } : undefined;
}

/** Returns the record after the player has played a card. */
export function afterResult({ data, seen, ...record }: RoundRecord, result: DerbyResult): RoundRecord {
  const energy = result.energy ? fromNow(result.energy) : data.energy;
  if ('error' in result) return { ...record, data: { ...data, energy }, seen };
  const { replaceCard, totalWeight: score = data.score } = result;
  const [old, next] = replaceCard ?? [];
  const cards = data.cards?.map((card) => (card === old ? (next ?? 0) : card));
  return {
    ...record,
    data: { ...data, cards, score, energy },
    seen: remember(seen, result),
  };
}

/** Returns the record after another player's action. */
export const afterNotice = ({ data, seen, ...record }: RoundRecord, notice: DerbyNotice): RoundRecord => ({
  ...record,
  data: { ...data, score: notice.totalWeight ?? data.score },
  seen: remember(seen, notice),
});

const remember = (seen: RoundDetails, outcome: Outcome): RoundDetails => ({
  numBlocks: outcome.numBlocks ?? seen.numBlocks,
  head: outcome.head ?? seen.head,
  pointers: pointersAfter(seen.pointers, outcome),
});

/** Each further pointer adds this many seconds, and enlarges the sign by this factor. */
const LONGER = 3;
const LARGER = 1.3;

function pointersAfter(pointers: RoundDetails['pointers'] = {}, outcome: Outcome): RoundDetails['pointers'] {
  const { actionName, targetId, duration = 0 } = outcome;
  if (actionName !== 'Point' || !targetId) return pointers;
  const old = pointers[targetId];
  const next =
    old && old.until > seconds()
      ? { until: old.until + LONGER, size: old.size * LARGER }
      : { until: seconds() + duration, size: 1 };
  return { ...pointers, [targetId]: next };
}
