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

/** The occupant of a plot, with everything that its picture depends on. */
export interface PlotOccupant extends Occupant {
  /** The status of the farm's owner. */
  isVIP?: boolean;
  landIcon?: string;
  /** Items that a pet wears, as protection from the illness and as decoration, and the end of its immunity. */
  protectionItem?: { id: ItemId; ex: Seconds };
  opinionItem?: { id: ItemId; ex: Seconds };
  immunityExpire?: Seconds;
}

/** A plot as the screens draw it. */
export interface Plot extends PlotRecord {
  occupant: PlotOccupant;
  s_crd: PlotCrd;
  /** Identifies the plot, together with the coordinate. */
  plotType: PlotType;
  /** The owner of the farm. */
  gamesId: GamesId;
  itemId: ItemId;
  /** One word for what it needs or has, such as "water". */
  status: string | null;
  landImgUrl: string;
  itemImgUrl?: string;
  wanded: boolean;
  timeRemainTillAction?: { timeLeft: number; endsAt: Milliseconds };
  /** When a workshop opens or closes, or a sanctuary takes helpers again. */
  turnsAt: Milliseconds;
}

type Place = Pick<Plot, 's_crd' | 'plotType'>;

/** Readable names for the fields of a pet, which the service abbreviates to save bytes. */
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

/** Default values for fields that the service omits. */
const BLANK = { land: { id: 0, icon: '' }, occupant: { itemId: 0 }, state: '', actions: {}, details: {} };

/** Prepares a plot from the service for display. */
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
    turnsAt: now() + (details.openingIn || details.closingIn || details.cupidDelay || 0) * 1000,
    timeRemainTillAction: time && { endsAt: now() + time.timeLeft * 1000, ...time },
  };
}

function pictureOf(occupant: PlotOccupant): string | undefined {
  const { itemId, type, status, state, mhId } = occupant;
  // The player's figure in the sister game. Only that game can draw it, so a standard picture is shown.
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

/** Returns in one word what a plot needs or has, or null while it grows. */
export function getStatus({ type, occupant, details }: PlotRecord): string | null {
  if (details.trade) return 'trade';
  const found = type && /(?:needs|has).(\w+)/.exec(occupant.status ?? '');
  return found ? (found[1] ?? null) : null;
}

/**
 * Returns the current toxicity of an animal. It is halved at regular intervals, and reduced by every friend who rubs
 * the animal.
 */
export function getCurrentToxicity({ occupant, details }: Plot): number {
  const { toxicity = 0, lastHormoneTime = 0 } = occupant;
  const { halfLife = Number.POSITIVE_INFINITY, rubReduction = 0 } = details;
  const halvings = (now() / 1000 - lastHormoneTime) / halfLife;
  return Math.max(toxicity / 2 ** halvings - rubReduction, 0);
}

/** Copies a record with readable field names, at every depth. */
export function mapShortKeys(record: object, names: Record<string, string>): Record<string, unknown> {
  const value = (inner: unknown): unknown =>
    typeof inner === 'object' && inner !== null ? mapShortKeys(inner, names) : inner;
  return Object.fromEntries(Object.entries(record).map(([key, inner]) => [names[key] ?? key, value(inner)]));
}
