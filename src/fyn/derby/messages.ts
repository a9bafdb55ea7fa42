/*
 * Checks untyped messages from the socket and turns them into typed records. Small shapes are
 * combined into larger ones, and many missing or invalid fields get a default on the way.
 * `readMessage` picks the shape by the flag of the message and returns undefined if there is no
 * known flag or the data does not fit, so callers need not check the fields again. `refusalText`
 * puts the error of a refused card into words.
 */
import { isText, serverText } from '../../core/strings.ts';
import { unexpectedErrorText } from '../../kp/errors.ts';
import { isRecord } from '../../vod/merge.ts';
import { id, listOf, number, oneOf, or, record, type Shape, tableOf, text } from '../../vod/shapes.ts';
import type {
  DerbyMessage,
  DerbyNotice,
  DerbyResult,
  DerbyRound,
  Energy,
  Fish,
  Haul,
  Outcome,
  PlayerStats,
  Ranked,
  Statistic,
} from '../api/derbyRecords.ts';
import type { SocketError } from '../api/gsock.ts';
import type { ItemId } from '../api/records.ts';

/** Validation of the messages from the derby server. */

const count = or(number, 0);

export const ranked = record<Ranked>(
  { userId: id, score: count, status: or(oneOf('ACTIVE', 'ELIMINATED'), 'ACTIVE') },
  {},
);
export const leader = record<NonNullable<Outcome['head']>>({ userId: id }, { weight: number });
/**
 * A missing time becomes 0, and `energyAt` then counts from the start of the round.
 */
const energy = record<Energy>({ level: number, time: count }, {});

const sizes = record<Haul['sizes']>({ small: count, medium: count, big: count }, {});
type Of<C extends Statistic['category']> = Extract<Statistic, { category: C }>;
const steals = record<Of<'Steals'>>({ category: oneOf('Steals'), total: count, sizes }, {});
const topCatch = record<Of<'TopCatch'>>({ category: oneOf('TopCatch'), count, weight: count }, {});
const stolen = record<Of<'StolenMostFromMe'>>(
  { category: oneOf('StolenMostFromMe'), gamesId: id, total: count, sizes },
  {},
);
/**
 * The categories differ, so at most one shape accepts a value and their order does not matter.
 */
const statistic: Shape<Statistic> = (value) => steals(value) ?? topCatch(value) ?? stolen(value);
const medal = record<PlayerStats['medals'][number]>(
  { category: oneOf('TotalWeight', 'Pirate', 'TopCatch') },
  {},
);
const stats = record<PlayerStats>({ stats: or(listOf(statistic), []), medals: or(listOf(medal), []) }, {});

const roundShape = record<DerbyRound>(
  { id, status: oneOf('ACTIVE', 'ELIMINATED', 'SPECTATE'), lb: listOf(ranked) },
  {
    round: record<NonNullable<DerbyRound['round']>>({ number, start: number, duration: number }, {}),
    // Empty slots keep their position.
    cards: listOf(count),
    energy,
    score: number,
    stats: tableOf(stats),
  },
);

/** A missing `round` means that the derby is over, so a message whose `round` is invalid is rejected as a whole. */
export const round: Shape<DerbyRound> = (value) => {
  // An invalid `round` is dropped from the data, so comparing its presence before and after
  // reveals the difference. If it is missing in both, the message stands.
  const data = roundShape(value);
  return isRecord(value) && Boolean(value.round) === Boolean(data?.round) ? data : undefined;
};

/**
 * A missing or unknown status counts as a success.
 */
const act = { actionName: text, status: or(oneOf('success', 'blocked', 'noFish'), 'success') };
const effects = {
  targetId: id,
  fishes: listOf(record<Fish>({ size: oneOf('small', 'medium', 'big'), weight: count }, {})),
  totalWeight: number,
  numBlocks: number,
  targetWeight: number,
  lostWeight: number,
  head: leader,
  duration: number,
};
const notice = record<DerbyNotice>({ ...act, gamesId: id }, effects);

const replaced: Shape<[ItemId, ItemId]> = (value) => {
  // For example, `[7, 9]` replaces card 7 with card 9, and `[7]` becomes `[7, 0]`, which leaves
  // the slot empty. An empty or invalid list means no replacement.
  const [old, next = 0] = listOf(count)(value) ?? [];
  return old === undefined ? undefined : [old, next];
};
const hand = { energy, cardId: number, replaceCard: replaced };
type Refused = Extract<DerbyResult, { error: unknown }>;
const refusal = record<Refused>(
  { error: record<Refused['error']>({ stringKey: or(text, ''), message: or(text, '') }, {}) },
  hand,
);
const played = record<Exclude<DerbyResult, Refused>>(act, { ...effects, ...hand });

/**
 * Returns the reason for a refusal. If the server is newer than this client and uses an unknown key, its own message is
 * shown.
 */
export const refusalText = ({
  stringKey = '',
  message = '',
}: Pick<SocketError, 'stringKey' | 'message'>): string =>
  isText(stringKey) ? serverText(stringKey) : message || unexpectedErrorText();

export function readMessage(message: unknown): DerbyMessage | undefined {
  if (!isRecord(message)) return undefined;
  const { derbyRoundUpdate, derbyActionNotify, derbyAction } = message;
  if (derbyRoundUpdate) {
    const data = round(message.data);
    return data && { derbyRoundUpdate: 1, data };
  }
  if (derbyActionNotify) {
    const data = notice(message.data);
    return data && { derbyActionNotify: 1, data };
  }
  // The refusal must be tried first. `played` does not look at `error` and takes a missing status
  // for a success, so a refusal with an `actionName` would otherwise pass as a played card.
  const data = derbyAction ? (refusal(message.data) ?? played(message.data)) : undefined;
  return data && { derbyAction: 1, data };
}
