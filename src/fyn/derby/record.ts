import { now } from '../../core/clock.ts';
import { isRecord } from '../../vod/merge.ts';
import { keepOwn, ownRecord } from '../../vod/owner.ts';
import type { SystemNotice } from '../../vod/records.ts';
import { id, listOf, number, or, record, tableOf, text } from '../../vod/shapes.ts';
import { localStorage } from '../../vod/storage.ts';
import type { DerbyNotice, DerbyResult, DerbyRound, Energy, Outcome, Ranked } from '../api/derbyRecords.ts';
import type { GamesId, Seconds } from '../api/records.ts';
import { leader, ranked, round } from './messages.ts';

/** What this device knows of the derby. It outlasts the page, so that whoever loads it anew sees the same. */

/** Those who wait for others. */
export interface Waiting {
  id?: string;
  numPlayers: number;
  playersReqd: number;
}

/** A derby that begins with its first round. */
interface Opening {
  id: string;
  start: Seconds;
  lb: Ranked[];
}

/** Points at a fisher. Each further one makes it larger, and lets it stay longer. */
interface Pointer {
  until: Seconds;
  size: number;
}

/** What the rounds do not tell again. */
export interface Seen {
  numBlocks?: number;
  head?: { userId: GamesId; weight?: number };
  pointers?: Record<GamesId, Pointer>;
}

/** The last message that decides what the screen shows. Its mark tells which one it is. */
export type DerbyRecord =
  { derbyProgress: 1; data: Waiting } | { derbyStart: 1; data: Opening } | RoundRecord;

export interface RoundRecord {
  derbyRoundUpdate: 1;
  data: DerbyRound;
  seen: Seen;
}

/** Where the derby's server is, and how many seconds one unit of energy takes. */
export interface DerbyParameters {
  host?: string;
  port?: number;
  energyRate?: Seconds;
}

/** What the notice of a start tells of that. */
export const placeOf = ({ host, port, er }: SystemNotice): DerbyParameters => ({
  host: text(host),
  port: number(port),
  energyRate: number(er),
});

export type DerbyState = 'notReady' | 'ready' | 'roundSummary' | 'inGame';

export const seconds = (): Seconds => now() / 1000;

/** Whether more is to come from the server. */
export const goesOn = (record: DerbyRecord): boolean =>
  'derbyStart' in record || ('derbyRoundUpdate' in record && Boolean(record.data.round));

/** What a record means at this moment. After a start, the first round is waited for, however late it comes. */
export function stateOf(record: DerbyRecord | undefined): DerbyState {
  if (!record) return 'notReady';
  if ('derbyProgress' in record) return 'ready';
  if ('derbyStart' in record) return 'roundSummary';
  const { round } = record.data;
  return round && round.start <= seconds() ? 'inGame' : 'roundSummary';
}

const RECORD = 'derby';
const PARAMETERS = 'derbyParameters';

/** The derby of this page. Its copy in the storage is what the next page begins with, and what notices leave there. */
export class KeptDerby {
  record = readRecord(ownRecord(RECORD));
  parameters = readParameters();

  keep(record: DerbyRecord): void {
    this.record = record;
    keepOwn(RECORD, record);
  }

  locate(parameters: DerbyParameters): void {
    this.parameters = parameters;
    keepOwn(PARAMETERS, parameters);
  }

  forget(): void {
    this.record = undefined;
    this.parameters = {};
    localStorage.removeItem(RECORD);
    localStorage.removeItem(PARAMETERS);
  }

  /** The next page begins without this record, unless another one has taken its place. */
  leaveBehind(record: DerbyRecord): void {
    if (this.record === record) localStorage.removeItem(RECORD);
  }
}

function readParameters(): DerbyParameters {
  return parameters(ownRecord(PARAMETERS)) ?? {};
}

const parameters = record<DerbyParameters>({}, { host: text, port: number, energyRate: number });
const waiting = record<Waiting>({ numPlayers: or(number, 0), playersReqd: number }, { id });
const opening = record<Opening>({ id, start: number, lb: listOf(ranked) }, {});
const pointer = record<Pointer>({ until: number, size: number }, {});
const known = record<Seen>({}, { numBlocks: number, head: leader, pointers: tableOf(pointer) });

/** A record as it came from a server, or from the storage. One that cannot be understood is none. */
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

/** Energy is counted from the moment at which it is told. */
const fromNow = ({ level }: Energy): Energy => ({ level, time: seconds() });

/** The record of a round as the server has just told it. What it never tells again is kept from the one before. */
export function roundRecord(data: DerbyRound, before?: DerbyRecord): RoundRecord {
  const known = before && 'seen' in before && before.data.id === data.id ? before : undefined;
  // What the leader weighed in the round before is no news any more.
  const told = known?.data.round?.number === data.round?.number ? known?.seen.head : undefined;
  const energy = data.energy && fromNow(data.energy);
  return {
    derbyRoundUpdate: 1,
    data: { ...data, energy },
    seen: { ...known?.seen, head: leaderOf(data, told) },
  };
}

/** Nobody leads before somebody has caught something. Who has taken the lead unseen stands first in the ranks. */
function leaderOf({ round, lb: [first] }: DerbyRound, head: Seen['head']): Seen['head'] {
  if (!first || head?.userId === first.userId) return head;
  return head || (round && round.number > 1) ? { userId: first.userId } : undefined;
}

/** What holds after the player has played a card. */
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

/** What holds after somebody else has done something. */
export const afterNotice = ({ data, seen, ...record }: RoundRecord, notice: DerbyNotice): RoundRecord => ({
  ...record,
  data: { ...data, score: notice.totalWeight ?? data.score },
  seen: remember(seen, notice),
});

const remember = (seen: Seen, outcome: Outcome): Seen => ({
  numBlocks: outcome.numBlocks ?? seen.numBlocks,
  head: outcome.head ?? seen.head,
  pointers: pointersAfter(seen.pointers, outcome),
});

/** In seconds, and times. */
const LONGER = 3;
const LARGER = 1.3;

function pointersAfter(pointers: Seen['pointers'] = {}, outcome: Outcome): Seen['pointers'] {
  const { actionName, targetId, duration = 0 } = outcome;
  if (actionName !== 'Point' || !targetId) return pointers;
  const old = pointers[targetId];
  const next =
    old && old.until > seconds()
      ? { until: old.until + LONGER, size: old.size * LARGER }
      : { until: seconds() + duration, size: 1 };
  return { ...pointers, [targetId]: next };
}
