import { now } from '../../core/clock.ts';
import type {
  FarmAccount,
  GamesId,
  ItemId,
  Milliseconds,
  Occupant,
  PlotCrd,
  PlotRecord,
  PlotType,
  Seconds,
} from '../api/records.ts';
import { getAssetImage, getImageUrl } from '../pictures.ts';
import { isVIP } from './membership.ts';

/** What stands on a plot, with what its picture depends on. */
export interface PlotOccupant extends Occupant {
  /** Of the farm's owner. */
  isVIP?: boolean;
  landIcon?: string;
  /** What a pet wears against its illness, and for fun, and until when it cannot fall ill. */
  protectionItem?: { id: ItemId; ex: Seconds };
  opinionItem?: { id: ItemId; ex: Seconds };
  immunityExpire?: Seconds;
}

/** A plot as the screens draw it. */
export interface Plot extends PlotRecord {
  occupant: PlotOccupant;
  s_crd: PlotCrd;
  /** With the coordinate, what tells one plot from another. */
  plotType: PlotType;
  /** Whose farm it is on. */
  gamesId: GamesId;
  itemId: ItemId;
  /** One word for what it needs or has, such as "water". */
  status: string | null;
  landImgUrl: string;
  itemImgUrl?: string;
  wanded: boolean;
  fertilized: boolean;
  timeRemainTillAction?: { timeLeft: number; endsAt: Milliseconds };
  /** When a workshop opens or closes, or a sanctuary takes helpers again. */
  turnsAt: Milliseconds;
}

type Place = Pick<Plot, 's_crd' | 'plotType'>;

/** What a pet's record calls its fields, to spare bytes. */
export const PET_FIELDS: Record<string, string> = {
  st: 'healthStatus',
  pt: 'protectionItem',
  vn: 'opinionItem',
  ds: 'donations',
  ph: 'phase',
  ie: 'immunityExpire',
  ip: 'progress',
  qt: 'quantityNeeded',
  vr: 'vaccineResearch',
  rc: 'researchComplete',
  tt: 'testTime',
};

/** What the service leaves out of a plot where there is nothing to say. */
const BLANK = { land: { id: 0, icon: '' }, occupant: { itemId: 0 }, state: '', actions: {}, details: {} };

/** Gets a plot as the service sends it ready to be drawn. */
export function preparePlot(
  account: Partial<FarmAccount>,
  owner: GamesId,
  sent: PlotRecord,
  place: Place,
): Plot {
  const record: PlotRecord = { ...BLANK, ...sent };
  const vip = isVIP(account);
  const occupant = completed(record, vip);
  const { timeRemainTillAction: time, land, details } = record;
  const handled = Object.values(occupant.handled ?? {}).flatMap(({ actions }) => actions ?? []);
  return {
    ...record,
    ...place,
    occupant,
    gamesId: owner,
    itemId: occupant.itemId,
    status: getStatus(record),
    landImgUrl: getImageUrl(land),
    itemImgUrl: pictureOf(occupant),
    wanded: handled.includes('wand') || Boolean(occupant.wandItemId),
    fertilized: handled.includes('fertilize'),
    turnsAt: now() + (details.openingIn || details.closingIn || details.cupidDelay || 0) * 1000,
    timeRemainTillAction: time && { endsAt: now() + time.timeLeft * 1000, ...time },
  };
}

function pictureOf(occupant: PlotOccupant): string | undefined {
  const { itemId, type, status, state, mhId } = occupant;
  // The player's figure in the sister game: only that game can draw it.
  if (mhId) return getAssetImage('mewheist_plot');
  return itemId
    ? getImageUrl(occupant, { state: type === 'farmHand' ? status : state, onLand: true })
    : undefined;
}

function completed({ occupant, land }: PlotRecord, vip: boolean): PlotOccupant {
  const { itemId, type } = occupant;
  const onLand = type === 'farmHand' || type === 'Pandemic';
  return {
    ...occupant,
    ...(type === 'Pandemic' && mapShortKeys(occupant, PET_FIELDS)),
    ...(itemId && { isVIP: vip }),
    ...(onLand && { landIcon: land.icon }),
  };
}

/** What a plot needs or has, in one word; nothing while it grows. */
export function getStatus({ type, occupant, details }: PlotRecord): string | null {
  if (details.trade) return 'trade';
  const found = type && /(?:needs|has).(\w+)/.exec(occupant.status ?? '');
  return found ? (found[1] ?? null) : null;
}

/** The poison in an animal halves again and again, and goes down with every friend who rubs it. */
export function getCurrentToxicity({ occupant, details }: Plot): number {
  const { toxicity = 0, lastHormoneTime = 0 } = occupant;
  const { halfLife = Number.POSITIVE_INFINITY, rubReduction = 0 } = details;
  const halvings = (now() / 1000 - lastHormoneTime) / halfLife;
  return Math.max(toxicity / 2 ** halvings - rubReduction, 0);
}

/** A copy of a record with readable names, at every depth. */
export function mapShortKeys(record: object, names: Record<string, string>): Record<string, unknown> {
  const value = (inner: unknown): unknown =>
    typeof inner === 'object' && inner !== null ? mapShortKeys(inner, names) : inner;
  return Object.fromEntries(Object.entries(record).map(([key, inner]) => [names[key] ?? key, value(inner)]));
}
